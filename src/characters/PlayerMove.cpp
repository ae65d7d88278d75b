#include "characters/PlayerMove.h"

#include "bosses/Boss_Arc.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/PlayerInputHandler.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/PetTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "engine/Clock.h"
#include "engine/Saved.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(PlayerMove);

constexpr Vec2 jumpDust{0, 0.2f};                // units, over the cell that is left
constexpr float connectionInterval = 0.05f;      // s

PlayerMove::PlayerMove() = default;

void PlayerMove::OnCreated() {
    player = Beside<Player>();
    if (!Beside<PlayerInputHandler>()) ThisObject().Add<PlayerInputHandler>();
    mapChange = Beside<PlayerMapChange>();
    if (!mapChange) mapChange = &ThisObject().Add<PlayerMapChange>();
}

void PlayerMove::OnEnabled() { connectionTick = TickBinding::Every(connectionInterval, *this); }

void PlayerMove::OnDisabled() {
    StopActionLockRoutines();
    EndStep();
    DisposeAndForget(connectionTick);
}

void PlayerMove::LowFrequencyTick(float) { if (player && player->ThisNode) ConnectEnemyCheck(); }

bool PlayerMove::TryStartRunFromLobby(bool abyss) { return mapChange->TryStartRunFromLobby(abyss); }

// ---- What a swipe means ----

bool PlayerMove::IsFree() const {
    const Player& hero = *player;
    if (!services.Game->FloorStart() || !hero.ThisNode || !hero.ExistHP()) return false;
    if (hero.slideOn || hero.skillOn || hero.IsDrop || !hero.CanAct()) return false;
    if (services.Ui->Holds(Act::Steps)) return false;
    return !hero.blessCurseCoin || !hero.blessCurseCoin->ThisObject().IsActive();
}

// A step or a blow is allowed. What follows no longer asks which.
bool PlayerMove::IsReady() const {
    return !Tweens::IsTweening(ThisObject()) && ((player->isMoveable && !skillStart) || player->isAttackable);
}

// A swipe that comes too early waits, but not one that could surprise the player a moment later.
bool PlayerMove::IsWorthKeeping(const NodeRef& target) const {
    if (IsTutorialScene() || player->thisAnimator->GetBool("Slide") || !target) return false;
    Tile& tile = *target->tile;
    if (tile.ActiveCharacter()) return true;
    const auto gate = tile.Trigger<Gate>();
    if (tile.TileTrigger == TileTrigger::Alter && target == nextNode) return false;  // he has just used it, and hasn't read what it offers now
    return tile.TileType != TileType::Empty && tile.TileTrigger != TileTrigger::Box && !(tile.IsDoor() && !tile.IsMovableTile()) &&
           !(tile.TileTrigger == TileTrigger::Gate && gate && !gate->IsOpend());
}

void PlayerMove::Swipe(Direction direction) {
    if (!IsFree()) return;
    const NodeRef target = player->ThisNode->GetNode(direction);
    if (!IsReady()) {
        if (IsWorthKeeping(target)) SetMoveReady(direction);
        return;
    }
    SetMoveReady(Direction::Common);
    if (player->isAttackable) player->thisPlayerAttack->Target = nullptr;
    if (MustDrainSwamp()) return HandleSwampMoveAttempt(direction);

    nextNode = target;
    player->Direction(direction);
    if (!target) return PlayStationaryMoveFeedback();
    Tile& tile = *target->tile;
    if (const Foe foe = FoeAt(target)) {
        if (player->isAttackable) Bump(foe);
        else SetMoveReady(direction);
    } else if (tile.IsMovableTile()) {
        MoveToNextNodeAndConsumeHideTurn();
        if (tile.IsDoor() && player->ThisNode == target && !player->IsImmotal) isDoorStep = player->IsImmotal = true;
    } else if (!OpenWay(direction) && !Use(direction)) {
        PlayStationaryMoveFeedback();
    }
}

// ---- A swipe that came too early ----

void PlayerMove::SetMoveReady(Direction direction) {
    moveReady = direction;
    moveReadyTimer = 0;
}

bool PlayerMove::HasNextStep() const {
    const bool isFree = player->isMoveable && player->isAttackable;  // if his step has just ended, the next comes in this frame
    return moveReady != Direction::Common && (isFree || Tweens::IsTweening(ThisObject()));
}

void PlayerMove::SkillChargeStart(Direction) {
    SetMoveReady(Direction::Common);
    skillStart = true;
}

void PlayerMove::OnTick() {
    if (!player->ExistHP()) SetMoveReady(Direction::Common);
    if (moveReady == Direction::Common || !player->ThisNode || player->slideOn || player->skillOn) return;
    moveReadyTimer += Clock::delta;
    constexpr float enough = 0.75f;  // of the setting, for a swipe made during a step, however quickly he strikes
    const float longest = std::max(player->GetAttackDelay(), player->StepTime() / enough);
    if (IsReady()) Swipe(std::exchange(moveReady, Direction::Common));
    else if (moveReadyTimer > longest * services.Progression->IsInputBufferRate()) SetMoveReady(Direction::Common);
}

// ---- Locks: after a blow or a use, the next ones wait ----

