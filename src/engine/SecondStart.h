#pragma once

#include <string>

// Who starts the game while it runs finds it in front of him: the second one leaves a note in the folder of the save.
class SecondStart {
public:
    static bool Call(const std::string& folder);  // false: nobody has come
    static void Answer();                         // of the game that runs, now and then
};
