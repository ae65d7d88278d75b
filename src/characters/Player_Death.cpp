#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/PlayerMove.h"
#include "characters/SwipeDetector.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArtifactData.h"
#include "data/BuffData.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/MapStage.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/Yielders.h"
#include "meta/AlterManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterShopManager.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "platform/GameplayAnalytics.h"
#include "ui/Alram.h"
#include "ui/CandlePanel.h"
#include "ui/ScreenShot.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// ---- The last moment ----

// Whoever has fallen buys nothing any more. The cards of his fire wait until he stands again.
static void CloseOffers() {
    if (services.Alert && services.Alert->IsOpend()) services.Alert->Dismiss();  // it may ask whether he is sure
    if (services.Game->selectedNPC != NPCType::Total) services.Ui->Get<TalkPanel>().End();
    for (auto& offer : Objects::All<ServicePanel>())
        if (offer->ThisObject().IsActive() && !offer.As<CandlePanel>()) offer->Close();
}

void Player::BeginDeath() {
    const bool mayBeSaved = !services.Progression->GaveUp() && !IsDrop;
    if (mayBeSaved && IsSaved()) return GetPointBack();
    if (IsDie) return;
    CloseOffers();
    Start(mayBeSaved && revivesLeft > 0 ? DieCoroutine() : Die());
}

bool Player::IsSaved() {
    auto& buffs = *services.Buffs;
    if (buffs.Has(AlterType::Charm) && Chance(buffs.Data().charmRate)) {
        buffs.ShowAtWork(AlterType::Charm);
        buffs.AlterOff(AlterType::Charm);
    } else if (buffs.Has(SynergyType::InsurancePolicy)) {
        buffs.ShowAtWork(SynergyType::InsurancePolicy);
        if (++buffs.run.gathered[SynergyType::InsurancePolicy] == buffs.Data().insurancePolicyCount) {
            buffs.DeactivateSynergy(SynergyType::InsurancePolicy);
        }
    } else {
        return false;
    }
    ShowGuard(*this);
    return true;
}

void Player::GetPointBack() {
    SetLife(1);
    BlinkAll(0);
}

// ---- Death ----

Routine Player::Die() {
    IsDie = true;
    PendingReviveAnalyticsSource.clear();
    GameplayAnalytics::TrackPlayerDeath(services.Progression->BeHit);

    Reveal();
    thisRenderer->sortingOrder = FallenDepth();
    if (services.Input) services.Input->EndCharge();  // a finger that stays until he has got up begins anew
    if (!IsDrop) ReserveTemporaryObstacle(ThisNode);
    ResetAnimatorBools();
    thisAnimator->SetBool("Die", true);
    thisAnimator->Play("Die");
    if (!IsDrop) services.ScreenCapture->Start(services.ScreenCapture->TakeScreenShot(0.35f));
    co_await Yielders::WaitForAnimation(thisAnimator, "Die");
    thisAnimator->SetBool("Slide", false);

    if (IsDrop) co_await While([this] { return IsMoving(); });
    Revival revival = !IsDrop || FindGround() ? ChooseRevival() : Revival::None;
    if (revival == Revival::Offer) {
        IsRevive = 0;
        services.Ui->OpenRevivePopup();
        co_await Until([this] { return IsRevive != 0; });
        if (IsRevive == 1) revival = Revival::None;
    }
    if (revival != Revival::None && IsDrop) {
        if (const NodeRef ground = FindGround()) StandOn(ground);
        else revival = Revival::None;  // others stand there by now
    }
    if (revival != Revival::None) co_await ReviveBy(revival);
    if (revival == Revival::None || !ExistHP()) EndRun();  // he may have given up meanwhile

    RestoreTemporaryObstacle();
    IsDrop = IsDie = false;
    IsRevive = 0;
    if (ExistHP()) StandAgain();
}

// However he got up. Somebody may have come to his cell since, or its floor have fallen; or he was killed on his way into a hole.
void Player::StandAgain() {
    if (services.Buffs->Has(AlterType::Satellite) && satellite) satellite->SetActive(true);
    if (std::exchange(IsDrop, false) || !OccupyNode(ThisNode))
        if (const NodeRef ground = FindGround()) StandOn(ground);
    if (ThisNode->tile->TileType == TileType::Empty) Drop();
}

// The first that applies. One who gave up wants none of them.
Player::Revival Player::ChooseRevival() const {
    const auto& buffs = *services.Buffs;
    const bool isArcade = services.Arcade->PlaysArcade();
    if (services.Progression->GaveUp()) return Revival::None;
    if (services.Artifacts->isArtifact4 && !isArcade && Chance(services.Artifacts->artifactReviveRate)) return Revival::Artifact;
    if (buffs.Has(SynergyType::Revenge) && !IsDrop && attackedEnemy && buffs.ObsessionTarget == attackedEnemy) return Revival::Revenge;
    if (buffs.Has(AlterType::Halo)) return Revival::Halo;
    if (buffs.Has(SynergyType::PhoenixFeather) && buffs.Gathered(SynergyType::PhoenixFeather) < buffs.Data().phoenixFeatherReviveMaxCount)
        return Revival::PhoenixFeather;
    return isArcade ? Revival::None : Revival::Offer;
}

