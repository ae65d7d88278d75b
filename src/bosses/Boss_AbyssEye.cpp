#include "bosses/Boss_AbyssEye.h"

#include "bosses/TwinAttack.h"
#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Boss_AbyssEye);
COMPONENT(Boss_AbyssEyeHand);

// Cells of its hall. Columns 3 to 5 lie before it.
constexpr int handRow = 4, leftHand = 1, rightHand = 6;
constexpr int strikeDamage = 4;
constexpr float reviveTime = 1;                        // s

static NodeRef At(int x, int y) { return services.Grid->GetNode(x, y); }
static bool IsBefore(const Node& cell) { return cell.x >= 3 && cell.x <= 5; }
static bool IsBeside(const Node& cell) { return !IsBefore(cell); }

// Out of the way of somebody who needs that cell.
static void PushDown(const NodeRef& cell) {
    const auto hero = services.Game->CurPlayer();
    const NodeRef below = cell->GetUnderNode();
    if (hero->ThisNode == cell && below && below->tile->IsFloorTileEnemy()) hero->Beside<PlayerMove>()->ForceMove(below);
}

// ---- Its life ----

void Boss_AbyssEye::OnCreated() {
    for (auto& twin : dungeonMasterAttack) twin->boss = this;
    Boss::OnCreated();
}

Ref<TwinAttack> Boss_AbyssEye::Twin() const {
    return dungeonMasterAttack.at(services.Progression->DungeonMasterType() == DungeonMaster::Prince ? 1 : 0);
}

int Boss_AbyssEye::Phase() const {
    return std::ranges::none_of(abyssEyeHands, [](auto& hand) { return hand->ExistHP(); });
}

std::vector<NodeRef> Boss_AbyssEye::WeakCells() const {
    std::vector<NodeRef> cells;
    for (auto& hand : abyssEyeHands)
        if (hand->ThisObject().IsActive() && hand->ExistHP()) cells.push_back(hand->ThisNode);
    if (Twin()->IsWaiting()) cells.push_back(dungeonMasterAttackNode);
    return cells;
}

void Boss_AbyssEye::StartAttacks() {
    IsSkill = IsHandRevive = false;
    hpReduceTimer = 0;
    Attack(Repeat({.pause = [this] { return abyssThunderTime; }, .attack = [this] { return AbyssThunder(); }}));
    Attack(Repeat({.pause = [this] { return abyssClawTime; }, .attack = [this] { return AbyssClaw(); }}));
    Attack(Repeat({.pause = [this] { return chargeAttackTime; }, .attack = [this] { return ChargeAttack(); }}));
    Attack(Repeat({.pause = [this] { return chargeSkillTime; }, .attack = [this] { return ChargeSkill(); }}));
}

void Boss_AbyssEye::ResetScene(bool isOn) {
    for (auto& barrior : dungeonMasterBarrior) barrior->SetActive(false);
    for (auto& twin : dungeonMasterAttack) twin->ThisObject().SetActive(false);
    for (auto& hand : abyssEyeHands) {
        if (isOn) hand->SetHP(hand->MaxHP);
        if (hand->ThisObject().ActiveSelf() != isOn) hand->ThisObject().SetActive(isOn);
    }
}

void Boss_AbyssEye::Fallen() {
    for (auto& twin : dungeonMasterAttack)
        if (twin->IsWaiting()) twin->ThisObject().SetActive(false);
}

// It dies slowly, but not of that.
void Boss_AbyssEye::FrameTick(float deltaTime) {
    Boss::FrameTick(deltaTime);
    constexpr int least = 1000;                        // HP
    if (!EnsureAiTickStarted() || HP() <= least) return;
    hpReduceTimer += deltaTime;
    if (hpReduceTimer < 1) return;
    hpReduceTimer -= 1;
    SetHP(std::max(HP() - hpReduce, least));
}

// ---- Its strikes. All but the thunder come one at a time. ----

struct Boss_AbyssEye::Hold {
    explicit Hold(Boss_AbyssEye& eye) : eye(eye) { eye.IsSkill = true; }
    ~Hold() { eye.IsSkill = false; }
    Boss_AbyssEye& eye;
};

Routine Boss_AbyssEye::AbyssThunder() {
    const int row = Random::Range(1, 3);
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    co_await StrikeArea(Row(At(4, row)), At(4, row), {.seconds = 1, .sound = &SoundManager::bossAbyssEyeTunderSFX, .damage = strikeDamage, .isHisOwn = true});
    for (int x = 1; x + 1 < services.Grid->numOfX; ++x) services.ObjectPools->PopFromPool(Particles::AbyssEyeThunder, At(x, row)->position);
}

Routine Boss_AbyssEye::AbyssClaw() {
    if (!IsFree()) co_return;
    const Hold hold(*this);
    const int low = Random::Range(0, 2) == 0 ? 1 : 3;
    thisAnimator->SetBool("Attack", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssEyeAttackSFX);
    auto isClawed = [low](const Node& cell) { return (cell.y == low || cell.y == low + 1) && (cell.x == 1 || cell.x == 2 || cell.x == 6 || cell.x == 7); };
    co_await StrikeArea(isClawed, ThisNode, {.seconds = 1, .sound = &SoundManager::bossAbyssEyeClawSFX, .damage = strikeDamage});
    for (int x : {leftHand, rightHand}) {
        const auto claw = services.ObjectPools->PopFromPool(Particles::AbyssEyeClaw, At(x, low)->position + Vec2{0.5f, 0.5f});
        if (claw && x == leftHand) claw->LocalScale({-claw->LocalScale().x, claw->LocalScale().y});
    }
}

