#pragma once

#include "characters/Player.h"

class Map;

// STAND-IN: has only what a room change asks of him.
class Player_KeyMaster : public Player {
public:
    void LeaveRoom(bool isForNextFloor) override;

    std::vector<Ref<Map>> enemyKillCheckMap; // rooms that were settled
    int enemyKillCount = 0;                  // in this room
    int ultiDamagePlus = 0, ultiDamageMinus = 0;
};
