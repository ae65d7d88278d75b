#include "bosses/Boss.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "enemies/EnemyMove.h"
#include "enemies/SummonEnemy.h"
#include "engine/Animator.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

bool Boss::IsBossHere() const { return services.Grid->isBossMap; }
std::vector<NodeRef> Boss::WeakCells() const { return ExistHP() && IsAttackAble() && !IsUntouchable() && !IsImmotal ? std::vector{ThisNode} : std::vector<NodeRef>{}; }

void Boss::OnEnabled() {
    isBoss = IsBossHere();  // first, since the base shows his bar
    if (isBoss && hpBarObject) hpBarObject->SetActive(false);  // the small one, that all have whom the book knows
    Enemy_LongDistance::OnEnabled();
    services.Game->Start(ResetLater(ActivationVersion(), true));
    StartAttacks();
}

void Boss::OnDisabled() {
    Enemy_LongDistance::OnDisabled();
    if (services.Game) services.Game->Start(ResetLater(ActivationVersion(), false));
}

// What belongs to him may get its own switches later in the same call. The game's manager runs this, since he may be gone.
Routine Boss::ResetLater(int version, bool isOn) {
    co_await NextFrame;
    if (IsPresent() && version == ActivationVersion() && isOn == IsActiveAndEnabled()) ResetScene(isOn);
}

// ---- His attacks ----

RoutineHandle Boss::Attack(Routine routine) {
    std::erase_if(attacks, [](const RoutineHandle& attack) { return !attack.IsRunning(); });
    return attacks.emplace_back(Start(std::move(routine)));
}

RoutineHandle Boss::UseSkill(Routine skill, bool huntsOn) {
    return skillInUse = attacks.emplace_back(Enemy_LongDistance::UseSkill(std::move(skill), huntsOn));
}

void Boss::EndAttacks() {
    for (RoutineHandle& attack : std::exchange(attacks, {})) attack.Stop();
}

void Boss::PlaceOn(const NodeRef& cell) {
    const Ref<Character> there = cell->tile->ActiveCharacter();
    const NodeRef beside = there && there != Ref<Character>(this) ? FreeCellBeside(cell, 2, Pick::ByChance, &Tile::IsMovableTileEnemy) : nullptr;
    const NodeRef node = beside ? beside : cell;
    thisEnemyMove->StopMoveDie();
    thisEnemyMove->EndWalk();
    ThisObject().Position(node->position);
    PrevNode = ThisNode;
    ReleaseNode(ThisNode);
    ThisNode = node;
    OccupyNode(node);
    SortAt(node->position.y);
}

Routine Boss::SwingSword() {
    thisAnimator->SetBool("AttackReady", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossDarkKnightChargeSFX);
    co_await Seconds(1);
    thisAnimator->SetBool("Attack", true);
    thisAnimator->SetBool("AttackReady", false);
    services.Sound->PlayOneShotSFX(services.Sound->bossDarkKnightAttackSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "Attack");
    thisAnimator->SetBool("Stuck", true);
}

Routine Boss::Burn(Area area, int guards) {
    constexpr int looks = 10;
    Player& hero = *services.Game->CurPlayer();
    for (int i = 0; i < looks; ++i) {
        if (hero.ThisNode && area(*hero.ThisNode) && !hero.IsBlink && !hero.IsSafeFromEffects()) {
            Harm(hero, {.by = this, .guards = guards});
            co_return;
        }
        co_await Seconds(rayTime / looks);
    }
}

void Boss::ShowRay(Particles ray, float drawn, const NodeRef& from, ::Direction way, Vec2 off) {
    const Vec2 to = WayOf(way);
    const auto cells = static_cast<float>(LineOfFire(from, way).size());
    const Ref<Object> shown = services.ObjectPools->PopFromPool(ray, from->position + off);
    if (!shown) return;
    shown->Rotation(std::atan2(-to.y, -to.x) / degrees);
    shown->LocalScale({(cells * std::hypot(to.x, to.y) + 0.5f) / drawn, 1});
}

Routine Boss::Repeat(AttackLoop loop) {
    const WaitFor play = Until([this] { return IsPlayRunning(); });  // his entry doesn't count, nor does a change of rooms
    while (true) {
        co_await play;
        co_await Seconds(loop.pause());
        co_await play;
        while (loop.holdsStill && CanAct() && IsBusy()) co_await While([this] { return IsBusy(); });  // another skill may have been quicker
        if (!CanAct()) continue;
        if (loop.holdsStill) co_await UseSkill(loop.attack(), false);
        else co_await loop.attack();
    }
}

void Boss::SentBack() {
    for (const char* pose : {"AttackReady", "Attack", "SkillReady", "Skill"}) thisAnimator->SetBool(pose, false);
    warning.Stop();
}

void Boss::HPDecrease() {
    if (!ExistHP()) {
        EndAttacks();
        if (!ComesBack()) {
            if (isBoss && services.Grid->isBossMap) services.Game->bossClear = true;
            Fallen();
        }
    }
    Enemy_LongDistance::HPDecrease();
}
