#pragma once

#include <string>

// Where a player's own game lies: his save, and beside it what his devices share.
struct OwnFolders {
    std::string save, cloud;

    // A save that lies under a former title comes along as a whole, or stays where it is and is used there.
    static OwnFolders Find(const std::string& folder, const std::string& formerTitle);
};
