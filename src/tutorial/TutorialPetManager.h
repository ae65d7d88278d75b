#pragma once

#include "framework/Managers.h"

// A balloon over the camp fire, once a pet was freed. The roster tells the rest.
class TutorialPetManager : public Singleton<TutorialPetManager> {
public:
    void OnFirstFrame() override;
    void Tutorial() { TryActivateTutorial(); }  // a talk is over, for which the balloon was hidden
    bool TryActivateTutorial();

private:
    Routine Watch();
};
