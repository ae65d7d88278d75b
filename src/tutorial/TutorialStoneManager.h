#pragma once

#include "framework/Managers.h"

// Pages on stones, after the first one.
class TutorialStoneManager : public Singleton<TutorialStoneManager> {
public:
    void OnFirstFrame() override;
    void Tutorial();                          // the hero has picked one up

private:
    Routine Teach();
    RoutineHandle teaching;
};