int Player::OfferedLife() const {
    constexpr int points = 3;
    return LivesOnOnePoint() ? 1 : FightsOnShield() ? points : std::min(points, GetMaxHP());
}

Routine Player::ReviveBy(Revival revival) {
    auto& buffs = *services.Buffs;
    switch (revival) {
    case Revival::None: break;
    case Revival::Artifact:
        services.Artifacts->ArtifactEffect(7);
        PendingReviveAnalyticsSource = "Artifact";
        co_await Revive(RecordOf<ArtifactData>().artifact4ReviveHP);
        break;
    case Revival::Revenge:
        BecomeRevengeIncarnation();
        PendingReviveAnalyticsSource = "Synergy_Revenge";
        co_await Revive(buffs.Data().reviveHP);
        break;
    case Revival::Halo:
        buffs.AlterOff(AlterType::Halo);
        co_await Seconds(0.5);
        buffs.ShowAtWork(AlterType::Halo);
        PendingReviveAnalyticsSource = "Synergy_Halo";
        co_await Revive(buffs.Data().reviveHP);
        break;
    case Revival::PhoenixFeather:
        BurnPhoenixFeather();
        PendingReviveAnalyticsSource = "Synergy_PhoenixFeather";
        co_await Revive(buffs.Data().phoenixFeatherReviveHP);
        break;
    case Revival::Offer:
        co_await Revive(OfferedLife());
        ++ReviveCount;
        break;
    }
}

void Player::BecomeRevengeIncarnation() {
    using enum SynergyType;
    auto& buffs = *services.Buffs;
    buffs.ShowAtWork(Revenge);
    buffs.ActivateSynergy(RevengeIncarnation);
    buffs.DeactivateSynergy(Revenge);  // second: its victim stays marked
}

void Player::BurnPhoenixFeather() {
    auto& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    const int burnt = ++buffs.run.gathered[SynergyType::PhoenixFeather];
    buffs.ShowAtWork(SynergyType::PhoenixFeather);
    buffs.run.earned.AttackDamageRate += data.phoenixFeatherDamageRate;
    buffs.run.earned.ShieldRate += data.phoenixFeatherShieldRate;
    buffs.Recount();
    services.ObjectPools->PopFromPool(Particles::AttackDefenceUp, ThisObject().Position());
    if (burnt != data.phoenixFeatherReviveMaxCount) return;

    // The last one leaves him what the feather gives as his whole health.
    buffs.DeactivateSynergy(SynergyType::PhoenixFeather);
    services.Priest->PlayerHP = services.Treasures->PlusHP = services.MonsterShop->purchaseHP = 0;
    buffs.PlusMaxHP(data.phoenixFeatherReviveHP - (MaxHP + levelPlusHP));
}

Routine Player::Revive(int newHP) {
    if (ExistHP()) co_return;
    services.Sound->PlayOneShotSFX(services.Sound->reviveSFX);
    thisAnimator->SetBool("Revive", true);
    thisAnimator->Play("Revive");
    co_await Yielders::WaitForAnimation(thisAnimator, "Revive");
    if (services.Progression->GaveUp()) {
        thisAnimator->Play("Die");             // he sinks down again
        co_return;
    }

    SetLife(newHP);
    if (ThisNode) ThisObject().Position(ThisNode->position);
    thisPlayerAttack->Target = nullptr;
    FreeHands();
    BlinkAll(1);
    GameplayAnalytics::TrackPlayerRevive(PendingReviveAnalyticsSource);
    PendingReviveAnalyticsSource.clear();
}

// Heroes who get up by themselves lie still for a moment; what then happens is their own.
Routine Player::DieCoroutine() {
    IsDie = true;
    PendingReviveAnalyticsSource.clear();
    GameplayAnalytics::TrackPlayerDeath(services.Progression->BeHit);
    thisAnimator->SetTrigger("LyingTrigger");
    thisAnimator->SetBool("Lying", true);
    co_await Seconds(0.5);
    thisAnimator->SetBool("Lying", false);
    co_await Seconds(0.8);
    co_await While([this] { return IsMoving(); });  // he may still fall
    IsDie = false;
    if (ExistHP()) co_return;
    if (revivesLeft <= 0 || services.Progression->GaveUp()) {
        Start(Die());
        co_return;
    }
    GetUp();
    StandAgain();
}

void Player::KeepRun() {
    atFire = OfRun();
    deedsAtFire.clear();
    for (const int* deed : Deeds()) deedsAtFire.push_back(*deed);
}

void Player::RestoreRun() {
    OfRun() = atFire;
    const std::vector<int*> deeds = Deeds();
    for (std::size_t i = 0; i < deedsAtFire.size(); ++i) *deeds[i] = deedsAtFire[i];
    HPChange();
}

