#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "characters/Lease.h"
#include "characters/PlayerMove.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

// For a petal she dashes through a whole line of foes. Petals grow again, and at once when she survives a hit.
class Player_Queen : public Player {
public:
    void OnInit() override { tokens->Count(petalMaxCount); }
    void FrameTick(float deltaTime) override;
    void HPDecrease() override;
    void Drop() override { if (!isDashing) Player::Drop(); }  // the floor that she has left may break behind her
    void StartAfresh(Afresh) override { tokens->Count(petalMaxCount); }
    void ChangePetals(int by) { tokens->Count(std::min(Tokens() + by, petalMaxCount)); }
    Routine CloneAttack(Lease<Enemy> target);  // her shadow strikes him half a second later

    FIELD(int, petalMaxCount, 3);
    FIELD(float, petalGetTime, 20);          // s, for one to grow
    FIELD(int, cloneCountMax, 1);            // blows of a shadow
    FIELD(std::vector<Particles>, QueenSlashType, {Particles::QueenSlash});
    FIELD(std::vector<Particles>, CloneAttackType, {Particles::EclipseSlash});
    bool isDashing = false;

private:
    float petalGetTimer = 0;                 // s
};

// Picks one of several poses for her shadow.
class QueenClone : public Component {
public:
    void OnEnabled() override {
        for (auto& clone : clones) clone->SetActive(false);
        Random::Of(clones)->SetActive(true);
    }
    FIELD(std::vector<Ref<Object>>, clones, {});
};

class Player_Queen_Attack : public AttackOf<Player_Queen> {
public:
    const char* Lacks() const override { return hero->Tokens() > 0 ? nullptr : "Queen_Lacks"; }

private:
    void OnSurvivor(Character& target, const Blow& blow) override;
    void OnKill(Character& target, const Blow& blow) override;
    void AfterHit(Character& target, const Blow& blow) override;
    void TryClone(const Lease<Enemy>& target);
    Routine QueenSlash();

    bool PaySkill() override;
    void BeginSkill() override;
    void CastSkill() override;
    Routine PlaySkill() override;
    void EndSkill() override;
    bool MayPass(const NodeRef& cell) const;
    NodeRef SkillTargetCheck(const NodeRef& start) const;
    Routine Dash();
    void Land(const NodeRef& place);
    void SkillStrike(const NodeRef& cell);

    bool petalRecovery = false;              // the next kill of her skill gives the petal back
    Direction way = Direction::Down;         // of the dash: keys don't turn it
    NodeRef goal;                            // of the dash, kept free for her; none: she stays where she is
};

COMPONENT(Player_Queen);
COMPONENT(QueenClone);
COMPONENT(Player_Queen_Attack);

// ---- Petals ----

void Player_Queen::FrameTick(float deltaTime) {
    Player::FrameTick(deltaTime);
    if (!services.Game->FloorStart()) return;
    petalGetTimer = Tokens() < petalMaxCount ? petalGetTimer + deltaTime : 0;
    if (petalGetTimer < petalGetTime) return;
    petalGetTimer -= petalGetTime;
    ChangePetals(1);
}

void Player_Queen::HPDecrease() {
    Player::HPDecrease();
    if (!ExistHP() || Tokens() >= petalMaxCount) return;
    petalGetTimer = 0;
    ChangePetals(1);
}

// ---- Her shadow, and what she sends after others ----

Routine Player_Queen::CloneAttack(Lease<Enemy> target) {
    const Ref<Map> room = services.Grid->curMap;
    for (int left = cloneCountMax; left > 0; --left) {
        const Vec2 place = target->ThisObject().Position();
        services.ObjectPools->PopFromPool(OfSkin(CloneAttackType), place);
        co_await Seconds(0.5);
        if (!target) co_return;
        if (Hurt(*target, GetDamage() + BookBonus(*target))) services.Sound->PlayOneShotSFX(services.Sound->queenCloneAttackSFX);
        if (!ExistHP() || left == 1) co_return;
        co_await Seconds(0.5);
        if (room != services.Grid->curMap) co_return;
        constexpr float reach = 3;
        const Ref<Enemy> next = NearestFoe(place, [&](const Enemy& foe) { return &foe != &*target && Distance(foe.ThisObject().Position(), place) <= reach; });
        if (next) target = *next;
        else if (!target || !target->ExistHP()) co_return;
    }
}

void Player_Queen_Attack::TryClone(const Lease<Enemy>& target) { if (hero->Level() >= 5 && Chance(30)) hero->Start(hero->CloneAttack(target)); }

