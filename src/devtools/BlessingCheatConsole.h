#pragma once

#include "ui/Panel.h"

// For developers: F12 opens it over the game. It takes those of a script's commands that let no time pass; any other word is
// a part of a blessing's name, and the first that has it stands on the next altar.
class BlessingCheatConsole : public Popup {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void Find(const std::string& typed);
    void Do(const std::string& typed);

    FIELD(Ref<InputField>, line);
    FIELD(Ref<Text>, answer);
};
