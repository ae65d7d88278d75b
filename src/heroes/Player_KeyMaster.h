#pragma once

#include "characters/HeroAttack.h"

class Map;

// Seen only from nearby, and no bronze door holds him: he can walk past a fight.
class Player_KeyMaster : public Player {
public:
    void OnInit() override;
    DamageTerms Damage() const override;
    std::vector<int*> Deeds() override { return {&ultiDamagePlus, &ultiDamageMinus}; }
    void LeaveRoom(bool isForNextFloor) override;
    void StartAfresh(Afresh) override { enemyKillCount = 0; }

    std::vector<Ref<Map>> enemyKillCheckMap; // rooms that were settled
    int enemyKillCount = 0;                  // in this room
    int ultiDamagePlus = 0, ultiDamageMinus = 0;
};
