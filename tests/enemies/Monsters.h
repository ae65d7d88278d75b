#pragma once

#include <gtest/gtest.h>

#include "characters/Arena.h"
#include "enemies/Enemy_Mimic.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "flow/AbyssManager.h"
#include "flow/DungeonMasterManager.h"
#include "meta/MysticManager.h"
#include "ui/UIManager.h"

// As if the hero had bumped into it.
inline void WakeIfMimic(Enemy& monster) {
    if (auto mimic = dynamic_cast<Enemy_Mimic*>(&monster)) mimic->OccupyNode(mimic->ThisNode), mimic->WakeUp();
}

// A swordsman in the middle of the arena, and the monsters of the game.
class MonsterTest : public testing::Test {
protected:
    void SetUp() override {
        Random::Seed(1);
        profile.InfomationInit();
        Log::exceptions.clear();
        grid.selectedStage = 1;
    }
    void TearDown() override { EXPECT_EQ(Log::exceptions, std::vector<std::string>()); }

    // As in a run: time passes, and blessings are at work.
    void BeginFloor() {
        arena.game.enemyBlinkTypes = {{white, 0.12f, 1}};
        arena.game.FloorStart(true);
        room.mapType = MapType::MapStage;
        hero.Init();
        buffs.Follow();
    }

    Monster& Put(SpawnEnemyType type, Vec2 cell) { return *arena.pools.PopFromPool(type, cell, &room.ThisObject())->Find<Monster>(); }

    // One that walks in whole tenths of a second and has nothing else to do: no hero is to be seen.
    Monster& PutWalker(SpawnEnemyType type, Vec2 cell) {
        hero.isHide = true;
        Monster& monster = Put(type, cell);
        monster.MoveSpeed = 2, monster.MoveDelay = 0.5f;
        monster.Stun = true;  // its own mind is silent
        arena.Pass(0.02);
        monster.Stun = false;
        return monster;
    }

    Arena arena;
    DungeonMasterManager& dungeonMaster = arena.Make<DungeonMasterManager>();
    AbyssManager& abyss = arena.Make<AbyssManager>();
    MysticManager& mystic = arena.Make<MysticManager>();
    UIManager& ui = arena.Make<UIManager>();
    GridManager& grid = arena.grid;
    BuffDebuffManager& buffs = arena.buffs;
    Infomation& profile = arena.profile;
    Map& room = *arena.room;
    Player& hero = arena.Enter("SwordMan", {3, 3});
};
