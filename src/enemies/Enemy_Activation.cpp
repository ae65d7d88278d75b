#include "combat/BuffDebuffManager.h"
#include "data/AchieveData.h"
#include "data/AlterTypes.h"
#include "data/EnemyData.h"
#include "data/MapPolicies.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/MapStage.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Layers.h"
#include "engine/Tween.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/AchieveManager.h"
#include "meta/BalanceAlterManager.h"
#include "meta/Infomation.h"
#include "tutorial/TutorialClearManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"

static void Hide(const Ref<Object>& mark) { if (mark) mark->SetActive(false); }

// ---- In which room ----

Ref<Map> Enemy::ResolveOwningMap() const {
    if (Ref<Map> room = ThisObject().FindAbove<Map>()) return room;
    return services.Grid->curMap;
}

void Enemy::RemoveFromMapRegistries(Map& room) {
    for (auto* list : {&room.enemyList, &room.ghostList, &room.ghoulList, &room.batList, &room.plantList}) std::erase(*list, Ref(this));
}

void Enemy::DetachFromOwningMapWithoutRewards() {
    ReleaseNode(ThisNode);
    if (owningMap) RemoveFromMapRegistries(*owningMap);
    owningMap = nullptr;
}

bool Enemy::IsResumingFromMapSuspension() const {
    return isResuming || (suspendedOwningMap && ThisObject().IsBelow(suspendedOwningMap->ThisObject()));
}

bool Enemy::IsMapHierarchySuspending() const {
    return EnemyMapLifecyclePolicy::IsMapHierarchySuspension(ThisObject().ActiveSelf(), ThisObject().IsActive(), bool(owningMap),
                                                            owningMap && owningMap->ThisObject().IsActive());
}

void Enemy::PrepareForFreshRent() {
    isResuming = false;
    suspendedOwningMap = nullptr;
    MoveDebuff = false;
    Hide(enemyBuff), Hide(enemyDebuff), Hide(abyssBarrior);
}

// ---- Switched on ----

void Enemy::OnEnabled() {
    isResuming = IsResumingFromMapSuspension();
    if (!isResuming) {
        suspendedOwningMap = nullptr;
        hasSpawnedDeathBabySlimes = false;
    }
    isAiTickInitialized = false;
    DetachFromOwningMapWithoutRewards();
    owningMap = ResolveOwningMap();
    if (std::exchange(hasCompletedSpawnActivation, true) && !isResuming) ResetForNewLife();
    Character::OnEnabled();
    if (thisAnimator) Direction(Direction());  // its picture begins anew, and would show its back
    initPosition = isResuming ? initPosition : ThisObject().Position();

    if (HasBossBar()) {
        ShowBossBar();
    } else if (!isResuming && services.BalanceAlter) {
        MaxHP = hp = MyMath::CeilToInt(services.BalanceAlter->EnemyHPRate * static_cast<float>(MaxHP));
        HPChange();
    }
    if (!ExistHP() || IsDrop) {
        DetachFromOwningMapWithoutRewards();
        Start(ReturnInvalidActivationAfterStateChange(ActivationVersion()));
    } else {
        JoinRoom();
    }
    EnsureStatusTicks();
}

void Enemy::ShowBossBar() {
    if (!services.Ui->hud || !services.Ui->Hud().bossHPGauge) return;
    HudPanel& hud = services.Ui->Hud();
    hud.bossOfGauge = &ThisObject();
    Tweens::Kill(*hud.bossHPGauge);
    hud.bossHPGauge->Range(0, static_cast<float>(MaxHP));
    hud.bossHPGauge->Value(static_cast<float>(hp));
    if (hud.bossHPGaugeText) hud.bossHPGaugeText->Key(KnownAs());
    if (hud.bossHPGaugeObject) hud.bossHPGaugeObject->SetActive(true);
}

void Enemy::ResetForNewLife() {
    IsDrop = bossClearEffect = false;
    if (hpBarGauge) {
        Tweens::Kill(*hpBarGauge);
        hpBarGauge->LocalScale(1);
    }
    Init();
    if (!thisAnimator) return;
    thisAnimator->speed = 1;
    thisAnimator->Rebind();
}

void Enemy::JoinRoom() {
    if (!ThisNode || !owningMap || IsDisguised()) return;
    using enum MonsterType;
    Map& room = *owningMap;
    auto join = [this](std::vector<Ref<Enemy>>& list) {
        if (std::ranges::find(list, Ref(this)) == list.end()) list.push_back(this);
    };
    if (services.Buffs->Has(AlterType::RedEye)) SetRedEye(true);
    if (ThisObject().tag == "GhostEnemy") {
        join(room.ghostList);
    } else {
        if (enemyType != Prince && enemyType != Princess && enemyType != ArcadeEnemyBox) join(room.enemyList);
        if (IsNamed("Ghoul")) join(room.ghoulList);
        else if (IsNamed("Bat")) join(room.batList);
        else if (IsNamed("Plant")) join(room.plantList);
    }
    const bool isArcade = services.Arcade->PlaysArcade();
    if (isBoss && !isArcade && !room.IsMiddleBossRoom()) NPCCheck();
}

