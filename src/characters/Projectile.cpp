#include "characters/Projectile.h"

#include "characters/HeroAttack.h"
#include "combat/BuffDebuffManager.h"
#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "heroes/FireballBehaviour.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Projectile);

void Projectile::OnCreated() { fireball = Beside<FireballBehaviour>(); }
void Projectile::OnEnabled() { tick = TickBinding::EachFixedStep(*this); }
void Projectile::OnDisabled() { DisposeAndForget(tick); }
void Projectile::ReturnToPool() { services.ObjectPools->PushToPool(&ThisObject()); }
HeroAttack& Projectile::Shooter() const { return *player->thisPlayerAttack; }

void Projectile::PrepareForPoolRental(Projectiles kind) {
    direction = ::Direction::Up;
    firstNode = nullptr;
    player = nullptr;
    damage = 1;
    attackProjectilesSpeed = 10;
    accuracy = 100;
    distance = std::numeric_limits<float>::infinity();
    attackCheckLayer = {};
    isPlayerAttack = true;
    isPierce = false;
    projectilesType = kind;
    if (!fireball) fireball = Beside<FireballBehaviour>();
    if (fireball) fireball->ResetForPoolRental();
}

void Projectile::SetDirection(::Direction dir) {
    direction = dir;
    ThisObject().Rotation(0);
    if (directionObject.size() == 1) {  // drawn as one that flies left
        const Vec2 way = WayOf(dir);
        directionObject[0]->LocalRotation(std::atan2(-way.y, -way.x) / degrees);
        return;
    }
    for (int i = 0; i < static_cast<int>(directionObject.size()); ++i)
        if (auto& picture = directionObject[static_cast<std::size_t>(i)]) picture->SetActive(i == Int(dir));
}

bool Projectile::IsProjectileNoSpread() const {
    using enum Projectiles;
    constexpr Projectiles kinds[] = {Projectile_Slug, Projectile_HandAxe, Projectile_SoulPiece, Projectile_SoulCage, Projectile_Fan};
    return std::ranges::find(kinds, projectilesType) != std::end(kinds);
}

// ---- Flight ----

void Projectile::FixedTick(float fixedDeltaTime) {
    if (!firstNode) return ReturnToPool();  // shot from beyond the room
    Object& object = ThisObject();
    const Vec2 way = WayOf(direction);
    object.Position(object.Position() +
                    Turned(way.Normalized(), object.Rotation()) * (static_cast<float>(attackProjectilesSpeed) * fixedDeltaTime));

    const Vec2 place = object.Position();
    const Vec2 flown = Times(place - Vec2{static_cast<float>(firstNode->x), static_cast<float>(firstNode->y)}, way);
    const bool isSpent = way != Vec2{} && (way.x == 0 || flown.x > distance) && (way.y == 0 || flown.y > distance);
    if (isSpent || HasLeftRoom(place)) return ReturnToPool();
    if (const NodeRef cover = CoverAt(place); cover && cover != firstNode) MeetCover(cover);
}

// ---- What it meets ----

void Projectile::OnTriggerEnter(Collider& other) {
    Object& thing = other.ThisObject();
    const NodeRef node = services.Grid->GetNode(thing.Position());
    if (!node || !firstNode || node->index == firstNode->index || thing.tag == "Player") return;
    const auto enemy = thing.Find<Enemy>();
    if (enemy && enemy->enemyType == MonsterType::ArcadeEnemyBox) return;

    const Foe foe = FoeAt(node);
    const Contact contact = enemy && enemy->ExistHP() ? MeetMonster(*enemy) : foe.isCore ? MeetCore(foe) : MeetThing(thing, node);
    if (contact != Contact::FliesOn && !Pierces(contact, enemy, node)) ReturnToPool();
}

bool Projectile::Pierces(Contact contact, const Ref<Enemy>&, const NodeRef&) {
    return contact == Contact::Hits && (isPierce || Shooter().ShotPierces(*this));
}

