#include "combat/JavelinSpear.h"

#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"

COMPONENT(JavelinSpear);

void JavelinSpear::Configure(const std::vector<float>& rates, bool isBomb) {
    Player& hero = HeldBlessings::Hero();
    PrepareForPoolRental(Projectiles::Total);
    firstNode = hero.ThisNode;
    player = &hero;
    attackCheckLayer = hero.thisPlayerAttack->attackCheckLayer;
    isPlayerAttack = false;
    SetDirection(hero.Direction());
    damageRate = rates;
    bursts = isBomb;
    thrownDamage = hero.GetDamage();
    hitCount = 0;
    Weaken();
}

void JavelinSpear::Weaken() { damage = MyMath::CeilToInt(damageRate[hitCount] * static_cast<float>(thrownDamage)); }

// Whoever it meets counts, also when it misses him.
bool JavelinSpear::Pierces(Contact, const Ref<Enemy>& monster, const NodeRef& cell) {
    if (!monster) return false;
    if (bursts) services.Buffs->Nova(cell, MyMath::CeilToInt(damageRate[hitCount] * static_cast<float>(thrownDamage) * services.Buffs->Data().novaDamageRate));
    if (++hitCount >= damageRate.size()) return false;
    Weaken();
    return true;
}

static void Throw(JavelinSpearType kind, float percent, const std::vector<float>& rates) {
    if (!Chance(percent)) return;
    services.ObjectPools->Launch<JavelinSpear>(kind, HeldBlessings::Hero().ThisNode->position, [&](JavelinSpear& spear) {
        spear.Configure(rates, kind == JavelinSpearType::JavelinBombSpear);
    });
}
void BuffDebuffManager::JavelinSpear() { Throw(JavelinSpearType::JavelinSpear, Data().javelinSpearRate, Data().javelinSpearDamageRate); }
void BuffDebuffManager::JavelinBombSpear() { Throw(JavelinSpearType::JavelinBombSpear, Data().javelinBombSpearRate, Data().javelinBombSpearDamageRate); }
