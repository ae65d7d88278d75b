#pragma once

#include "composition/Managers.h"

// Pages on fighting.
// STAND-IN: has no more than others call so far.
class TutorialBattleManager : public Singleton<TutorialBattleManager> {
public:
    void Tutorial() {}
};
