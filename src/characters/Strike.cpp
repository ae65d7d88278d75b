#include "characters/Strike.h"

#include "characters/HeroAttack.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

int FrenzyOrb() {
    BuffDebuffManager& buffs = *services.Buffs;
    if (!buffs.Has(AlterType::FrenzyOrb)) return 0;
    buffs.OrbFrenzyDamageText = !buffs.IsOrbFrenzyFirstAttack;
    buffs.IsOrbFrenzyFirstAttack = true;
    return buffs.OrbFrenzyDamage;
}

static int Amount(const BuffDebuffManager& buffs, const Character& target, const Blow& blow) {
    const int damage = blow.damage * (blow.icicle && buffs.Has(AlterType::Icicle) && target.Frozen ? buffs.Data().icicleDamage : 1);
    return blow.rate == 1 ? damage : MyMath::CeilToInt(blow.rate * static_cast<float>(damage));
}

static void Show(Player& hero, const Blow& blow, Vec2 place) {
    const Particles kind = blow.particle.value_or(hero.thisPlayerAttack->hitMark);
    if (kind == Particles::Total) return;
    Ref<Object> slash = services.ObjectPools->PopFromPool(kind, place);
    if (!slash) return;
    slash->LocalScale({blow.size, blow.size});
    slash->LocalRotation(TurnTo(blow.direction.value_or(hero.Direction())));
}

// Each step can kill or push the target, so where it stood is noted first.
void Strike(Player& hero, Character& target, Blow blow, BlowHooks& hooks) {
    auto& buffs = *services.Buffs;
    const NodeRef node = target.ThisNode;
    const Vec2 position = target.ThisObject().Position();
    const Vec2 place = blow.place.value_or(WoundOf(target));

    // ---- Damage. A dead one takes none, but all else happens. ----
    if (blow.frenzyOrb) blow.damage += FrenzyOrb();
    hooks.BeforeBlow(target, blow);
    const auto take = [&](const Pool& pool, int damage) { pool.Take((damage + (blow.book ? BookBonus(target) : 0)) * blow.times); };
    if (const Pool pool(target); pool.Points() >= 1) {
        take(pool, Amount(buffs, target, blow));
        if (blow.iceSword && (buffs.Has(SynergyType::IceSword) || buffs.Has(SynergyType::TrinitySword)) && target.isFrostbite)
            take(pool, MyMath::CeilToInt(buffs.Data().iceSwordDamageRate * static_cast<float>(blow.damage)));
        pool.Settle();
        if (blow.lifeSteal) StealLife(hero, place);
    }
    hooks.AfterSteal(target, blow);
    if (auto pet = services.Game->CurPet(); pet && blow.pet && blow.isOwn) pet->Attack(target);

    // ---- What becomes of the target ----
    if (target.ExistHP()) {
        if (blow.isOwn) target.Blink(0);
        else target.BlinkTrap(0);
        if (blow.isOwn && blow.palmLeafFan && buffs.Has(AlterType::PalmLeafFan)) buffs.PalmLeafFan(target, blow.from ? blow.from : hero.ThisNode);
        hooks.OnSurvivor(target, blow);
    } else if (blow.isOwn) {
        KillEffects(node, position);
        hooks.OnKill(target, blow);
    }

    // ---- What is seen, told and heard ----
    Show(hero, blow, place);
    if (blow.isOwn) buffs.PlayerAttack(target, blow.isNoSpread, blow.direction.value_or(hero.Direction()));
    if (blow.echoes && !target.ExistHP()) KillEffects(node, position);
    hooks.AfterReport(target, blow);
    if (blow.sound) services.Sound->PlayOneShotSFX(services.Sound->playerHit, hero.playerType);
    hooks.AfterHit(target, blow);
}
