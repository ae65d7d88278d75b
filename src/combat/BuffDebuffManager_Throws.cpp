#include "combat/BuffDebuffManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

// What flies, and what comes a moment later. All of it ends with its room.

static void InRoom(Routine routine) { services.Grid->curMap->Start(std::move(routine)); }
static Vec2 HeroPlace() { return HeldBlessings::Hero().ThisObject().Position(); }

// ---- At one foe ----

static Routine Sting(Lease<> victim, int damage) {
    co_await Fly(Particles::BeeAttack, HeroPlace(), victim, 0.5f);
    if (!victim) co_return;
    HurtByEffect(*victim, damage);
    services.ObjectPools->PopFromPool(Particles::BeeSting, victim->ThisObject().Position());
}
void BuffDebuffManager::BeeAttack(Character& character) {
    if (!character.IsSafeFromEffects()) InRoom(Sting(character, Share(Data().beeAttackDamageRate)));
}

static Routine OutAndBack(Lease<> victim) {
    co_await Seconds(0.5);
    if (!victim || !victim->ExistHP()) co_return;
    const int damage = services.Buffs->Share(HeldBlessings::Data().boomerangDamageRate);
    co_await Fly(Particles::Boomerang, HeroPlace(), victim, 0.4f);
    if (!victim) co_return;
    const Vec2 there = victim->ThisObject().Position();
    if (FeelsEffects(*victim)) services.ObjectPools->PopFromPool(Particles::Slash_04, there);
    HurtByEffect(*victim, damage);
    co_await Fly(Particles::Boomerang, there, HeldBlessings::Hero(), 0.3f);
}
void BuffDebuffManager::Boomerang(Character& character) { InRoom(OutAndBack(character)); }

static Routine Axe(Lease<> victim, int damage) {
    co_await Fly(Particles::SpiritHandAxe, HeroPlace(), victim, 0.5f);
    if (!victim || !FeelsEffects(*victim)) co_return;
    const NodeRef cell = victim->ThisNode;
    HurtByEffect(*victim, damage);
    Show(Particles::Slash_04, cell, services.Sound->queenSlashAttackSFX);
    if (!victim->ExistHP()) KillEffects(cell, cell->position);
}
void BuffDebuffManager::SpiritHandAxe(const Character& struck) {  // another one
    const Ref<Enemy> foe = NearestFoe(HeroPlace(), [&](const Enemy& other) { return &other != &struck; });
    if (foe) InRoom(Axe(*foe, Hero().GetDamage()));
}

// At the three nearest.
void BuffDebuffManager::Propolis() {
    std::vector<Ref<Enemy>> stung;
    while (stung.size() < 3) {
        const Ref<Enemy> foe = NearestFoe(HeroPlace(), [&](const Enemy& other) { return std::ranges::none_of(stung, [&](auto& one) { return one == &other; }); });
        if (!foe) break;
        stung.push_back(foe);
        BeeAttack(*foe);
    }
}

// ---- At cells ----

static Routine Slap(NodeRef at) {
    Show(Particles::GodHand, at);
    co_await Seconds(0.14);                          // until it is down
    for (int x = -2; x <= 2; ++x) {
        for (int y = std::abs(x) - 2; y <= 2 - std::abs(x); ++y) {
            const NodeRef cell = at->GetNode(x, y);
            const Ref<Enemy> foe = cell && cell != at && cell->tile->IsCharacter() ? cell->tile->ActiveCharacter()->thisEnemy : nullptr;
            if (foe && !foe->IsSafeFromEffects() && foe->IsAttackAble()) Hurt(*foe, HeldBlessings::Hero().GetDamage());
        }
    }
}
void BuffDebuffManager::GodHand(NodeRef at) { InRoom(Slap(at)); }

static Routine BurnCell(NodeRef cell) {
    Show(Particles::HellFire, cell, services.Sound->targetSFX);
    co_await Seconds(0.2);
    StrikeCell(cell, HeldBlessings::Data().rearAimDamageRate);
}
void BuffDebuffManager::RearAim() { if (Hero().PrevNode) InRoom(BurnCell(Hero().PrevNode)); }

// ---- Souls of the dead: each leaves the cage its own way, hovers, and dives at the first who can be struck then ----

static bool IsPrey(const Ref<Enemy>& foe) { return foe && FeelsEffects(*foe) && foe->IsAttackAble(); }
static void Seek(Ref<Enemy>& prey) {  // another one when it can't be struck any more
    if (IsPrey(prey)) return;
    const auto& foes = services.Grid->curMap->enemyList;
    const auto next = std::ranges::find_if(foes, &IsPrey);
    prey = next == foes.end() ? nullptr : *next;
}
static Routine Haunt(Vec2 from, float turn, int damage) {
    constexpr double drift = 0.3, hover = 0.5, dive = 0.2;  // s
    const Vec2 outside = from + Turned({0, 1}, turn);
    const Rented soul(services.ObjectPools->PopFromPool(Particles::Soul, from));
    auto fly = [&](Vec2 start, Vec2 goal, double part) { if (soul) soul->Position(start + (goal - start) * static_cast<float>(std::min(part, 1.0))); };
    for (double time = 0; time < drift; time += Clock::delta) fly(from, outside, time / drift), co_await NextFrame;
    fly(from, outside, 1);
    co_await Seconds(hover);
    Ref<Enemy> foe;
    for (double time = 0; time < dive; time += Clock::delta) {
        Seek(foe);
        if (!foe) break;
        fly(outside, foe->ThisObject().Position(), time / dive);
        co_await NextFrame;
    }
    Seek(foe);
    if (foe) HurtByEffect(*foe, damage);
    if (soul) services.ObjectPools->PopFromPool(Particles::MagicAttack_01, soul->Position());
}
static Routine OpenCage(Vec2 from) {
    const BuffData& data = HeldBlessings::Data();
    services.ObjectPools->PopFromPool(Particles::SoulCage, from);
    for (int souls = data.soulCageCount; souls > 0; --souls) {
        InRoom(Haunt(from, 360.0f / static_cast<float>(data.soulCageCount) * static_cast<float>(souls), services.Buffs->Share(data.soulCageDamageRate)));
        co_await Seconds(0.1);
    }
}
void BuffDebuffManager::SoulCageActive(Vec2 position) { InRoom(OpenCage(position)); }

// ---- Plague: a bead flies to the nearest who hasn't got one, and poisons it ----

static Routine Catch(Enemy& victim, Vec2 from, int damage) {
    co_await Fly(Particles::PoisonBead, from, victim, 0.5f);
    co_await victim.Poison(damage, 1);
}
static Routine SendBead(Vec2 from) {
    co_await Until([] {
        const Map& room = *services.Grid->curMap;
        return services.Game->FloorStart() && !room.PlayerInSafeArea() && !(room.enemyList.empty() && room.ghostList.empty());
    });
    const BuffDebuffManager& buffs = *services.Buffs;
    if (!buffs.Has(AlterType::PoisonBead) && !buffs.Has(SynergyType::PlagueBead)) co_return;
    const Ref<Enemy> foe = NearestFoe(from, [](const Enemy& one) { return !one.poisonBead.IsRunning(); });
    if (foe) foe->poisonBead = foe->Start(Catch(*foe, from, buffs.Share(buffs.Data().poisonBeadDamageRate)));
}
void BuffDebuffManager::PoisonBead(Vec2 position) { InRoom(SendBead(position)); }
