#pragma once

#include "tutorial/Lesson.h"

// The first boss has fallen: the hero lights the fire in his hall, and more heroes come to the camp.
class TutorialClearManager : public Singleton<TutorialClearManager, Lesson> {
public:
    void OnFirstFrame() override;
    void OnDestroyed() override;
    void Tutorial();                              // the boss has fallen
    void GetAntryCharacter();                     // they are open from now on

private:
    Routine TutorialStart();
    Routine StayInHall();
    RoutineHandle telling;
};
