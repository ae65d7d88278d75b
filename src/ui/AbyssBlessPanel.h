#pragma once

#include "meta/PriestManager.h"
#include "ui/Panel.h"

// What the priest's blessings give the hero in the abyss, and what the next level of each would.
class AbyssBlessPanel : public Panel {
public:
    void Refresh() override;
    void LevelUp(PriestBless bless);
    OPERATIONS(LevelUp);

    FIELD(Ref<Text>, points);
    FIELD(Ref<Object>, blessings);             // by PriestBless
};