void Player::WakeAtFire() {
    Release();
    ResetAnimatorBools();
    thisAnimator->Play("Idle");
    StandOn(ThisNode);  // he may have fallen out of sight
    Shine();            // a hall whose boss was just coming in was all light
    FreeHands();
    Blink(0);
}

void Player::EndRun() {
    RestoreTemporaryObstacle();
    ReleaseNode(ThisNode);
    services.Sound->BGMPlay(nullptr);
    services.Sound->PlayOneShotSFX(services.Sound->gameOverSFX);
    services.Transitions->BeginResultPresentation();
}

// ---- The cell that he came from ----

void Player::ReserveTemporaryObstacle(const NodeRef& node) {
    if (!node || !node->tile) return;
    RestoreTemporaryObstacle();
    temporaryObstacleNode = node;
    temporaryObstaclePreviousTrigger = std::exchange(node->tile->TileTrigger, TileTrigger::Obstacle);
    temporaryObstaclePreviousTriggerObject = node->tile->triggerObj;
}

void Player::RestoreTemporaryObstacle() {
    if (!temporaryObstacleNode) return;
    const NodeRef node = std::exchange(temporaryObstacleNode, nullptr);
    const auto trigger = std::exchange(temporaryObstaclePreviousTrigger, TileTrigger::Empty);
    const auto object = std::exchange(temporaryObstaclePreviousTriggerObject, nullptr);
    Tile& tile = *node->tile;
    if (tile.TileTrigger == TileTrigger::Obstacle && tile.triggerObj == object) tile.TileTrigger = trigger;  // whoever stands there by now
}

// ---- Falls ----

void Player::Drop() {
    services.FollowCamera->Enabled(false);
    Character::Drop();
}

bool Player::SpendBarrior(int damage) {
    if (damage <= 0 || !glassBarriorObject || !glassBarriorObject->ActiveSelf()) return false;
    glassBarriorObject->SetActive(false);
    return true;
}

Routine Player::DropCoroutine() {
    co_await While([this] { return IsMoving(); });  // the step that brought him here
    services.ScreenCapture->Start(services.ScreenCapture->TakeScreenShot(0));  // the floor will hide him
    SetColliderEnabled(false);

    if (!services.Buffs->Has(AlterType::Feather)) {
        ++services.Game->stageMistake;
        Harm(*this, {.damage = services.Game->dropDamage, .cause = "Drop", .guards = Guards::Barrior});
    }
    Blink(1);

    const NodeRef ground = ExistHP() ? FindGround() : nullptr;
    if (!ground) {  // if he lives, it is over now
        FinishOff();
        FallOutOfSight([this] { SetColliderEnabled(true); });
        co_return;
    }
    MoveCell(ground);
    if (services.Buffs->Has(AlterType::Shackles)) SetShacklesSortingLayer("Drop");
    FallOutOfSight([this] {
        StandOn(ThisNode);
        Blink(1);
    });
}

static NodeRef FirstNeighbourToSpawnOn(const NodeRef& node) {
    if (node)
        for (const NodeRef& next : {node->GetUpperNode(), node->GetUnderNode(), node->GetLeftNode(), node->GetRightNode()})
            if (next && next->tile && next->tile->IsSpawnTile()) return next;
    return nullptr;
}

// Where the hero came into this room.
static NodeRef EntranceOf(GridManager& grid) {
    auto entrance = [&grid](auto& room) {
        if (room.enterNode || !room.entranceDoor) return room.enterNode;
        return grid.GetNode(room.entranceDoor->ThisObject().Position());
    };
    if (auto stage = grid.curMap.As<MapStage>()) return entrance(*stage);
    if (auto stage = grid.curMap.As<MapBossStage>(); stage && grid.isBossMap) return entrance(*stage);
    return nullptr;
}

NodeRef Player::FindGround() {
    RestoreTemporaryObstacle();
    if (PrevNode && PrevNode->tile && PrevNode->tile->IsSpawnTile()) return PrevNode;
    if (NodeRef beside = FirstNeighbourToSpawnOn(ThisNode)) return beside;
    const NodeRef entrance = EntranceOf(*services.Grid);
    return entrance && entrance->tile && entrance->tile->IsFloorTile() ? entrance : FirstNeighbourToSpawnOn(entrance);
}

void Player::MoveCell(const NodeRef& node) {
    ReleaseNode(ThisNode);
    OccupyNode(node);
    ThisNode = PrevNode = node;
    ThisNodeTrigger = PrevNodeTrigger = node->tile->TileTrigger;
}

void Player::StandOn(const NodeRef& node) {
    MoveCell(node);
    ThisObject().Position(node->position);
    thisRenderer->sortingOrder = FallenDepth();
    SortInto("Character");
    if (services.Buffs->Has(AlterType::Shackles)) SetShacklesSortingLayer("Character");
    services.FollowCamera->Enabled(true);
    if (standing) standing->SetActive(true);
    IsDrop = false;
    SetColliderEnabled(true);
}