void Enemy::NPCCheck() {
    auto room = services.Grid->curMap ? services.Grid->curMap->Beside<MapBossStage>() : nullptr;
    if (!room) return;
    const Infomation& profile = *services.Progression;
    std::optional<NPCType> captive;
    if (!profile.IsFree(NPCType::FortuneTeller) && enemyType == MonsterType::Gorgon) captive = NPCType::FortuneTeller;
    else if (!profile.IsFree(NPCType::DungeonMaster)) captive = NPCType::DungeonMaster;
    else if (!profile.IsFree(NPCType::MonsterScholar) && profile.bossClear >= 1) captive = NPCType::MonsterScholar;
    Ref<Cage> cage;
    if (room->npcCage && captive) {
        cage = room->npcCage;
        cage->Init(*captive);
    } else if (profile.petEscape == 0 && enemyType == MonsterType::DarkKnightGeneral) {
        cage = room->petBox;
    }
    if (!cage) return;
    services.Grid->npcCage = cage;
    cage->ThisObject().SetActive(true);
}

void Enemy::OnFirstFrame() { if (hpBarGauge) hpBarGauge->LocalScale(1); }

Routine Enemy::ReturnInvalidActivationAfterStateChange(int version) {
    co_await NextFrame;
    if (!IsActivationVersionCurrent(version)) co_return;
    if (!services.ObjectPools->TryReturnOwnedInstance(&ThisObject())) ThisObject().SetActive(false);
}

// ---- Switched off ----

void Enemy::OnDisabled() {
    const bool isSuspending = IsMapHierarchySuspending();
    isResuming = false;
    suspendedOwningMap = isSuspending ? owningMap : nullptr;
    poisonBead = {};
    AttackNode.clear();  // cells of a room that may go
    if (!isSuspending) {
        MoveSpeed = Data().moveSpeed;
        PrepareForFreshRent();
    }
    DisposeAndForget(statusTick);
    inkEffectCount = frostbiteEffectCount = 0;
    ReleaseStationaryBlockingTile();
    DetachFromOwningMapWithoutRewards();
    if (services.Ui->hud && services.Ui->Hud().bossOfGauge == Ref(&ThisObject())) Hide(services.Ui->Hud().bossHPGaugeObject);
    Character::OnDisabled();
    IsBlink = IsBlinkTrap = IsImmotal = IsBackAttacked = false;
    for (auto& mark : {backAttackedMark, fuse, stun, scar, hunterMark}) Hide(mark);
    VisionErase();
    if (services.Buffs->Has(AlterType::RedEye)) SetRedEye(false);
    if (!ExistHP()) LastOfTheRoom();
    if (!isSuspending) services.ObjectPools->RecycleDisabledBabySlime(&ThisObject());
}

void Enemy::LastOfTheRoom() {
    const bool isStageOver = services.Grid->GetCurStageCount() == 0;  // not so for a boss who waits on the way
    if (auto guide = services.TutorialClear.Get(); guide && guide->tutorialTextIndex() == 0 && services.Game->bossClear && isStageOver && !services.Arcade->PlaysArcade()) {
        guide->tutorialTextIndex(1);
        guide->Tutorial();
    }
    Ref<Map> room = services.Grid->curMap;
    if (!room || !room->IsWon()) return;
    if (std::exchange(services.Game->bossClear, false)) {
        ++services.Progression->bossClear;
        if (services.Grid->selectedStage == 0 && isStageOver) services.Grid->storedStage = services.Grid->selectedStage = 1;
    }
    auto stage = room->Beside<MapStage>();
    const float time = services.Game->stageTimer;
    if (!stage || stage->fastPass || time <= 0 || time - stage->enterTime >= static_cast<float>(RecordOf<AchieveData>().fastPassTimeCheckPoint)) return;
    services.Achievements->AchieveCountAdd(Achieve::FastPassCount, 1);
    stage->fastPass = true;
}

// ---- Those that never move block their cell ----

void Enemy::Reject() {
    ReleaseStationaryBlockingTile();
    DetachFromOwningMapWithoutRewards();
    Start(ReturnInvalidActivationAfterStateChange(ActivationVersion()));
}

bool Enemy::EnsureStationaryBlockingTile() {
    if (!IsActiveAndEnabled() || !ExistHP()) return false;
    const Ref<Object> self(&ThisObject());
    Tile* tile = ThisNode ? ThisNode->tile.get() : nullptr;
    const bool isFree = tile && ((tile->TileTrigger == TileTrigger::Empty && !tile->triggerObj) || (tile->TileTrigger == TileTrigger::Obstacle && tile->triggerObj == self));
    if (!isFree || !tile->TryOccupy(*this)) {
        Reject();
        return false;
    }
    stationaryNode = ThisNode;
    tile->SetTrigger(TileTrigger::Obstacle, self);
    return true;
}

void Enemy::ReleaseStationaryBlockingTile() {
    const NodeRef node = std::exchange(stationaryNode, nullptr);
    if (node && node->tile->TileTrigger == TileTrigger::Obstacle && node->tile->triggerObj == Ref(&ThisObject())) node->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

// ---- Eyes that glow in the dark ----

void Enemy::SetRedEye(bool on) {
    using enum MonsterType;
    const bool isRed = on && (ExistHP() || ComesBack()) && !IsNest() && enemyType != Gorgon && enemyType != AbyssEye && enemyType != MightyGorgon && enemyType != Arc;
    if (std::exchange(isRedEye, isRed) != isRed) ShowInDark(ThisObject(), isRed);  // else its fuse, or a gorgon's light, would go dark
}

void Enemy::ShowInDark(Object& object, bool isShown) {
    for (Object* child : object.Children()) {
        if (child->Find<Collider>()) continue;  // a boss's hand: blows find it by its layer
        child->layer = Layers::Number(isShown ? "Eye" : "Default");
        ShowInDark(*child, isShown);
    }
}
