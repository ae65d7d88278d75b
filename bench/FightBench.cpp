#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "characters/HeroAttack.h"
#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/MonsterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Monster.h"
#include "engine/Allocations.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Scene.h"
#include "engine/Store.h"
#include "engine/Task.h"
#include "engine/draw/Screen.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"

namespace {

// A big hall full of monsters that chase and strike a hero who can't die, while shots fly and so many blessings act.
// Reported: seconds of the game for each second of ours. Seen: each frame is drawn.
void Fight(benchmark::State& state) {
    Engine::ResetStatics();
    const bool isSeen = state.range(3);
    if (isSeen) Screen::Open(540, 960, true);
    Random::Seed(1);
    Clock::DriveByHand();
    Tasks::useThreads = false;
    Store::SetInt("Tutorial", 4);
    Scenes::Load("Game");
    Scenes::Swap();
    for (int i = 0; i < 300; ++i) Engine::Frame(1 / 60.0);

    GridManager& grid = *services.Grid;
    GameManager& game = *services.Game;
    Map& room = *grid.curMap;
    constexpr int size = 20;
    grid.numOfX = grid.numOfY = room.numOfX = room.numOfY = size;
    grid.NodeInit();
    for (auto& node : room.nodes) node->tile->TileType = TileType::Floor;
    Player& hero = *game.CurPlayer();
    hero.ThisNode = grid.GetNode(10, 10);
    hero.ThisNode->tile->TryOccupy(hero);
    hero.ThisObject().Position({10, 10});

    std::vector<Ref<Enemy>> monsters;
    constexpr SpawnEnemyType kinds[] = {SpawnEnemyType::Slime, SpawnEnemyType::Frog, SpawnEnemyType::DarkKnight};
    auto put = [&](int i) -> Ref<Enemy> {
        const Vec2 cell{static_cast<float>(1 + i % 6 * 3), static_cast<float>(1 + i / 6 % 10 * 2 - (i % 6 == 3))};
        const Ref<Enemy> monster = PartOf<Enemy>(services.ObjectPools->PopFromPool(kinds[i % 3], cell, &room.ThisObject()));
        monster->MaxHP = 1'000'000;
        monster->SetHP(monster->MaxHP);
        return monster;
    };
    for (int i = 0; i < state.range(0); ++i) monsters.push_back(put(i));
    std::vector<AlterType> blessings = Kinds<AlterType>();
    Random::Shuffle(blessings);
    for (long i = 0; i < state.range(2); ++i) services.Buffs->AlterOn(blessings[static_cast<std::size_t>(i)], -1, false);
    if (state.range(2) == Int(AlterType::Total)) services.Buffs->run.synergies = Kinds<SynergyType>(), services.Buffs->Follow();
    if (state.range(2) > 0) room.mapType = MapType::MapStage;  // in the camp they sleep

    long blows = 0, frames = 0, effects = 0;
    const auto before = allocations.count;
    const int shots = static_cast<int>(state.range(1));
    std::vector<Ref<Object>> flying(static_cast<std::size_t>(shots));
    for (auto _ : state) {
        hero.SetHP(14);
        if (++frames % 20 == 0) services.Buffs->PlayerMove();
        if (frames % 30 == 0 && !monsters.empty()) services.Buffs->PlayerAttack(*monsters[static_cast<std::size_t>(frames) % monsters.size()], false, Direction::Up);
        for (int i = 0; auto& monster : monsters) {
            if (!monster || !monster->ThisObject().ActiveSelf()) monster = put(i);  // some effects kill at once
            blows += monster->fight.IsRunning();
            ++i;
        }
        for (std::size_t i = 0; i < flying.size(); ++i) {
            if (flying[i] && flying[i]->ActiveSelf()) continue;
            flying[i] = services.ObjectPools->PopFromPool(Projectiles::Projectile_HandAxe, {static_cast<float>(i % size), 0});
            Projectile& shot = *flying[i]->Find<Projectile>();
            shot.player = &hero;
            shot.attackCheckLayer = hero.thisPlayerAttack->attackCheckLayer;
            shot.attackProjectilesSpeed = 4 + static_cast<int>(i) / size;
            shot.firstNode = grid.GetNode(static_cast<int>(i) % size, 0);
            shot.SetDirection(Direction::Up);
            shot.isPlayerAttack = state.range(2) == 0;  // else each is a blow, with all that it sets off
        }
        Engine::Frame(1 / 60.0);
        effects += services.ObjectPools->CountOut(PoolCategory::Particle);
    }
    state.counters["effects"] = static_cast<double>(effects) / static_cast<double>(state.iterations());
    state.counters["allocations"] = static_cast<double>(allocations.count - before) / static_cast<double>(state.iterations());
    state.counters["times real time"] = benchmark::Counter(static_cast<double>(state.iterations()) / 60, benchmark::Counter::kIsRate);
    state.counters["striking"] = static_cast<double>(blows) / static_cast<double>(state.iterations());
    Scenes::Close();
    if (isSeen) Screen::Close();
    Tasks::useThreads = true;
    Clock::DriveByHand(false);
}
BENCHMARK(Fight)->Unit(benchmark::kMicrosecond)->ArgNames({"monsters", "shots", "blessings", "seen"})
    ->Args({0, 0, 0, 0})->Args({60, 0, 0, 0})->Args({0, 100, 0, 0})->Args({60, 100, 0, 0})->Args({20, 0, 60, 0})
    ->Args({60, 100, Int(AlterType::Total), 0})->Args({60, 100, 0, 1})->Args({60, 100, Int(AlterType::Total), 1});

}  // namespace
