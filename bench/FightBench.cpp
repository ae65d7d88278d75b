#include <benchmark/benchmark.h>

#include <fmt/format.h>

#include "characters/HeroAttack.h"
#include "characters/Projectile.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Monster.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Scene.h"
#include "engine/Store.h"
#include "engine/Task.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"

namespace {

// A big hall full of monsters that chase and strike a hero who can't die, while shots fly. Reported: seconds of the game
// for each second of ours.
void Fight(benchmark::State& state) {
    Engine::ResetStatics();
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
    for (int i = 0; i < state.range(0); ++i) {
        const Vec2 cell{static_cast<float>(1 + i % 6 * 3), static_cast<float>(1 + i / 6 % 10 * 2 - (i % 6 == 3))};
        monsters.push_back(services.ObjectPools->PopFromPool(kinds[i % 3], cell, &room.ThisObject())->Find<Enemy>());
    }
    long blows = 0;
    const int shots = static_cast<int>(state.range(1));
    std::vector<Ref<Object>> flying(static_cast<std::size_t>(shots));
    for (auto _ : state) {
        hero.SetHP(14);
        for (auto& monster : monsters) {
            if (monster->HP() < 50) monster->SetHP(100);
            blows += monster->fight.IsRunning();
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
        }
        Engine::Frame(1 / 60.0);
    }
    state.counters["times real time"] = benchmark::Counter(static_cast<double>(state.iterations()) / 60, benchmark::Counter::kIsRate);
    state.counters["striking"] = static_cast<double>(blows) / static_cast<double>(state.iterations());
    Scenes::Close();
    Tasks::useThreads = true;
    Clock::DriveByHand(false);
}
BENCHMARK(Fight)->Unit(benchmark::kMicrosecond)->ArgNames({"monsters", "shots"})->Args({0, 0})->Args({60, 0})->Args({0, 100})->Args({60, 100});

}  // namespace
