#include "bosses/TwinAttack.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/PlayerMapChange.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/Door.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"
#include "enemies/Enemy_Mimic.h"
#include "flow/Arcade.h"
#include "flow/ArcadeManager.h"
#include "flow/ArcadeWaveMapStage.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "heroes/SecondShadow.h"
#include "meta/InventoryManager.h"
#include "meta/LeaderBoardObject.h"
#include "platform/PlatformSocial.h"
#include "tutorial/Tutorial3Manager.h"
#include "ui/AbyssRunPanel.h"
#include "ui/BalanceAlterPanel.h"
#include "ui/ChestPanel.h"
#include "ui/DestinyAlterPanel.h"
#include "ui/OfferPlate.h"
#include "ui/StatuePanel.h"
#include "ui/UIManager.h"
#include "world/Box.h"
#include "world/Cage.h"
#include "world/CampFire.h"
#include "world/NPC.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"
#include "world/VideoTape.h"

static bool IsNamed(const Tile& tile, const char* part) { return tile.triggerObj && tile.triggerObj->name.find(part) != std::string::npos; }

// ---- Blows: the animation begins here, and its hit lands on the target that was chosen now ----

void PlayerMove::SwingWeapon() {
    RestartActionLockRoutines();
    player->thisAnimator->SetBool("Attack", true);
    player->thisAnimator->SetBool("Skill", false);  // what is left of it would delay the blow, and strike whom he means now
}

void PlayerMove::Bump(const Foe& foe) {
    HeroAttack& attack = *player->thisPlayerAttack;
    SwingWeapon();
    services.Sound->PlayOneShotSFX(services.Sound->playerAttack, player->playerType);
    if (!foe.isCore) attack.BumpStarts();
    if (!attack.Shoots()) {  // else what stops the shot would be asked twice
        if (attack.Lands(foe)) attack.Target = foe.enemy;
        if (!foe.isCore) attack.AimAround(nextNode);
    }
    TryActivateFireSword();
    ShadowStrikes(*player, nextNode);
}

void PlayerMove::TryActivateFireSword() {
    constexpr float angles[] = {0, 180, 90, 270};  // up, down, left, right
    auto& buffs = *services.Buffs;
    if (!buffs.Has(SynergyType::FireSword) || !Chance(buffs.Data().fireSwordRate)) return;
    const Vec2 place = ThisObject().Position() + WayOf(player->Direction()) * 0.5f;  // between his row and the next
    if (auto flame = services.ObjectPools->PopFromPool(Particles::FireSword, place)) flame->Rotation(angles[Int(player->Direction())]);
    buffs.IsFireSwordOn = true;
}

// ---- Ways that are shut ----

bool PlayerMove::OpenWay(Direction direction) {
    const Tile& tile = *nextNode->tile;
    const bool isShortcutRoom = services.Grid->curMap->mapType == MapType::MapShortcut;
    switch (tile.TileTrigger) {
    case TileTrigger::Door:
    case TileTrigger::SpecialDoor:
    case TileTrigger::StageClearDoor:
        if (services.Arcade->PlaysWaves() && services.Grid->curMap->enemyList.empty()) SayShut("DoorOfWaves");
        if (isShortcutRoom || services.Arcade->PlaysWaves()) return false;
        if (auto door = tile.Trigger<Door>()) InteractWithLockedDoor(*door);
        return true;
    case TileTrigger::Gate:
        if (auto gate = tile.Trigger<SwingingGate>()) TryGate(*gate, direction);
        return true;
    case TileTrigger::ShortCutDoor:
        if (!isShortcutRoom) return false;
        if (auto door = tile.Trigger<ShortCutDoor>(); door && !door->isUnLock) door->KeyUnLock(), ConnectCheck();
        return true;
    default: return false;
    }
}

