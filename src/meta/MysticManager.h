#pragma once

#include "composition/Managers.h"

class Map;

// The mystic and her cards.
// STAND-IN: has no more than others call so far.
class MysticManager : public Singleton<MysticManager> {
public:
    float EnemyHPRate = 1;       // what his cards did to the abyss
    int EnemyAttackDamage = 0;
    void EnemyDebuff() { enemyDebuff = false; }  // weakens the next floor's monsters
    void MapChangeInit() {}                      // the next floor has begun
    bool enemyDebuff = false;                    // to come
    Ref<Map> getCardMap;                         // where she has given one
};
