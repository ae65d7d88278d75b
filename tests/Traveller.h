#pragma once

#include <ctime>

#include "Camp.h"
#include "characters/PlayerMapChange.h"
#include "dungeon/Door.h"
#include "engine/Engine.h"

// A hero whom nothing can hurt goes through exits, wherever he stands and whatever locks them.
class Traveller : public Camp {
public:
    void Go(Trap_Door& exit) {
        Player& hero = *services.Game->CurPlayer();
        hero.IsImmotal = true;
        const Ref<Map> before = Grid().curMap;
        hero.Beside<PlayerMapChange>()->StartMapChange(exit);
        for (int frames = 0; frames < 600; ++frames) {
            Frame();
            const Ref<GridManager> grid = services.Grid;
            if (grid && grid->curMap && grid->curMap != before && IsPlaying()) break;
        }
        ASSERT_NE(Grid().curMap, before) << "the hero did not get through " << (exit.ThisObject().name);
        ++changes;
    }

    // The way on.
    Door* Forward() { return Exit(LockType::Bronze); }
    Door* Exit(LockType lock) {
        for (auto& door : Room().DoorList)
            if (door.Id() != Room().entranceDoor.Id() && door->connectMapIndex != -1 && door->lockType == lock) return &*door;
        return nullptr;
    }

    void Frame() {
        const std::clock_t start = std::clock();
        Engine::Frame(0.1);
        slowFrames += static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC > noticed;
    }

    int changes = 0;
    int slowFrames = 0;
    static constexpr double noticed = __has_feature(address_sanitizer) ? 0.5 : 0.05;  // s of work in one frame
};
