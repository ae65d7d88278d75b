#pragma once

#include "characters/PlayerAttack.h"

class Enemy;
class Player;

// Circles the hero and strikes whom it touches, again and again.
class Satellite : public PlayerCombatRuntimeBehaviour {
public:
    void OnCreated() override;
    void OnDisabled() override { touched = nullptr; }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    bool IsFoe(const Collider& other) const;
    Routine Strike();
    Ref<Player> hero;
    Ref<Enemy> touched;
    bool isCore = false;                       // it met the ghost king's core, not him
};