// Whoever rests below it is looked at.
Routine Boss_AbyssEye::ChargeAttack() {
    auto isMeant = [this] {
        const NodeRef& hero = services.Game->CurPlayer()->ThisNode;
        return IsFree() && hero && IsBefore(*hero) && (hero->y == 1 || hero->y == 2);
    };
    while (!isMeant()) co_await Until(isMeant);        // another strike may begin in the same moment
    const Hold hold(*this);
    constexpr float charge = 1, gather = 0.3f;         // s; the first is its animation
    const Danger red(Area(IsBefore), charge + gather, rayTime);  // the ray is narrower than what it burns
    thisAnimator->SetBool("Charge", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssEyeChargeSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "Charge");
    services.ObjectPools->PopFromPool(Particles::AbyssEyeLay, ThisNode->position);
    co_await Seconds(gather);
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssEyeChargeAttackSFX);
    services.FollowCamera->Shake(Int(ShakeType::Earthquake));
    co_await Burn(IsBefore, Guards::Unseen);
    if (thisAnimator->IsState("ChargeAttack")) co_await Yielders::WaitForAnimation(thisAnimator, "ChargeAttack");
}

// Who rules the palace guards the middle of the hall for a while.
struct Boss_AbyssEye::Guarded {
    explicit Guarded(Object& guard) : guard(guard) {
        cell = services.Game->CurPlayer()->ThisNode == At(4, 2) ? At(4, 1) : At(4, 2);
        cell->tile->SetTrigger(TileTrigger::Obstacle, &guard);
        guard.Position(cell->position);
        guard.SetActive(true);
    }
    ~Guarded() {
        if (cell->tile->triggerObj == Ref(&guard)) cell->tile->SetTrigger(TileTrigger::Empty, nullptr);
        guard.SetActive(false);
    }
    Object& guard;
    NodeRef cell;
};

// All but the middle is lost.
Routine Boss_AbyssEye::ChargeSkill() {
    while (!IsFree()) co_await Until([this] { return IsFree(); });
    const Hold hold(*this);
    const Guarded middle(*dungeonMasterBarrior.at(static_cast<std::size_t>(Int(services.Progression->DungeonMasterType()))));
    {
        constexpr float charge = 2;                    // s, its animation
        const Danger red(Area(IsBeside), charge);
        thisAnimator->SetBool("VoidCharge", true);
        services.Sound->PlayOneShotSFX(services.Sound->bossAbyssEyeChargeSFX);
        co_await Yielders::WaitForAnimation(thisAnimator, "VoidCharge");
    }
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssEyeVoidAttackSFX);
    services.FollowCamera->Shake(Int(ShakeType::Earthquake));
    for (int x : {leftHand, rightHand}) {
        for (int y : {1, 3}) {                         // two by two cells each, since only four are seen at once
            const auto nova = services.ObjectPools->PopFromPool(Particles::PurpleNova, At(x, y)->position + Vec2{0.5f, 0.5f});
            if (nova) nova->LocalScale(2.0f / 3);      // drawn for three by three
        }
    }
    if (Player& hero = *services.Game->CurPlayer(); IsBeside(*hero.ThisNode)) Harm(hero, {.by = this, .guards = Guards::Wound});
    co_await While([this] { return thisAnimator->IsState("VoidCharge"); });  // for a last frame
    if (thisAnimator->IsState("VoidAttack")) co_await Yielders::WaitForAnimation(thisAnimator, "VoidAttack");
}

// ---- Its hands, and the twin ----

// The first one that falls leaves its place to the twin.
void Boss_AbyssEye::DestroyHand() {
    if (!IsActiveAndEnabled() || !ExistHP()) return;
    const bool isLeft = abyssEyeHands[0]->ThisObject().IsActive(), isRight = abyssEyeHands[1]->ThisObject().IsActive();
    if (isLeft != isRight) dungeonMasterAttackNode = isLeft ? At(rightHand, handRow) : At(leftHand + 1, handRow);
    if (!isLeft && !isRight) Attack(DestroyHandCoroutine());
}

Routine Boss_AbyssEye::DestroyHandCoroutine() {
    const NodeRef cell = dungeonMasterAttackNode;
    PushDown(cell);
    co_await While([cell] { return services.Game->CurPlayer()->ThisNode == cell; });
    Twin()->BindAttackNode(cell);
}

void Boss_AbyssEye::HandRevive() {
    if (!std::exchange(IsHandRevive, true)) Attack(HandReviveCoroutine());
}

Routine Boss_AbyssEye::HandReviveCoroutine() {
    while (IsSkill) co_await While([this] { return IsSkill; });
    const Hold hold(*this);
    for (int x : {leftHand, leftHand + 1, rightHand, rightHand + 1}) PushDown(At(x, handRow));
    for (auto& hand : abyssEyeHands) hand->ThisObject().SetActive(true);
    co_await Seconds(reviveTime);
    IsHandRevive = false;
}

void Boss_AbyssEyeHand::OnEnabled() {
    BossHand::OnEnabled();
    second = ThisNode ? ThisNode->GetRightNode() : nullptr;
    if (second) second->tile->TryOccupy(*this);
}

void Boss_AbyssEyeHand::Release() {
    if (const NodeRef cell = std::exchange(second, nullptr)) cell->tile->Release(*this);
}

void Boss_AbyssEyeHand::OnDisabled() {
    Release();
    BossHand::OnDisabled();
    if (boss && !ExistHP() && !ThisObject().ActiveSelf()) boss->DestroyHand();  // not when only the hall is left
}

void Boss_AbyssEyeHand::HPDecrease() {
    BossHand::HPDecrease();
    if (!ExistHP()) Release();
}
