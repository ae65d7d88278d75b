#pragma once

#include "enemies/Monster.h"

// A box, until somebody opens it: it holds no cell, stands in no list, and only twitches now and then. Then it follows him
// wherever he goes.
class Enemy_Mimic : public Enemy_Melee {
public:
    void OnEnabled() override;
    void WakeUp();
    bool IsDisguised() const override { return !isOpen; }
    bool Thinks() const override { return isOpen; }
    bool SparesHero() const override;          // who has a little one for a pet
    bool GivesUp() const override { return false; }

private:
    void Become(bool monster);
    void ShowTeeth(bool shown);
    Routine OpenAttack();
    bool isOpen = false;
};
