#pragma once

#include "characters/HeroAttack.h"

struct IceSword {
    FIELD(Ref<Object>, iceSword, nullptr);   // turns around him
    FIELD(std::vector<Ref<Object>>, swords, {});
};

// STAND-IN: has only what a room change asks of him.
class Player_IceWizard : public Player {
public:
    void LeaveRoom(bool isForNextFloor) override;

    FIELD(Ref<Object>, iceAura, nullptr);
    FIELD(std::vector<IceSword>, iceSwords, {});
    int comboCount = 0;                      // swords that are out
};

class Player_IceWizard_Attack : public AttackOf<Player_IceWizard> {};
