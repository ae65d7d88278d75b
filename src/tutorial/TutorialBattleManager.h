#pragma once

#include "framework/Managers.h"

// Pages on fighting, before the first monsters. The floor begins when they are closed.
class TutorialBattleManager : public Singleton<TutorialBattleManager> {
public:
    void OnFirstFrame() override;
    void Tutorial() { Start(Teach()); }
    bool IsDue() const;                       // the altars' guide is over, and its player went before he had read them

private:
    Routine Teach();
};
