#include "dungeon/Trap_Fire.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Trap_Fire);
COMPONENT(TrapProjectile);

constexpr float warning = 1;  // s, as long as it swells

// ---- What shoots ----

void Trap_Fire::OnCreated() {
    Trap::OnCreated();
    const auto look = static_cast<std::size_t>(std::min(Int(direction.at(0)), 2));
    if (look >= directionSprite.size()) return;
    thisRenderer->sprite = directionSprite[look];
    thisRenderer->flipX = direction[0] == Direction::Right;
}

void Trap_Fire::OnEnabled() { if (arrowType != TrapProjectiles::Total) Start(Shooting()); }

std::vector<Danger::Cell> Trap_Fire::Line(Direction way, float seconds) const {
    std::vector<Danger::Cell> cells;
    const NodeRef from = services.Grid->GetNode(ThisObject().Position());
    for (const NodeRef& cell : LineOfFire(from, way)) cells.push_back({cell, seconds + Distance(cell->position, from->position) / arrowSpeed});
    return cells;
}

Routine Trap_Fire::Shooting() {
    auto floorStarts = [] { return services.Game->FloorStart(); };
    co_await Until(floorStarts);
    co_await Seconds(arrowStartDelay);
    for (;;) {
        co_await Seconds(std::max(arrowTime - warning, 0.0f));
        if (!floorStarts()) co_await Until(floorStarts);  // once the run has ended, nobody sees it
        if (animator) animator->SetBool("Attack", true);
        std::vector<Danger::Cell> struck;
        for (::Direction way : direction) std::ranges::copy(Line(way, warning), std::back_inserter(struck));
        { const Danger lines(struck); co_await Seconds(std::min(arrowTime, warning)); }
        for (::Direction way : direction) Shoot(way);
        if (const auto camera = Camera::Main(); camera && camera->Sees().Contains(ThisObject().Position())) services.Sound->PlayOneShotSFX(shotSFX);
    }
}

void Trap_Fire::Shoot(::Direction way) {
    const Ref<Object> object = services.ObjectPools->PopFromPool(arrowType, ThisObject().Position());
    const auto shot = object ? object->Find<TrapProjectile>() : nullptr;
    if (!shot) return;
    shot->trap = this;
    shot->SetDirection(way);
    shot->line.emplace(Line(way, 0));
}

// ---- Its shot ----

void TrapProjectile::OnEnabled() { tick = TickBinding::EachFixedStep(*this); }

void TrapProjectile::OnDisabled() {
    DisposeAndForget(tick);
    trap = nullptr;
    reflect = false;
    awaited = nullptr;
    line.reset();
}

void TrapProjectile::SetDirection(Direction dir) {
    direction = dir;
    for (std::size_t i = 0; i < directionObject.size(); ++i) directionObject[i]->SetActive(i == static_cast<std::size_t>(dir));
}

void TrapProjectile::End(const Object& at) {
    if (attackParticle != Particles::Total) services.ObjectPools->PopFromPool(attackParticle, at.Position());
    services.ObjectPools->PushToPool(&ThisObject());
}

void TrapProjectile::FixedTick(float fixedDeltaTime) {
    Object& shot = ThisObject();
    if (!trap || !trap->ThisObject().IsActive()) return services.ObjectPools->PushToPool(&shot);
    shot.Position(shot.Position() + WayOf(direction) * (trap->arrowSpeed * fixedDeltaTime));
    if (awaited && IsOnHisCell(shot.Position()))
        if (const Ref<Player> hero = std::exchange(awaited, nullptr); hero->ExistHP() && HitHero(*hero)) return End(hero->ThisObject());
    const Vec2 place = shot.Position();
    const NodeRef cover = CoverAt(place);
    const bool isItsOwn = !reflect && cover && cover == services.Grid->GetNode(trap->ThisObject().Position());
    if (HasLeftRoom(place) || (cover && !isItsOwn)) End(shot);
}

void TrapProjectile::OnTriggerEnter(Collider& other) {
    if (!trap || !trap->ThisObject().IsActive()) return services.ObjectPools->PushToPool(&ThisObject());
    Object& met = other.ThisObject();
    if (trap->IndexInMask(met.layer)) {
        if (auto hero = met.Find<Player>(); hero && hero->ExistHP()) {
            if (!IsOnHisCell(ThisObject().Position())) return void(awaited = hero);
            if (!HitHero(*hero)) return;
        } else if (auto monster = met.Find<Enemy>(); monster && monster->ExistHP()) {
            HitMonster(*monster);
        }
    }
    End(met);
}

bool TrapProjectile::HitHero(Player& hero) {
    if (services.Buffs->Has(SynergyType::MirrorShield)) {
        reflect = true;
        line.reset();
        SetDirection(Opposite(direction));
        return false;
    }
    if (!Ward(hero, Guards::BrokenArrow | Guards::Pet | Guards::Tom) && !Block(hero))
        Harm(hero, {.damage = trap->arrowDamage, .cause = "Arrow", .guards = Guards::Trap | Guards::Barrior});
    return true;
}

void TrapProjectile::HitMonster(Enemy& monster) {
    if (Chance(monster.GetShieldRate())) ShowGuard(monster, Particles::Shield);
    else if (monster.IsImmotal) ShowGuard(monster);
    else HurtMonster(monster, trap->arrowDamage);
}