void PlayerMove::InteractWithLockedDoor(Door& door) {
    if (door.IsHeldByGuide()) return door.EmptyKey();
    door.LockOnOff();  // the last monster may just have fallen
    if (door.isUnLock || door.unlockAnimation || door.isKeyUnLock) return;
    auto& buffs = *services.Buffs;
    const auto kind = static_cast<std::size_t>(door.lockType);
    const bool isRing = buffs.Has(AlterType::BronzeKeyRing) && door.lockType == LockType::Bronze;
    const bool isGoldenKey = buffs.Has(AlterType::GoldenKey) && (door.lockType == LockType::Silver || door.lockType == LockType::Gold);
    if (isRing || isGoldenKey) {
        if (!door.KeyUnLock()) return door.EmptyKey();
        const AlterType key = isRing ? AlterType::BronzeKeyRing : AlterType::GoldenKey;
        buffs.ShowAtWork(key);
        return;
    }
    if (services.Inventory->Key().at(kind) > 0) {
        if (!door.KeyUnLock()) return door.EmptyKey();  // none is spent where it does not help
        if (door.lockType == LockType::Royal) return;   // it is kept
        constexpr InventoryItemType keys[] = {InventoryItemType::BronzeKey, InventoryItemType::SilverKey, InventoryItemType::GoldKey};
        services.Inventory->AddItem(keys[kind], -1);
        services.Inventory->KeyChange();
        return;
    }
    door.EmptyKey();
}

void PlayerMove::TryGate(SwingingGate& gate, Direction direction) {
    if (gate.IsOpend()) return PassGate(gate);
    // The way out of the camp is in its upper wall.
    if (!services.Grid->curMap->enemyList.empty() && (!services.Grid->IsAtHome() || direction != Direction::Up)) return;
    gate.CheckOpen();
    Start(PassOnceOpen(&gate, player->ThisNode));
}

// Whoever opened it wants to go on, unless he has turned to something else.
Routine PlayerMove::PassOnceOpen(Ref<SwingingGate> gate, NodeRef from) {
    co_await While([gate] { return gate && gate->IsOpening(); });
    if (gate && gate->IsOpend() && player->ThisNode == from && IsFree() && IsReady()) PassGate(*gate);
}

void PlayerMove::PassGate(SwingingGate& gate) {
    if (IsTutorialScene()) return LeaveTutorial();
    if (services.Tutorial3) services.Tutorial3->ClearDoorPointer();
    auto pass = [mover = mapChange, way = Ref(&gate)] { if (way) mover->StartMapChange(*way); };
    const bool endsSavedRun = services.Grid->curMap->mapIndex == NeutralMap::AbyssStart && !services.Arcade->PlaysArcade() &&
                              GridManager::AbyssMiddleSaveSelectedStage.IsStored();
    return endsSavedRun ? AbyssRunPanel::AskToDelete("AbyssRunEnter", pass) : pass();
}

// ---- What else stands there ----

