#pragma once

#include "composition/Managers.h"

// Pages on fighting, before the first monsters. The floor begins when they are closed.
class TutorialBattleManager : public Singleton<TutorialBattleManager> {
public:
    void OnFirstFrame() override;
    void Tutorial() { Start(Teach()); }

private:
    Routine Teach();
};
