#include "dungeon/FloorTraps.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_DropFloor.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/Danger.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Trap_Saw);
COMPONENT(Trap_Thorn);
COMPONENT(Trap_ThornMonster);
COMPONENT(Trap_ThornStone);
COMPONENT(Trap_DropFloor);
COMPONENT(Trap_RandomEnemy);

static constexpr int anyGuard = Guards::Trap | Guards::Barrior | Guards::Pet | Guards::Tom;
static auto FloorStarts() { return Until([] { return services.Game->FloorStart(); }); }

bool Flood(const NodeRef& cell) {
    if (!cell || cell->tile->TileType != TileType::Floor) return false;
    cell->tile->floorObj = services.ObjectPools->PopFromPoolSwamp(cell->position, &services.Grid->curMap->RuntimeObjectRoot());
    if (!cell->tile->floorObj) return false;
    cell->tile->TileType = TileType::Swamp;
    return true;
}

// ---- The saw ----

void Trap_Saw::OnEnabled() {
    isMove = !(services.Buffs->Has(AlterType::SmallSaw) && Chance(services.Buffs->Data().smallSawRate));
    if (!isMove) {
        services.Buffs->ShowAtWork(AlterType::SmallSaw);
        if (animator) animator->Play("SawStop");
        return;
    }
    if (animator) animator->Play("SawRunning");
    Object& saw = ThisObject();
    saw.LocalPosition({static_cast<float>(sawStartX), saw.LocalPosition().y});
    if (sprite) sprite->flipX = sawStartX < sawEndX;
    Start(StartMovementWhenFloorStarts());
}

Routine Trap_Saw::StartMovementWhenFloorStarts() {
    co_await FloorStarts();
    const float seconds = sawSpeed > 0 ? static_cast<float>(std::abs(sawEndX - sawStartX)) / sawSpeed : 0;
    if (seconds <= 0) co_return;
    constexpr float turn = 0.217f;  // s, before and after it turns round
    movement.Kill();
    movement = Sequence();
    for (int end : {sawEndX, sawStartX}) {
        movement.Append(Tween::LocalMoveX(ThisObject(), static_cast<float>(end), seconds).SetEase(Ease::Linear));
        movement.AppendCallback([this] { if (animator) animator->SetBool("Stop", true); }).AppendInterval(turn);
        movement.AppendCallback([this] { if (sprite) sprite->flipX = !sprite->flipX; }).AppendInterval(turn);
    }
    movement.SetLoops(-1);
}

void Trap_Saw::OnDisabled() {
    movement.Kill();
    cuts.clear();
}

void Trap_Saw::OnTriggerEnter(Collider& other) {
    const auto victim = other.ThisObject().Find<Character>();
    if (!isMove || !victim || !IndexInMask(other.ThisObject().layer)) return;
    if (victim->thisPlayer && Ward(*victim->thisPlayer, Guards::Pet | Guards::Tom)) return;
    cuts[victim] = Start(Cut(victim));
}

void Trap_Saw::OnTriggerExit(Collider& other) {
    if (auto cut = cuts.extract(other.ThisObject().Find<Character>())) cut.mapped().Stop();
}

Routine Trap_Saw::Cut(Ref<Character> victim) {
    for (co_await FloorStarts(); victim; co_await Seconds(1)) {
        if (!victim->ExistHP()) continue;  // it only rolls over who lies there
        services.Sound->PlayOneShotSFX(services.Sound->sawSFX);
        if (victim->thisPlayer) Harm(*victim->thisPlayer, {.damage = sawDamage, .cause = "Saw", .guards = Guards::Trap | Guards::Barrior | Guards::Pet});
        else HurtMonster(*victim, sawDamage);
    }
}

// ---- The spikes ----

void Trap_Thorn::OnEnabled() {
    victims.clear();
    isAttack = false;
    for (auto& spikes : animators) {
        spikes->SetBool("Attack", false);
        spikes->Play("Thorn_idle");
    }
    if (underThorn) underThorn->SortingLayer("Trap"), underThorn->sortingOrder = -2;
    Start(SpearAttackRoutine());
}

void Trap_Thorn::OnDisabled() {
    victims.clear();
    isAttack = false;
}

Routine Trap_Thorn::SpearAttackRoutine() {
    co_await FloorStarts();
    co_await Seconds(spearStartDelay);
    for (;;) {
        co_await Seconds(spearTime);
        co_await FloorStarts();  // once the run has ended, nobody sees them
        for (auto& spikes : animators) spikes->SetBool("Attack", true);
        { const Danger red({services.Grid->GetNode(ThisObject().Position())}, 1); co_await Seconds(1.02f); }
        if (const NodeRef hero = services.Game->CurPlayer()->ThisNode; underThorn && hero) {
            underThorn->SortingLayer("Character");
            underThorn->sortingOrder = 1001 - 10 * hero->y;
        }
        isAttack = true;
        services.Sound->PlayOneShotSFX(services.Sound->thornSFX);
        for (auto& victim : std::vector(victims)) if (victim) Strike(*victim);
        co_await Seconds(0.617f);
        isAttack = false;
        if (underThorn) underThorn->SortingLayer("Trap"), underThorn->sortingOrder = -2;
    }
}

void Trap_Thorn::Strike(Character& victim) {
    if (!victim.thisPlayer) return HurtMonster(victim, spearDamage);
    if (!IsOnHisCell(ThisObject().Position()) || Ward(*victim.thisPlayer, Guards::StoneBoots | Guards::Pet | Guards::Tom)) return;
    Harm(*victim.thisPlayer, {.damage = spearDamage, .cause = "Thorn", .guards = Guards::Trap | Guards::Barrior});
}

