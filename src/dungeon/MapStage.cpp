#include "dungeon/MapStage.h"

#include <cmath>

#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "dungeon/AbyssGate.h"
#include "dungeon/FloorMood.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(MapStage);

MapStage::MapStage(MapType kind) : Map(kind) {}

void MapStage::OnEnabled() {
    if (EnterFirstTime()) {
        const auto& looks = services.Grid->CurStageData().floors;
        const auto depth = static_cast<std::size_t>(std::max(services.Grid->GetStageCount() - floor - 1, 0));
        if (depth < looks.size()) {
            ShowFloorMood(ThisObject(), looks[depth]);
            services.PaletteSwap->PaintBeyond(*this);  // it has the tint of these walls
        }
    }
    if (goldenGhoul.TryBegin()) goldenGhoulSpawn = Start(SpawnGoldenGhoul());
}

void MapStage::OnDisabled() {
    goldenGhoulSpawn.Stop();
    goldenGhoul.CancelPending();  // tried again when the room is shown
}

std::string MapStage::StageName() { return RoomTitle(FloorLine()); }

std::string MapStage::StageNameWithDungeonLevel() {
    const bool isAbyss = services.Grid->IsInAbyss();
    if (services.Grid->selectedStage < 1 || (isAbyss && services.Arcade->PlaysArcade())) return StageName();
    return RoomTitle(FloorLine(), isAbyss ? services.Abyss->AbyssLevel : services.DungeonMaster->DungeonLevel());
}

// ---- Where the doors lead ----

namespace {

class DoorPlan {
public:
    DoorPlan(MapStage& room, GridManager& grid) : room(room), grid(grid), doors(room.DoorList), stage(grid.selectedStage),
        total(grid.GetStageCount()), left(grid.GetCurStageCount()), isAbyss(grid.IsInAbyss()) {}

    void Run() {
        bool isWave = services.Arcade->PlaysWaves();
        if (room.entranceDoor && !isWave) {
            MarkEntrance(grid, *room.entranceDoor, room.enterNode);
            std::erase_if(doors, [&](auto& door) { return door.Id() == room.entranceDoor.Id(); });
        }
        bool isFirstRoom = left == total, isCheckpoint = room.mapIndex == NeutralMap::CheckpointMap;
        if (stage == 0 && left == 3) return BossExit([&] { return grid.GetRandomMiddleBossMapIndex(); });
        if (stage == 0 && left == 1) return BossExit([&] { return grid.GetRandomBossMapIndex(); });
        if (stage == 0 && !isFirstRoom && left % 5 == 1) return;
        if (!isAbyss) return !isFirstRoom && left == 1 && stage > 0 ? BossExit([&] { return grid.GetRandomBossMapIndex(); }) : RegularExit();

        if (isCheckpoint && !doors.empty()) return BossExit([&] { return grid.GetRandomMapIndex(); });  // one way goes on
        bool hasPassages = isCheckpoint || stage == 9 || stage >= 13, isAtEnd = left == 0 && !isFirstRoom;
        if (doors.empty()) {
            if (!hasPassages) return;
            if (isAtEnd) EnterStage(grid, stage + 1);
            else if (room.AbyssGateList.size() > 1) Raise();
            return GateExit();
        }
        if (stage < 13 && left == 1 && !isFirstRoom) return BossExit([&] { return grid.GetRandomBossMapIndex(); });
        if (stage >= 13 && isAtEnd) {
            EnterStage(grid, stage + 1);
            return BossExit([&] { return grid.GetRandomMapIndex(); });
        }
        RegularExit();
    }

private:
    void NormalDoor(Door& door) {
        MarkExit(grid, door);
        door.lockType = LockType::Bronze;
        door.SetNormal();
    }

    void RegularDoors() {
        for (auto& door : doors) {
            NormalDoor(*door);
            LinkExit(grid, *door, [&] { return grid.GetRandomMapIndex(); });
        }
    }

    template <class Choose>
    void BossExit(const Choose& choose) {
        KeepOneExit(grid, doors, room.DoorList, room.doorList);
        if (doors.empty()) return;
        NormalDoor(*doors[0]);
        LinkExit(grid, *doors[0], choose);
    }

