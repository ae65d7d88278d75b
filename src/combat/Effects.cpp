#include "combat/Effects.h"

#include <cmath>

#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/Lease.h"
#include "combat/BuffDebuffManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/draw/Particles.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

void Show(Particles kind, const NodeRef& cell, const SoundClip& sound) {
    services.ObjectPools->PopFromPool(kind, cell->position);
    if (sound) services.Sound->PlayOneShotSFX(sound);
}

float TurnTo(Direction way) {
    switch (way) {
    case Direction::Up: return 270;
    case Direction::Down: return 90;
    case Direction::Right: return 180;
    default: return 0;
    }
}

bool FeelsEffects(const Character& victim) { return victim.ExistHP() && !victim.IsSafeFromEffects(); }

void HurtByEffect(Character& victim, int damage) {
    if (!FeelsEffects(victim)) return;
    victim.BlinkTrap(0);  // first: what others feel of it mustn't strike him again
    Hurt(victim, damage);
}

void StrikeCell(const NodeRef& cell, float rate) {
    const Player& hero = HeldBlessings::Hero();
    if (!cell || !hero.thisPlayerAttack || !cell->tile->IsAttackableTile(hero.thisPlayerAttack->attackCheckLayer)) return;
    if (const Ref<Character> foe = cell->tile->ActiveCharacter()) HurtByEffect(*foe, services.Buffs->Share(rate));
}

// ---- Lightning ----

void ShowSpark(Vec2 from, Vec2 to, Particles kind) {
    services.Sound->PlayOneShotSFX(services.Sound->staticSFX);
    const Ref<Object> spark = services.ObjectPools->PopFromPool(kind, from);
    if (!spark) return;
    spark->Rotation(std::atan2(from.y - to.y, from.x - to.x) / degrees);  // it is drawn to the left
    if (auto bolt = spark->Find<ParticleSystem>()) bolt->speed = Distance(from, to);
}

static Routine Leap(Chain chain, Lease<Enemy> foe) {
    std::vector<Ref<Enemy>> struck;
    NodeRef cell = foe->ThisNode;
    Vec2 place = foe->ThisObject().Position();
    for (;;) {
        if (foe) {
            cell = foe->ThisNode, place = foe->ThisObject().Position();
            struck.emplace_back(&*foe);
            if (!foe->IsImmotal) Hurt(*foe, services.Buffs->Share(chain.rate));
            foe->BlinkTrap(0);
            if (chain.also && foe->ExistHP()) chain.also(*foe);
        }
        const Area near = Around(cell, chain.reach);
        const Ref<Enemy> next = NearestFoe(place, [&](const Enemy& other) {
            return near(*other.ThisNode) && std::ranges::none_of(struck, [&](auto& one) { return one == &other; });
        });
        if (!next || static_cast<int>(struck.size()) >= chain.most) co_return;
        ShowSpark(place, next->ThisObject().Position(), chain.spark);
        foe = *next;
        co_await Seconds(chain.flight);
    }
}

void Unleash(Enemy& first, const Chain& chain) {
    if (first.ThisNode) services.Grid->curMap->Start(Leap(chain, first));
}
