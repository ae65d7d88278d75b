#include "characters/Player.h"
#include "characters/PlayerMapChange.h"
#include "data/ArcadeData.h"
#include "data/MapPolicies.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "engine/Store.h"
#include "flow/ArcadeManager.h"
#include "flow/ArcadeWaveMapStage.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "world/SoundManager.h"

// ---- From the camp into a mode ----

void ArcadeManager::EnterMode(ArcadeMode mode) {
    const Player& hero = *services.Game->CurPlayer();
    if (PlaysArcade() || hero.playerType == DataOf(mode).notFor || hero.Beside<PlayerMapChange>()->IsInFlight()) return;
    Start(Enter(mode));
}

Routine ArcadeManager::Enter(ArcadeMode mode) {
    const Ref<PlayerMapChange> way = services.Game->CurPlayer()->Beside<PlayerMapChange>();
    way->Leave(DataOf(mode).room, 0, [this, mode] { return Begin(mode); });
    co_await While([way] { return way && way->IsInFlight(); });
    if (!PlaysArcade()) SayShut("ArcadeLock");
}

// Asked for when nothing else should fail any more. If it does, the coin comes back with the mode's end.
bool ArcadeManager::Begin(ArcadeMode mode) {
    if (const auto arena = services.Grid->GetMap(DataOf(mode).room).As<ArcadeWaveMapStage>(); arena && !arena->IsPlayable()) {
        Logger::Error("The arena lacks its door or its start button.", "ArcadeManager");
        return false;
    }
    if (!ArcadeCoinRuntimeService().TryChangeCoinCount(-1)) {
        Logger::Warning("Arcade entry was cancelled because a trusted entry-coin charge could not be committed.", "ArcadeManager");
        return false;
    }
    Store::IfTakenBack([this] { played = ArcadeMode::Total, ArcadeStoneArtifactStatRate = 1; });
    played = mode;
    ArcadeStoneArtifactStatRate = 0;
    services.DungeonMaster->DungeonLevel(1);
    services.Sound->PlayOneShotSFX(services.Sound->arcadeCoinSFX);
    return true;
}

// ---- From the arena to a boss ----

void ArcadeManager::OpenBossDoor(int group) {
    GridManager& grid = *services.Grid;
    const auto& doors = grid.curMap->DoorList;
    if (doors.empty()) return Logger::Error("Arcade elite boss room cannot be connected because the source door is missing.", "ArcadeManager");
    Door& door = *doors.front();
    grid.RemoveProgressMap(std::exchange(door.connectMap, nullptr));  // of the boss before
    door.connectMapIndex = SpecialMapClassifier::GetArcadeWaveBossMapIndex(group);  // built when the hero walks there
    door.connectMapFloor = 0;
    IsWaveModeBossRoomUnLock = false;
    if (auto arena = grid.curMap.As<ArcadeWaveMapStage>()) arena->ShowWay();
}
