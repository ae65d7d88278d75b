#pragma once

#include "engine/Ref.h"

class Enemy;
class SecondShadow;

// What blessings tell others while they work. Each of them resets it when it ends.
struct BuffStateContainer {
    int EnemyPlusAttackDamage = 0, EnemyPlusTargettingDistance = 0;
    float HeartDiceHP = 0;                           // percent of life that new monsters lack
    int RegeneratorShieldRate = 0;
    bool ContractOn = false, UnequalTreatyOn = false;  // nobody takes harm just now
    bool IsOrbFrenzyFirstAttack = false;             // the room's first blow has come
    bool OrbFrenzyDamageText = false;                // its number is shown larger
    int OrbFrenzyDamage = 0;
    float LuckyPelagoAttackRate = 0;
    bool IsFireSwordOn = false;                      // the next blow sweeps
    Ref<Enemy> ObsessionTarget;
    Ref<::SecondShadow> SecondShadow;
};