bool PlayerMove::Use(Direction direction) {
    Tile& tile = *nextNode->tile;
    const bool mayStrike = player->isAttackable;
    // Calls an operation of what stands there, if it is of that kind.
    auto with = [&]<class T>(Ref<T> thing, auto use) {
        if (thing) use(*thing);
        return true;
    };
    auto ask = [](auto& thing) {  // answers as people do
        services.Sound->PlayOneShotSFX(services.Sound->npcSelectSFX);
        thing.Open();
        return true;
    };

    switch (tile.TileTrigger) {
    case TileTrigger::PlayerSelect:
        RestartActionLockRoutines();
        return with(tile.Trigger<CampFire>(), [](CampFire& fire) { fire.FireOn(false); });
    case TileTrigger::NPC:
        RestartActionLockRoutines();
        return with(tile.Trigger<NPC>(), [this](NPC& person) {
            if (!person.SelectNPC()) PlayStationaryMoveFeedback();
        });
    case TileTrigger::Cage:
    case TileTrigger::PetBox:
        RestartActionLockRoutines();
        return with(tile.Trigger<Cage>(), [](Cage& cage) { cage.OpenCage(); });
    case TileTrigger::Box:
        if (!mayStrike) return false;
        SwingWeapon();
        if (IsNamed(tile, "Mimic")) WakeMimic(tile);
        else if (auto box = tile.Trigger<Box>()) box->BoxOpen();
        return true;
    case TileTrigger::Alter:
        return with(tile.Trigger<Trap_Alter>(), [&](Trap_Alter& altar) {
            if (altar.IsOff) return PlayStationaryMoveFeedback();
            if (altar.IsGuarded()) return SayShut("NotInFight"), PlayStationaryMoveFeedback();
            SwingWeapon();
            altar.UseAlter();
        });
    case TileTrigger::LeaderBoard:
        return with(tile.Trigger<LeaderBoardObject>(), [this](LeaderBoardObject& board) {
            if (!PlatformSocial::IsAuthenticated()) return player->Say(services.Strings->GetString("LeaderBoard_Says"));
            board.ShowOverlay(services.Grid->curMap->mapIndex == NeutralMap::AbyssStart ? LeaderBoardElements::abyssLevel : LeaderBoardElements::leaderHighScore);
        });
    case TileTrigger::DestinyAlter: return ask(services.Ui->Get<DestinyAlterPanel>());
    case TileTrigger::BalanceAlter: return ask(services.Ui->Get<BalanceAlterPanel>());
    case TileTrigger::Chest: return ask(services.Ui->Get<ChestPanel>());
    case TileTrigger::GoldenGhoulStatue:
        if (services.Game->OnGoldenGhoulStatue()) return false;
        services.Ui->Get<OfferPlate>().Close();  // the window says it, too
        return ask(services.Ui->Get<StatuePanel>());
    case TileTrigger::VideoTape: return with(tile.Trigger<VideoTape>(), [](VideoTape& tape) { tape.PushVideoTape(); });
    case TileTrigger::Arcade:
        if (IsStartButton(tile))
            return with(services.Grid->curMap->Beside<ArcadeWaveMapStage>(), [this](ArcadeWaveMapStage& wave) {
                if (services.Arcade->isWaveBuffSelect) wave.Locked();
                if (wave.isPressed) return PlayStationaryMoveFeedback();
                MoveToNextNodeAndConsumeHideTurn();  // stepping on it starts the wave
            });
        return with(tile.Trigger<Arcade>(), [](Arcade& machine) {
            if (machine.isPowerOn) return machine.Open();
            SayShut("ArcadeLock");
        });
    case TileTrigger::Obstacle: {
        if (!mayStrike) return false;
        if (const Ref<Object> thing = tile.triggerObj; thing && BreakObstacle(*thing, nextNode)) {
            SwingWeapon();
            services.Sound->PlayOneShotSFX(services.Sound->playerAttack, player->playerType);
            return true;
        }
        if (const std::string words = tile.triggerObj ? tile.triggerObj->name + "_Says" : ""; services.Strings->Find(words))
            player->Say(services.Strings->GetString(words));  // some things at home are worth a word
        const bool isTwin = IsNamed(tile, "TwinAttack") && ((direction == Direction::Left && nextNode->position.x > 4) ||
                                                            (direction == Direction::Right && nextNode->position.x < 4));
        if (!isTwin) return false;
        const auto twin = tile.Trigger<TwinAttack>();
        tile.SetTrigger(TileTrigger::Empty, nullptr);
        SwingWeapon();
        return with(twin, [](TwinAttack& it) { it.Attack(); });
    }
    case TileTrigger::ThornStone:
        PlayStationaryMoveFeedback();
        return with(tile.Trigger<Trap_ThornStone>(), [](Trap_ThornStone& stone) { stone.Attack(); });
    default: return false;
    }
}

void PlayerMove::WakeMimic(Tile& tile) {
    const auto mimic = tile.Trigger<Enemy_Mimic>();
    if (!mimic) return;
    tile.TryOccupy(*mimic);
    tile.SetTrigger(TileTrigger::Empty, nullptr);
    mimic->WakeUp();
}
