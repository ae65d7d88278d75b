#pragma once

#include "data/ArcadeWaveData.h"
#include "data/EnemyTypeData.h"
#include "enemies/Monster.h"

// Calls monsters into the room, one after the other, until it breaks or has none left.
class Enemy_EnemyBox : public Enemy_Rooted {
public:
    void OnEnabled() override;
    bool Act() override;
    FIELD(std::vector<EnemyTypeData>, enemyTypeList, {});
    FIELD(int, maxEnemyCount, 5);              // in one life

private:
    int remainingEnemyCount = 0;
};

// The waves of the arcade come out of it. It can't be hurt, and waits to be asked.
class Enemy_ArcadeEnemyBox : public Monster {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    bool Thinks() const override { return false; }
    using Monster::HP;
    using Monster::Shield;
    void HP(int) override { Monster::HP(hp); }
    void Shield(int) override { Monster::Shield(shield); }

    bool Spawn(const ArcadeWaveData& wave);  // false: nobody comes
};
