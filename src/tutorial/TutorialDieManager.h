#pragma once

#include "tutorial/Lesson.h"

// After the first run: that it ended is part of the game, and other heroes wait at the camp fire. What the roster is, is told
// over it. The gate stays shut until then.
class TutorialDieManager : public Singleton<TutorialDieManager, Lesson> {
public:
    void OnFirstFrame() override;
    void Tutorial();                              // he is back in the camp

private:
    Routine TutorialStart();
    Routine EndWithRoster();
    Routine EndWithCamp();
    void End();
};
