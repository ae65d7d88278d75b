#include "enemies/EnemyProjectile.h"

#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/MonsterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Monster.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

COMPONENT(Enemy_LongDistance);
COMPONENT(EnemyAttackFire);
COMPONENT(EnemyProjectile);
COMPONENT(EnemyProjectileAutoDestory);

// ---- Where it can hit ----

static bool IsBomb(EnemyProjectiles type) {
    using enum EnemyProjectiles;
    return type == EnemyProjectile_FireBomb || type == EnemyProjectile_ReverseBomb || type == EnemyProjectile_AbyssFireBomb;
}

static std::vector<Danger::Cell> Line(const Enemy_LongDistance& shooter, const NodeRef& from, Direction way, float seconds) {
    std::vector<Danger::Cell> cells;
    for (const NodeRef& cell : LineOfFire(from, way)) {
        if (cell->tile->IsCharacter() && cell != shooter.ThisNode) break;  // another monster stops it; through the shooter it flies on
        cells.push_back({cell, seconds + Distance(cell->position, from->position) / shooter.AttackProjectilesSpeed});
    }
    return cells;
}

// A curse flies three ways: as it looks, and at 45 degrees to either side.
static std::vector<Direction> WaysOfShots(const Enemy_LongDistance& shooter) {
    using enum Direction;
    const Direction way = shooter.Direction();
    if (shooter.enemyType != MonsterType::CurseMage) return {way};
    switch (way) {
    case Up: return {Up, UpLeft, UpRight};
    case Down: return {Down, DownRight, DownLeft};
    case Left: return {Left, DownLeft, UpLeft};
    default: return {Right, UpRight, DownRight};
    }
}

std::vector<Danger::Cell> Enemy_LongDistance::Threatened(float seconds) {
    if (IsBomb(AttackProjectilesType)) return {};  // it shows its cell itself, once it is thrown
    std::vector<Danger::Cell> cells;
    for (::Direction way : WaysOfShots(*this)) std::ranges::copy(Line(*this, ThisNode, way, seconds), std::back_inserter(cells));
    return cells;
}

// ---- The shooter ----

void EnemyAttackFire::OnCreated() { enemy = ThisObject().FindAbove<Enemy_LongDistance>(); }
void EnemyAttackFire::Fire() { OnFire(enemy->AttackProjectilesType); }

void EnemyAttackFire::OnFire(EnemyProjectiles type) {
    if (IsBomb(type)) return void(Start(WaitBomb(type)));
    float turn = 0;
    for (Direction way : WaysOfShots(*enemy)) {
        Shoot(type, way, turn);
        turn = turn > 0 ? -45 : 45;
    }
}

void EnemyAttackFire::Shoot(EnemyProjectiles type, Direction way, float turn) {
    const Ref<EnemyProjectile> shot = EnemyProjectile::Send(type, *enemy, enemy->ThisNode, enemy->Direction());
    if (!shot || turn == 0) return;
    shot->ThisObject().Rotation(turn);
    shot->line.emplace(Line(*enemy, enemy->ThisNode, way, 0));
}

Routine EnemyAttackFire::WaitBomb(EnemyProjectiles type) {
    const NodeRef target = services.Game->CurPlayer()->ThisNode;
    const Rented alert(services.ObjectPools->PopFromPool(Particles::Alert, target->position));
    const Danger red({target}, 1);
    co_await Seconds(1);
    if (Ref<Object> bomb = services.ObjectPools->PopFromPool(type, target->position + Vec2{0, 0.35f}))
        if (auto projectile = bomb->Find<EnemyProjectile>()) projectile->enemy = enemy;
    if (enemy->enemyType == MonsterType::RoyalWizard) services.Sound->PlayOneShotSFX(services.Sound->enemyRoyalWizardAttackSFX);
}

// ---- The shot ----

Ref<EnemyProjectile> EnemyProjectile::Send(EnemyProjectiles type, Enemy_LongDistance& shooter, const NodeRef& from, Direction way) {
    const Ref<Object> copy = services.ObjectPools->PopFromPool(type, from->position);
    const Ref<EnemyProjectile> shot = copy ? copy->Find<EnemyProjectile>() : nullptr;
    if (!shot) return nullptr;
    shot->enemy = &shooter;
    shot->SetDirection(way);
    shot->line.emplace(Line(shooter, from, way, 0));
    return shot;
}

void EnemyProjectile::OnEnabled() { tick = TickBinding::EachFixedStep(*this); }

void EnemyProjectile::OnDisabled() {
    DisposeAndForget(tick);
    enemy = nullptr;
    reflect = false;
    awaited = nullptr;
    line.reset();
}

