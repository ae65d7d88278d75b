#pragma once

#include "tutorial/Lesson.h"

// The closing talk: what the hero still has before him. It is also the first that he says who has skipped the others.
class Tutorial5Manager : public Singleton<Tutorial5Manager, Lesson> {
public:
    void OnFirstFrame() override;
    void Tutorial();                              // he is in the camp, and nothing else has to be told

private:
    Routine TutorialStart();
    Routine EndWithCamp();
    void Heard();
};
