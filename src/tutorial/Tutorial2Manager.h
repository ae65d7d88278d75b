#pragma once

#include "tutorial/Lesson.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class Tutorial2Manager : public Singleton<Tutorial2Manager, Lesson> {
public:
    Tutorial2Manager() { step = 1; }
    void LoadScene() {}                // the next one, which it holds ready
    void HandleMenuOpened() {}         // the lower menu has unfolded
    bool IsDialogueInputLocked = false;
    bool IsDoorUnlockAllowed = true;
};