    void GateExit() {
        auto gates = room.AbyssGateList;
        KeepOneExit(grid, gates, room.AbyssGateList, room.gateList);
        if (gates.empty()) return;
        MarkExit(grid, *gates[0], TileTrigger::Gate);
        LinkExit(grid, *gates[0], [&] { return grid.GetRandomMapIndex(); });
    }

    // The chance of a special door grows with each room that had none.
    void Raise() {
        auto& buffs = *services.Buffs;
        grid.specialMapRate += grid.specialMapRateValue * (buffs.Has(AlterType::Bead) ? buffs.Data().lightBeadRateValue : 1);
    }

    bool HasSpecialDoor() {
        auto& special = isAbyss ? grid.abyssSpecialMaps : grid.specialMaps;
        if (special.empty() || !services.Arcade->Rules().specialRooms) return false;
        float rate = grid.specialMapRate;
        if (stage >= 1 && !isAbyss) rate += services.DungeonMaster->SpecialRoomRate();
        return Random::Range(0.0f, 100.0f) < rate;
    }

    void RegularExit() {
        if (doors.size() > 1) {
            if (HasSpecialDoor()) return Split();
            Raise();
            KeepOneExit(grid, doors, room.DoorList, room.doorList);
        }
        RegularDoors();
    }

    void Split() {
        grid.specialMapRate = grid.SpecialMapRate.at(static_cast<std::size_t>(stage));
        auto i = static_cast<std::size_t>(Random::Range(0, static_cast<int>(doors.size())));
        Door& special = *doors[i];
        doors.erase(doors.begin() + static_cast<std::ptrdiff_t>(i));
        MarkExit(grid, special, TileTrigger::SpecialDoor);
        special.lockType = isAbyss ? LockType::Gold : LockType::Silver;
        bool isWarning = isAbyss && Random::Range(0.0f, 100.0f) < grid.WarningMapRate.at(static_cast<std::size_t>(stage)) &&
                         !grid.abyssSpecialEnemyMaps.empty();
        isWarning ? special.SetWarning() : special.SetSpecial();
        LinkExit(grid, special, [&] {
            return isWarning ? grid.GetRandomAbyssSpecialEnemyMapIndex() : isAbyss ? grid.GetRandomAbyssSpecialMapIndex() : grid.GetRandomSpecialMapIndex();
        });
        RegularDoors();
    }

    MapStage& room;
    GridManager& grid;
    std::vector<Ref<Door>> doors;
    int stage, total, left;
    bool isAbyss;
};

}  // namespace

// A revival at a camp fire asks again. What was decided once stays: the cells are marked, no exit goes and none is drawn.
void MapStage::DoorSetting() {
    bool isDecided = std::ranges::any_of(DoorList, [&](auto& door) { return door.Id() != entranceDoor.Id() && door->connectMapIndex != -1; }) ||
                     std::ranges::any_of(AbyssGateList, [](auto& gate) { return gate->connectMapIndex != -1; });
    if (!isDecided || !isInit) return DoorPlan(*this, *services.Grid).Run();
    for (auto& door : DoorList)
        MarkExit(*services.Grid, *door, door->lockType == LockType::Bronze ? TileTrigger::Door : TileTrigger::SpecialDoor);
    for (auto& gate : AbyssGateList) MarkExit(*services.Grid, *gate, TileTrigger::Gate);
}

// ---- A rare guest ----

Routine MapStage::SpawnGoldenGhoul() {
    while (enemyList.empty()) co_await NextFrame;
    goldenGhoul.Complete();
    if (services.Arcade->PlaysArcade()) co_return;
    ++Enemy_GoldenGhoul::floorCount;
    float base = services.Game->OnGoldenGhoulStatue() ? 1.12f : 1.11f;
    if (Random::Range(0.0f, 100.0f) >= std::pow(base, static_cast<float>(Enemy_GoldenGhoul::floorCount))) co_return;
    NodeRef node = services.Grid->GetRandomSpawnNode();
    auto parent = ThisObject().Child("Enemy");
    if (!node || !parent) co_return;
    const Ref<Object> ghoul = services.ObjectPools->PopFromPool(SpawnEnemyType::GoldenGhoul, node->position, &*parent);
    if (!ghoul) co_return;
    services.ObjectPools->Keep(ghoul);
    Enemy_GoldenGhoul::floorCount = 0;
}
