#pragma once

#include "Camp.h"
#include "data/MonsterTypes.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "world/ObjectPoolManager.h"

// For those who take pictures of a fight. First they go from the camp into a room:
inline void EnterFirstRoom(Play& play) {
    const nlohmann::json gate = play.State()["exits"].back();
    Camp::Stand(gate["x"], gate["y"].get<int>() - 1);
    play.Key("Up").Until([] { return Camp::Room().mapType == MapType::MapStage && Camp::IsPlaying(); }, 30);
}

inline NodeRef InTheMiddle(int x, int y) { return Camp::Grid().GetNode(Camp::Room().numOfX / 2 + x, Camp::Room().numOfY / 2 + y); }

// The hero stands in its middle, and around him, at these places from there, foes who hold still.
inline void Pose(std::initializer_list<std::pair<int, int>> places) {
    ObjectPoolManager& pools = *services.ObjectPools;
    Map& room = Camp::Room();
    pools.PushAllMapObjects();
    for (const Ref<Enemy>& foe : std::vector(room.enemyList)) foe->ThisObject().SetActive(false);
    const NodeRef middle = InTheMiddle(0, 0);
    Camp::Stand(middle->x, middle->y);
    Camp::Hero().SetHP(Camp::Hero().GetMaxHP());
    Camp::Hero().Reveal();
    for (int i = 0; auto [x, y] : places) {
        constexpr SpawnEnemyType kinds[] = {SpawnEnemyType::Ghoul, SpawnEnemyType::Slime, SpawnEnemyType::Bat};
        if (!InTheMiddle(x, y)->tile->IsSpawnTile()) continue;
        const Ref<Enemy> foe = PartOf<Enemy>(pools.PopFromPool(kinds[i++ % 3], InTheMiddle(x, y)->position, &room.ThisObject()));
        foe->MaxHP = 1000;
        foe->SetHP(1000);
        foe->ShieldRate = 0;
        foe->Stun = true;
    }
}