Routine Player_Queen_Attack::QueenSlash() {
    co_await Seconds(1);
    const Vec2 place = hero->ThisObject().Position();
    const Ref<Enemy> nearest = hero->ExistHP() ? NearestFoe(place, [](const Enemy&) { return true; }) : nullptr;
    if (!nearest) co_return;
    const Lease<Enemy> foe = *nearest;
    const int damage = MyMath::CeilToInt(0.3f * static_cast<float>(hero->GetDamage()) + static_cast<float>(BookBonus(*foe)));
    co_await Fly(hero->OfSkin(hero->QueenSlashType), place, *nearest, 0.5f);
    if (!foe || !FeelsEffects(*foe)) co_return;
    const NodeRef cell = foe->ThisNode;
    const Vec2 struck = foe->ThisObject().Position();
    HurtByEffect(*foe, damage);
    if (!foe->ExistHP()) KillEffects(cell, struck);
    else TryClone(foe);
    services.ObjectPools->PopFromPool(Particles::Slash_04, struck);
    services.Sound->PlayOneShotSFX(services.Sound->queenSlashAttackSFX);
}

// ---- Her blows ----

void Player_Queen_Attack::OnSurvivor(Character& target, const Blow&) { if (target.thisEnemy) TryClone(*target.thisEnemy); }

void Player_Queen_Attack::OnKill(Character&, const Blow& blow) {
    if (blow.isSkill && hero->Tokens() < hero->petalMaxCount && std::exchange(petalRecovery, false)) hero->ChangePetals(1);
}

void Player_Queen_Attack::AfterHit(Character&, const Blow&) { if (hero->Level() >= 3) Start(QueenSlash()); }

// ---- The dash ----

bool Player_Queen_Attack::PaySkill() {
    hero->ChangePetals(-1);
    return petalRecovery = true;
}

void Player_Queen_Attack::BeginSkill() {
    HeroAttack::BeginSkill();
    hero->skillOn = true;
}

// Ordinary monsters don't stop her.
bool Player_Queen_Attack::MayPass(const NodeRef& cell) const {
    if (!cell || cell->tile->TileType == TileType::Empty || cell->tile->IsBlockedTile() || cell->tile->IsDoor()) return false;
    const Ref<Character> there = cell->tile->ActiveCharacter();
    return !there || there == Ref<Character>(hero) || (there->thisEnemy && !there->thisEnemy->isBoss);
}

NodeRef Player_Queen_Attack::SkillTargetCheck(const NodeRef& start) const {
    NodeRef farthest = start, cell = start;
    while (MayPass(cell->GetNode(way))) {
        cell = cell->GetNode(way);
        const Ref<Character> there = cell->tile->ActiveCharacter();
        if (!there || there == Ref<Character>(hero)) farthest = cell;
    }
    return farthest;
}

void Player_Queen_Attack::SkillStrike(const NodeRef& cell) {
    const Foe foe = FoeAt(cell);
    if (!foe || foe.enemy->IsSafeFromEffects() || !IsOpenAt(*foe.enemy, foe.cell)) return;
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    SkillAttack(*foe.enemy);
}

void Player_Queen_Attack::CastSkill() {
    way = hero->Direction();
    goal = SkillTargetCheck(hero->ThisNode);
    if (goal != hero->ThisNode && hero->OccupyNode(goal)) return;
    goal = nullptr;
    SkillStrike(hero->ThisNode->GetNode(way));
}

Routine Player_Queen_Attack::PlaySkill() {
    if (goal) co_await Dash();
    else co_await Seconds(hero->GetAttackDelay());
}

Routine Player_Queen_Attack::Dash() {
    constexpr float stepTime = 0.03f;        // s, for a cell
    hero->IsImmotal = hero->isDashing = true;
    std::vector<NodeRef> passed{hero->ThisNode};
    while (passed.back() != goal) {
        const NodeRef next = passed.back()->GetNode(way);
        if (!MayPass(next)) break;
        Tween::Move(hero->ThisObject(), next->position, stepTime).SetEase(Ease::Linear);
        co_await Seconds(stepTime / 2);
        SkillStrike(next);
        co_await Seconds(stepTime / 2);
        passed.push_back(next);
        const NodeRef farthest = SkillTargetCheck(next);  // foes move meanwhile
        if (farthest == goal) continue;
        if (!hero->OccupyNode(farthest)) break;
        hero->ReleaseNode(std::exchange(goal, farthest));
    }
    while (!hero->OccupyNode(passed.back())) passed.pop_back();  // her first cell is still hers
    const NodeRef ahead = passed.back()->GetNode(way);
    Land(passed.back());
    hero->thisPlayerMove->ConnectCheck();
    SkillStrike(ahead);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
}

void Player_Queen_Attack::Land(const NodeRef& place) {
    hero->thisPlayerMove->Halt();
    hero->TryTransferNodeOccupancy(place);
    if (goal != place) hero->ReleaseNode(goal);
    goal = nullptr;
    hero->PrevNode = place;
    hero->ThisObject().Position(place->position);
    hero->DrawOnRow(place->y);
    hero->IsImmotal = hero->isDashing = false;
    if (place->tile->TileType == TileType::Empty) hero->Drop();
}

void Player_Queen_Attack::EndSkill() {
    HeroAttack::EndSkill();
    if (goal) Land(hero->ThisNode);          // cut off on her way
    hero->skillOn = false;
}

}  // namespace
