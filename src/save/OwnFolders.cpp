#include "save/OwnFolders.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

static fs::path CloudOf(const fs::path& save) { return save.string() + "-cloud"; }

static bool Move(const fs::path& from, const fs::path& to) {
    std::error_code isKept, isGone;
    if (!fs::exists(from, isGone)) return true;
    fs::rename(from, to, isKept);
    return !isKept;
}

// The save goes last, so that whoever is interrupted begins again.
static bool TakeOver(const fs::path& former, const fs::path& own) {
    if (!Move(CloudOf(former), CloudOf(own))) return false;
    if (Move(former, own)) return true;
    Move(CloudOf(own), CloudOf(former));
    return false;
}

// Else it is another program's that bears the same name.
static bool HoldsGame(const fs::path& folder) {
    std::error_code isGone;
    for (const char* file : {"store.1", "store.2", "store.db"})
        if (fs::exists(folder / file, isGone)) return true;
    return false;
}

OwnFolders OwnFolders::Find(const std::string& folder, const std::string& formerTitle) {
    if (folder.empty()) return {};  // the device has none
    const fs::path own = folder.ends_with('/') ? fs::path(folder).parent_path() : fs::path(folder), former = own.parent_path() / formerTitle;
    std::error_code isGone;
    const bool isNew = !fs::exists(own, isGone) || fs::is_empty(own, isGone);
    const int held = isNew && HoldsGame(former) ? open(former.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC) : -1;
    if (held < 0) {
        if (isNew) Move(CloudOf(former), CloudOf(own));  // his backup outlives a save that is gone
        return {own, CloudOf(own)};
    }
    const bool isFree = flock(held, LOCK_EX | LOCK_NB) == 0;  // else a game is running there
    const fs::path save = isFree && TakeOver(former, own) ? own : former;
    close(held);
    return {save, CloudOf(save)};
}
