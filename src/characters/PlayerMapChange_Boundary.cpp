#include "characters/Player.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/MapPolicies.h"
#include "dungeon/AbyssGate.h"
#include "dungeon/GridManager.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactManager.h"
#include "meta/BalanceAlterManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterShopManager.h"
#include "meta/MysticManager.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "ui/StatPanel.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"

// What changes with the room, for the hero and for the run.

// ---- A room is left ----

void PlayerMapChange::LeaveRoom(bool isShortcut) {
    auto& buffs = *services.Buffs;
    if (!isShortcut && services.Grid->IsAtHome()) services.Progression->isDie = false;
    Item::TakeAll(*services.Grid->curMap, &Item::ComesAlong);  // he was faster than what flies to him
    player->LeaveRoom(isActualFloorProgression && !isShortcut);
    buffs.PrepareForMapUnload();
}

// Behind the curtain. Who may come back finds the room's monsters as they were, and loot for as long as a way leads there.
void PlayerMapChange::ClearRoom(MapTransitionRouteRole routeRole) {
    const Ref<Map>& lit = services.Game->checkPointMap;  // none yet: he may come back to light the fire that he passes by
    if (MapTransitionClassifier::ShouldReleaseOutgoingMapObjects(routeRole)) services.ObjectPools->PushAllMapObjects(lit ? lit : services.Grid->curMap);
    else services.ObjectPools->PushAll();
    if (routeRole == MapTransitionRouteRole::Exit) services.ObjectPools->PushAll(PoolCategory::Item);
}

// ---- A new floor begins ----

void PlayerMapChange::ChangeMystic(bool mayWeaken) {
    const auto mystic = services.Mystic.Get();
    if (!isActualFloorProgression || !mystic) return;
    if (!mayWeaken || !mystic->enemyDebuff) return mystic->MapChangeInit();
    services.Abyss->WeaknessOn();
    mystic->EnemyDebuff();
}

void PlayerMapChange::BeginActualFloorProgression() {
    if (!isActualFloorProgression) return;
    services.Buffs->MapChangeInit();
    services.Ui->Get<StatPanel>().ResetAttackStat();  // what the floor itself changes is marked from here on
    if (auto pet = services.Game->CurPet()) pet->MapChangeInit();
}

// ---- A run begins, in the dungeon or in the abyss, or has ended ----

// Once he has arrived: before, nothing can give him health.
Routine PlayerMapChange::StartRunBlessings() {
    co_await Until([] { return services.Game->FloorStart(); });
    auto& buffs = *services.Buffs;
    const Infomation& profile = *services.Progression;
    if (player->playerType == PlayerType::Pirate && profile.playerLevel[PlayerType::Pirate] > 0) buffs.AlterOn(AlterType::Dice);
    player->PassiveAlterA();
    player->PassiveAlterB();
    if (player->playerType == PlayerType::Shaman && profile.SelectedUltimateSkillA(PlayerType::Shaman)) buffs.AlterOn(AlterType::RainbowQuestionmark);
    if (services.Arcade->PlaysArcade())
        for (AlterType blessing : ArcadeManager::DataOf(services.Arcade->played).blessings) buffs.AlterOn(blessing);
}

Routine PlayerMapChange::GoOnThroughAbyss() {
    co_await Until([] { return services.Game->FloorStart(); });
    services.Grid->AbyssMiddleSaveLoad();
}

// What he was given at home would spoil some of the arcade's games: he could rise again, or die of the slightest poison.
static void LeaveBannedBlessings() {
    BuffDebuffManager& buffs = *services.Buffs;
    for (int slot = static_cast<int>(buffs.run.slots.size()); slot-- > 0;) {
        const HeldBlessings::Slot& held = buffs.run.slots[static_cast<std::size_t>(slot)];
        if (services.Arcade->IsBanned(held.isRainbow ? AlterType::RainbowQuestionmark : held.kind)) buffs.AlterOff(slot);
    }
}

void PlayerMapChange::CommitBoundaryState(const Ref<Map>& source, const Trap_Door& passage) {
    const bool leavesForAbyss = dynamic_cast<const AbyssGate*>(&passage) && source->mapIndex == NeutralMap::AbyssStart;
    if (leavesForAbyss && !services.Arcade->PlaysArcade()) services.Grid->AbyssMiddleSaveLoadCount.Forget();  // the arcade leaves a saved run alone
    const int room = passage.connectMapIndex;
    if (room == NeutralMap::Lobby) return ReturnToCamp();
    if (!SetsOut(passage)) return;  // also who is back from a room beside the first
    if (way == Ref(&passage)) {
        services.Game->checkPointMap = nullptr;
        player->StartAfresh(Player::Afresh::SetOut);
        LeaveBannedBlessings();
        player->AnimaitonSpeedInit();  // in the arcade, what he wears makes him no faster
    }
    const bool goesOn = room == NeutralMap::CheckpointMap, isAbyss = goesOn || room == NeutralMap::AbyssStart;
    if (goesOn) services.Buffs->ClearBuffDebuff();  // before he is healed: some keep him weak
    if (isAbyss) services.Priest->BlessInit();
    if (isAbyss && !services.Arcade->PlaysArcade()) services.Priest->GetBless(), services.Abyss->AbyssEnter = 1;
    const int given = services.Buffs->ShieldGiven();  // at home, for this run
    if (isAbyss || room == NeutralMap::LobbyStart || room == SpecialMap::EnemyWave) {
        player->SetShield(player->FullShield() + given);
        player->SetHP(player->GetMaxHP());
    } else if (room != NeutralMap::ShortcutMap) {
        return;
    }
    Start(goesOn ? GoOnThroughAbyss() : StartRunBlessings());
}

void PlayerMapChange::ReturnToCamp() {
    GridManager& grid = *services.Grid;
    grid.selectedStage = std::clamp(grid.storedStage(), 0, grid.LastStage());  // as the game's start has it
    grid.intersection = 0;
    grid.MapIndexSetting();

    auto& buffs = *services.Buffs;
    services.Priest->BlessInit();
    if (services.BalanceAlter) services.BalanceAlter->BalanceAlterClear();
    buffs.ClearBuffDebuff();
    player->SetShield(player->FullShield());
    player->SetHP(player->GetMaxHP());
}
