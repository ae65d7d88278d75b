#pragma once

#include "data/PetTypes.h"
#include "engine/Component.h"

class Character;
class Player;

// Follows the hero and helps him.
// STAND-IN: has no more than others call so far.
class Pet : public Component {
public:
    virtual void Attack(Character&) {}  // the hero has hit this one
    virtual void DestoryEnemy() {}      // a monster died
    virtual void Damaged() {}           // the hero was hit
    virtual void MapChangeInit() {}     // before the next room begins
    virtual void MapChange() {}         // the hero is in it

    Ref<Player> player;
    int AttackPlus = 0;
    float lightScale = 1;                                         // factor of the hero's light
    float AttackDelayRate = 1, SkillTimeRate = 1;                 // factors
    float MoveSpeedRate = 0, PlusShieldRate = 0, VampireRate = 0;  // added
};