void Trap_Thorn::OnTriggerEnter(Collider& other) {
    const auto victim = other.ThisObject().Find<Character>();
    if (!victim || !checkLayer.Has(other.ThisObject().layer)) return;
    victims.push_back(victim);
    if (isAttack) Strike(*victim);
}

void Trap_Thorn::OnTriggerExit(Collider& other) { std::erase(victims, other.ThisObject().Find<Character>()); }

// ---- The spike monster ----

void Trap_ThornMonster::OnEnabled() {
    isTrigger = false;
    thisNode = services.Grid->GetNode(ThisObject().Position());
    DisposeAndForget(tick);
    tick = TickBinding::Every(0.1f, *this);
}

void Trap_ThornMonster::OnDisabled() {
    DisposeAndForget(tick);
    if (thisNode && thisNode->tile->triggerObj == Ref(&ThisObject())) thisNode->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

bool Trap_ThornMonster::IsNear(const NodeRef& node) const {
    return node && thisNode && std::abs(node->x - thisNode->x) <= range && std::abs(node->y - thisNode->y) <= range;
}

void Trap_ThornMonster::LowFrequencyTick(float) {
    if (isTrigger || !services.Game->FloorStart() || !IsNear(services.Game->CurPlayer()->ThisNode)) return;
    isTrigger = true;
    Start(TriggerOn());
}

Routine Trap_ThornMonster::TriggerOn() {
    const Danger red(Around(thisNode, range), 0.6f);
    animator->SetBool("Attack", true);
    co_await Yielders::WaitForAnimation(animator, "Trigger");
    services.Sound->PlayOneShotSFX(services.Sound->thornMonsterSFX);
    if (Player& hero = *services.Game->CurPlayer(); IsNear(hero.ThisNode)) Harm(hero, {.damage = damage, .cause = "ThornMonster", .guards = anyGuard});
    const Map& room = *services.Grid->curMap;
    std::vector<Ref<Enemy>> all = room.enemyList;
    all.insert(all.end(), room.ghostList.begin(), room.ghostList.end());
    for (auto& monster : all)
        if (monster && checkLayer.Has(monster->ThisObject().layer) && IsNear(monster->ThisNode)) HurtMonster(*monster, damage);
    if (thisNode) thisNode->tile->SetTrigger(TileTrigger::Empty, nullptr);
    co_await Yielders::WaitForAnimation(animator, "Attack");
    ThisObject().Destroy();
}

void Trap_ThornStone::Attack() { Harm(*services.Game->CurPlayer(), {.damage = damage, .cause = "ThornStone", .guards = anyGuard}); }

// ---- The floor that breaks ----

void Trap_DropFloor::OnCreated() {
    Trap::OnCreated();
    constexpr float breakClip = 0.717f;  // s
    if (dropTime > 0 && animator) animator->SetFloat("DropTime", breakClip / dropTime);
}

void Trap_DropFloor::OnEnabled() {
    thisNode = services.Grid->GetNode(ThisObject().Position());
    if (animator) {
        animator->SetBool("Break", false);
        animator->SetBool("Drop", false);
        animator->Play(isDrop ? "Break_End" : "Break_Before");
    }
    if (!isDrop || !thisNode) return;
    thisNode->tile->floorObj = nullptr;
    thisNode->tile->TileType = TileType::Empty;
    Start(TakeAlong());
}

// Who stood here when the room was left has gone with the floor. Some of a room wake after this.
Routine Trap_DropFloor::TakeAlong() {
    co_await NextFrame;
    const auto character = thisNode->tile->ActiveCharacter();
    if (!character || character->thisPlayer) co_return;
    thisNode->tile->Release(*character);
    character->ThisObject().SetActive(false);
}

void Trap_DropFloor::OnTriggerEnter(Collider& other) {
    Object& object = other.ThisObject();
    auto character = object.Find<Character>();
    const bool isLight = object.tag == "Player" && services.Buffs->Has(AlterType::BirdFeather);
    if (isDrop || !IndexInMask(object.layer) || !character || character->IsDrop || isLight || breaking.IsRunning()) return;
    breaking = Start(Drop());
}

Routine Trap_DropFloor::Drop() {
    co_await FloorStarts();
    if (dropTime > 0) {
        if (animator) animator->SetBool("Break", true);
        services.Sound->PlayOneShotSFX(services.Sound->stoneBreakSFX);
        co_await Seconds(dropTime);
    }
    isDrop = true;
    services.Grid->curMap->ShowHole(thisNode->x, thisNode->y);
    if (animator) animator->SetBool("Drop", true);
    co_await Seconds(0.617f);
    thisNode->tile->floorObj = nullptr;
    thisNode->tile->TileType = TileType::Empty;
    if (auto character = thisNode->tile->ActiveCharacter(); character && IndexInMask(character->ThisObject().layer)) character->Drop();
}

// ---- One of several monsters ----

void Trap_RandomEnemy::OnFirstFrame() {
    const Object* layer = ThisObject().Parent();
    Ref<Object> monsters = layer && layer->Parent() ? layer->Parent()->Child("Enemy") : nullptr;
    const NodeRef node = services.Grid->GetNode(ThisObject().Position());
    if (monsters && node && !enemyTypeList.empty())
        services.ObjectPools->Keep(services.ObjectPools->PopFromPool(PickByRate(enemyTypeList), node->position, &*monsters));
    ThisObject().Destroy();
}