void PlayerMove::RestartActionLockRoutines() {
    StopActionLockRoutines();
    player->isAttackable = player->isMoveable = false;
    checkAttackable = Start(CheckAttackable());
    checkMoveable = Start(CheckMoveable());
}

void PlayerMove::StopActionLockRoutines() {
    checkAttackable.Stop();
    checkMoveable.Stop();
}

Routine PlayerMove::CheckAttackable() {
    co_await Seconds(player->GetAttackDelay());
    co_await While([this] { return player->thisAnimator->GetBool("Attack"); });
    player->isAttackable = true;
}

Routine PlayerMove::CheckMoveable() {
    co_await Seconds(player->StepTime());
    player->isMoveable = true;
}

// ---- Steps ----

void PlayerMove::SetOut(const NodeRef& node) {
    if (node->tile->TileType == TileType::Empty) player->ReserveTemporaryObstacle(player->PrevNode);  // he will come back there
    player->DrawOnRow(node->y);
    if (services.Buffs->Has(AlterType::Shackles)) player->SetShacklesSortingOrder(999 - 10 * node->y);
}

void PlayerMove::StartSliding(const NodeRef& node) {
    if (!Slides(node)) return;
    services.Sound->PlayOneShotSFX(services.Sound->slideSFX);
    SetMoveReady(Direction::Common);
    player->slideOn = true;
}

void PlayerMove::EndStep() {
    if (std::exchange(isDoorStep, false)) player->IsImmotal = false;
}

void PlayerMove::Move(const NodeRef& node) {
    if (player->slideOn || !player->TryTransferNodeOccupancy(node)) return;
    SetOut(node);
    player->StepStarts();
    player->thisAnimator->SetBool("Move", true);
    player->thisAnimator->Play("Move");
    services.ObjectPools->PopFromPool(Particles::Jump, player->PrevNode->position + jumpDust);
    StartSliding(node);

    const auto& buffs = *services.Buffs;
    Tile& left = *player->PrevNode->tile;  // a swamp, if he wears boots: his sponge soaks it up all the same, unless it hurts monsters
    if (left.TileType == TileType::Swamp && buffs.Has(AlterType::Sponge) && !buffs.Has(SynergyType::SewerDemonKing)) DrainSwamp(left);

    if (!services.Grid->IsAtHome()) {
        ++services.Game->stageMoveTile;
        services.Achievements->AchieveCountAdd(Achieve::MoveTileCount, 1);
        if (auto arc = Boss_Arc::Here(); arc && arc->IsRedLight()) arc->StrikeHero();
    }
    Tween::Move(ThisObject(), node->position, Distance(ThisObject().Position(), node->position) * player->StepTime())
        .SetEase(Ease::Linear)
        .OnComplete(this, [this, node] { Arrive(node); });
}

void PlayerMove::MoveToNextNodeAndConsumeHideTurn() {
    Move(nextNode);
    services.Sound->PlayOneShotSFX(services.Sound->playerMove, player->playerType);
    ConsumeHideTurnAfterMove();
}

void PlayerMove::ConsumeHideTurnAfterMove() {
    if (!player->isHide || player->curHideTurn < 1 || --player->curHideTurn > 0) return;
    player->BeSeen();
}

// He can't go there: a hop on the spot, which takes as long as a step.
void PlayerMove::PlayStationaryMoveFeedback() {
    services.ObjectPools->PopFromPool(Particles::Jump, player->ThisNode->position + jumpDust);
    player->thisAnimator->SetBool("Move", true);
    player->thisAnimator->Play("Move");
    Tween::Move(ThisObject(), ThisObject().Position(), player->StepTime());
}

// ---- Swamps: the first step out of one is lost ----

bool PlayerMove::MustDrainSwamp() const {
    const auto& buffs = *services.Buffs;
    return player->ThisNode->tile->TileType == TileType::Swamp && !buffs.Has(AlterType::Boots) && !buffs.Has(SynergyType::SewerDemonKing) &&
           services.Game->selectedPetType != PetType::PetitSpiritKing;
}

static Saved<bool> isSwampKnown{"SwampNoticed"};

void PlayerMove::HandleSwampMoveAttempt(Direction direction) {
    ConsumeHideTurnAfterMove();
    player->Direction(direction);
    PlayStationaryMoveFeedback();
    services.ObjectPools->PopFromPool(Particles::Mud, player->ThisNode->position + jumpDust);
    services.Sound->PlayOneShotSFX(services.Sound->swampSFX);
    DrainSwamp(*player->ThisNode->tile);
    if (isSwampKnown) return;
    isSwampKnown = true;
    player->Say(services.Strings->GetString("SwampHolds"));  // else a swipe seems to be lost
}

void PlayerMove::DrainSwamp(Tile& tile) {
    if (const Ref<Object> swamp = std::exchange(tile.floorObj, nullptr); swamp && !services.ObjectPools->TryReturnOwnedInstance(swamp))
        swamp->SetActive(false);  // it belongs to the room
    tile.TileType = TileType::Floor;
    const auto& buffs = *services.Buffs;
    if (buffs.Has(AlterType::Sponge) && Chance(buffs.Data().spongeHpRate)) Give(*player, {.heal = buffs.Data().spongeHp});
    services.Achievements->AchieveCountAdd(Achieve::SwampCount, 1);
}
