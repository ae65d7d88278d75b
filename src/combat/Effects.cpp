#include "combat/Effects.h"

#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "dungeon/Tile.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

void Show(Particles kind, const NodeRef& cell, const SoundClip& sound) {
    services.ObjectPools->PopFromPool(kind, cell->position);
    if (sound) services.Sound->PlayOneShotSFX(sound);
}

void StrikeCell(const NodeRef& cell, float rate) {
    const Player& hero = HeldBlessings::Hero();
    if (!cell || !hero.thisPlayerAttack || !cell->tile->IsAttackableTile(hero.thisPlayerAttack->attackCheckLayer)) return;
    const Ref<Character> foe = cell->tile->ActiveCharacter();
    if (!foe) return;
    Hurt(*foe, services.Buffs->Share(rate));
    if (foe->ExistHP()) foe->BlinkTrap(0);
}
