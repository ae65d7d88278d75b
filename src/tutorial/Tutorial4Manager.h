#pragma once

#include "tutorial/Lesson.h"

// The first blessing: two altars stand where a run begins, and in the next room the hero learns to fight.
class Tutorial4Manager : public Singleton<Tutorial4Manager, Lesson> {
public:
    void OnFirstFrame() override;
    void Tutorial();                              // he has come into the first room of a run

private:
    Routine TutorialStart();
};