bool EnemyProjectile::TryReturnToPool() { return services.ObjectPools->TryReturnOwnedInstance(&ThisObject()); }

void EnemyProjectile::SetDirection(Direction dir) {
    if (directionObject.empty()) return;
    direction = dir;
    for (std::size_t i = 0; i < directionObject.size(); ++i) directionObject[i]->SetActive(i == static_cast<std::size_t>(dir));
    ThisObject().Rotation(0);
}

void EnemyProjectile::FixedTick(float fixedDeltaTime) {
    if (directionObject.empty()) return;  // a bomb: its blast outlasts who threw it
    if (!enemy || !enemy->ThisObject().IsActive()) return void(TryReturnToPool());
    Object& object = ThisObject();
    object.Position(object.Position() + Turned(WayOf(direction), object.Rotation()) * (enemy->AttackProjectilesSpeed * fixedDeltaTime));
    const Vec2 place = object.Position();
    if (awaited && IsOnHisCell(object.Position())) {
        const Ref<Object> hero = std::exchange(awaited, nullptr);
        if (HitHero(*hero) && !isAutoDestroy) return void(TryReturnToPool());
    }
    if (!HasLeftRoom(place) && !CoverAt(place)) return;
    Sparkle(object);
    TryReturnToPool();
}

void EnemyProjectile::Sparkle(const Object& at) {
    if (attackParticle != Particles::Total) services.ObjectPools->PopFromPool(attackParticle, at.Position());
}

void EnemyProjectile::OnTriggerEnter(Collider& other) {
    if (!enemy || !enemy->ThisObject().IsActive()) return void(TryReturnToPool());
    Object& met = other.ThisObject();
    const Player& hero = *services.Game->CurPlayer();
    if (&met == (reflect ? &hero.ThisObject() : &enemy->ThisObject())) return;
    if (!reflect && &met == &hero.ThisObject() && !IsOnHisCell(ThisObject().Position())) return void(awaited = &met);  // he is on his way out, or it isn't there yet
    const bool isStopped = reflect ? HitMonster(met) : HitHero(met);
    if (isStopped && !isAutoDestroy) TryReturnToPool();
}

// Whether it ends there.
bool EnemyProjectile::HitHero(Object& other) {
    auto hero = enemy->ProjectileCheckLayer.Has(other.layer) ? other.Find<Player>() : nullptr;
    if (hero && hero->ExistHP()) {
        const bool reverses = enemy->AttackProjectilesType == EnemyProjectiles::EnemyProjectile_ReverseBomb;
        if (services.Buffs->Has(SynergyType::MirrorShield)) {
            reflect = true;
            line.reset();
            SetDirection(Opposite(direction));
            return false;
        }
        const bool isBlocked = reverses && Block(*hero);
        if (!isBlocked && hero->IsImmotal) {
            ShowGuard(*hero);
        } else if (!reverses) {
            Harm(*hero, {.by = enemy, .from = ThisObject().Position()});
        } else if (!isBlocked && !hero->IsBlink && !hero->IsBlinkTrap) {
            hero->ReverseControls();
        }
    }
    Sparkle(other);
    return true;
}

bool EnemyProjectile::HitMonster(Object& other) {
    Player& hero = *services.Game->CurPlayer();
    const int layers = hero.thisPlayerAttack ? static_cast<int>(hero.thisPlayerAttack->attackCheckLayer) : 0;
    auto monster = IndexInMask(layers, other.layer) ? other.Find<Enemy>() : nullptr;
    if (monster && monster->enemyType == MonsterType::ArcadeEnemyBox) return false;
    if (!monster || !monster->ExistHP()) {
        Sparkle(other);
        return true;
    }
    if (!monster->ThisNode || !monster->ThisNode->tile->IsAttackableTile(hero.ThisNode, layers)) return false;
    const BuffDebuffManager& buffs = *services.Buffs;
    if (!monster->IsSafeFromEffects()) ::Hurt(*monster, buffs.ContractOn || buffs.UnequalTreatyOn ? 0 : enemy->GetDamage());
    services.Sound->PlayOneShotSFX(services.Sound->playerHit, services.Game->selectedPlayerType);
    Sparkle(other);
    return false;  // it goes through
}

// ---- A short life ----

void EnemyProjectileAutoDestory::OnEnabled() {
    age = 0;
    if (auto box = Beside<Collider>()) box->Enabled(true);
}

void EnemyProjectileAutoDestory::OnTick() {
    age += Clock::delta;
    if (age >= colliderOffTime)
        if (auto box = Beside<Collider>()) box->Enabled(false);
    if (age < destroyTime) return;
    auto projectile = Beside<EnemyProjectile>();
    if (!projectile || !projectile->TryReturnToPool()) ThisObject().Destroy();
}