bool Projectile::Misses(Vec2 place) {
    const bool misses = Random::Range(0.0f, 100.0f) > accuracy && !Shooter().NeverMisses();
    Shooter().ShotAimed(misses);
    if (misses) services.ObjectPools->PopFromPool(Particles::Miss, place);
    return misses;
}

void Projectile::ShowHit(Vec2 place) {
    services.Sound->PlayOneShotSFX(services.Sound->playerHit, player->playerType);
    services.ObjectPools->PopFromPool(attackParticle, place);
}

// False: an effect's shot, and the enemy is still safe from effects.
bool Projectile::Hurts(Enemy& enemy, std::optional<Vec2> place) {
    if (!isPlayerAttack && enemy.IsSafeFromEffects()) return false;
    Shooter().ShotHurts(*this, enemy);
    const bool isFanned = !place && Shooter().IsPlainShot(*this);
    ::Strike(*player, enemy, {.damage = damage, .frenzyOrb = false, .iceSword = false, .palmLeafFan = isFanned, .sound = false,
                              .particle = Particles::Total, .place = place, .from = firstNode, .direction = direction,
                              .isNoSpread = IsProjectileNoSpread(), .isOwn = isPlayerAttack}, *this);
    return true;
}

void Projectile::OnKill(Character&, const Blow&) { Shooter().ShotKills(); }

Projectile::Contact Projectile::MeetMonster(Enemy& enemy) {
    const Vec2 place = enemy.ThisObject().Position();
    const NodeRef node = enemy.ThisNode;
    if (Misses(place)) return Contact::Ends;
    if (!node || !node->tile->IsAttackableTile(firstNode, attackCheckLayer)) return Contact::Ends;
    Shooter().ShotMeets(*this, enemy, node);
    Hurts(enemy, std::nullopt);
    if (projectilesType == Projectiles::Projectile_Fireball) {
        if (!fireball) return Contact::Ends;
        if (fireball->isSkillLv5) services.Buffs->FireDebuffAttack(enemy, damage, 5, 100);
        if (!fireball->isHit) Split(node);
    }
    ShowHit(place);
    return fireball && fireball->isHit ? Contact::FliesOn : Contact::Hits;
}

// A fireball becomes two that fly to its sides, through everybody.
void Projectile::Split(const NodeRef& node) {
    using enum ::Direction;
    const bool isUpright = direction == Up || direction == Down, isLevel = direction == Left || direction == Right;
    for (::Direction side : {isUpright ? Left : Up, isUpright ? Right : isLevel ? Down : Up}) {
        auto object = services.ObjectPools->PopFromPool(projectilesType, node->position);
        auto half = object ? object->Find<Projectile>() : nullptr;
        if (!half) {
            if (object) services.ObjectPools->PushToPool(object);
            continue;
        }
        half->firstNode = node;
        half->player = player;
        half->damage = damage;
        half->attackProjectilesSpeed = attackProjectilesSpeed;
        half->accuracy = accuracy;
        half->attackCheckLayer = attackCheckLayer;
        half->SetDirection(side);
        if (!half->fireball) continue;
        half->fireball->isHit = true;
        half->fireball->isSkillLv5 = fireball->isSkillLv5;
    }
}

Projectile::Contact Projectile::MeetCore(const Foe& king) {
    const Vec2 place = king.cell->position;
    if (Misses(place) || king.Guards()) return Contact::Ends;
    Shooter().ShotMeets(*this, *king.enemy, king.cell);
    if (!Hurts(*king.enemy, place)) return Contact::Ends;
    ShowHit(place);
    return Contact::Hits;
}

void Projectile::MeetCover(const NodeRef& cell) {
    if (const Ref<Object> thing = cell->tile->triggerObj) MeetThing(*thing, cell);
    else services.ObjectPools->PopFromPool(attackParticle, ThisObject().Position());
    ReturnToPool();
}

Projectile::Contact Projectile::MeetThing(Object& thing, const NodeRef& node) {
    const Vec2 place = thing.Position();
    if (BreakObstacle(thing, node)) services.Sound->PlayOneShotSFX(services.Sound->playerHit, player->playerType);
    services.ObjectPools->PopFromPool(attackParticle, place);
    return Contact::Ends;
}
