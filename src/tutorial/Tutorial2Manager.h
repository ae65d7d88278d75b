#pragma once

#include "composition/Managers.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class Tutorial2Manager : public Singleton<Tutorial2Manager> {
public:
    void LoadScene() {}                // the next one, which it holds ready
    void HandleMenuOpened() {}         // the lower menu has unfolded
    bool IsDialogueInputLocked = false;
    int tutorialTextIndex = 0;
    bool IsDoorUnlockAllowed = true;
};
