#pragma once

#include "characters/HeroAttack.h"

// A steady blade and a good shield.
class Player_SwordMan : public Player {};

class Player_SwordMan_Attack : public HeroAttack {
public:
    void SkillAttack(Character& target) override;

protected:
    Spear ThrowsSpear() const override { return Spear::Last; }
};
