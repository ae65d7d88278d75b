#include "combat/BuffDebuffManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/BuffData.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/AlterManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(BuffDebuffManager);

BuffDebuffManager::BuffDebuffManager() : HeldBlessings(static_cast<Component&>(*this)) {}

// ---- Values whose change has a rule of its own ----

void BuffDebuffManager::PlusMaxHP(int value) {
    run.earned.PlusMaxHP += value - PlusMaxHP();
    Recount();
    if (curPlayer) curPlayer->HPChange();
}

void BuffDebuffManager::CreditCardDamage(int value) {
    BuffStateContainer::CreditCardDamage = services.Arcade->IsRageMode ? 99999 : value;
    CreditCardDamageChange();
}

// STAND-IN: the gauge is not drawn.
void BuffDebuffManager::ShashlikCount(int value) { BuffStateContainer::ShashlikCount = value; }

bool BuffDebuffManager::RecordNatureForceFood() {
    const bool isSecond = Has(AlterType::NatureForce) && ++run.gathered[AlterType::NatureForce] % 2 == 0;
    Recount();
    return isSecond;
}

float BuffDebuffManager::ActiveRegeneratorShieldRate() const { return Has(AlterType::Regenerator) ? static_cast<float>(RegeneratorShieldRate) : 0; }
float BuffDebuffManager::ActiveBarrierShieldRate() const { return Has(AlterType::Barrier) ? BarrierShieldRate : 0; }

bool BuffDebuffManager::IsExecutionTarget(const Enemy& enemy) {
    using enum MonsterType;
    constexpr MonsterType excepted[] = {GaurdianLeftHand, GaurdianRightHand, ScaryCrow, PythonLeftHand, PythonRightHand, AbyssEyeHand,
                                        MightyGaurdianLeftHand, MightyGaurdianRightHand, GoldenGhoul};
    return !enemy.isBoss && !enemy.IsBlinkTrap && !enemy.IsImmotal && !enemy.IsDead && enemy.HP() >= 1 &&
           std::ranges::find(excepted, enemy.enemyType) == std::end(excepted);
}

// ---- Small effects ----

static void HurtByEffect(Character& victim, int damage) {
    if (victim.IsBlinkTrap || victim.IsImmotal) return;
    Hurt(victim, damage);
    victim.BlinkTrap(0);
}

void BuffDebuffManager::Reflect(Character& character, int damage) {
    services.ObjectPools->PopFromPool(Particles::Reflect, services.Game->CurPlayer()->ThisObject().Position());
    HurtByEffect(character, damage);
}

void BuffDebuffManager::DefencedAttack(Character& enemy, float damage, float damageRate) {
    HurtByEffect(enemy, MyMath::CeilToInt(damage * damageRate));
}

// ---- Rooms ----

void BuffDebuffManager::PrepareForMapUnload() { LeaveRoom(false); }
void BuffDebuffManager::MapChangeInit() {
    LeaveRoom(true);
    Follow();
}
void BuffDebuffManager::RestorePersistentEffectsAfterMapLoad() { Follow(); }
void BuffDebuffManager::ReleaseMapState(Map&) {}

// ---- Blessings ----

void BuffDebuffManager::Announce(SynergyType synergy) {
    SynergyEffectCenter(synergy);
    SynergyPopUpIconActive(synergy);
    SynergyEffectIcon(synergy);
    services.Alter->UnlockSynergy(synergy);
}
void BuffDebuffManager::AlterEffectCenter(AlterType) {}
void BuffDebuffManager::AlterEffectIcon(AlterType) {}
void BuffDebuffManager::SynergyEffectCenter(SynergyType) {}
void BuffDebuffManager::SynergyEffectIcon(SynergyType) {}
void BuffDebuffManager::SynergyPopUpIconActive(SynergyType) {}
void BuffDebuffManager::SynergyPopUpIconInactive(SynergyType) {}

// ---- Effects ----
// STAND-IN: they come with the combat effects.
void BuffDebuffManager::BeeAttack(Character&) {}
void BuffDebuffManager::Nova(const NodeRef&, int, bool) {}
void BuffDebuffManager::PurpleNova(const NodeRef&, int, bool) {}
void BuffDebuffManager::CrossBomb(const NodeRef&, int) {}
void BuffDebuffManager::CrossBombX(const NodeRef&, int) {}
void BuffDebuffManager::BigBangNova(const NodeRef&, int) {}
void BuffDebuffManager::MatDrop(Enemy&) {}
void BuffDebuffManager::ItemDrop(const NodeRef&) {}
void BuffDebuffManager::SoulCageActive(Vec2) {}
void BuffDebuffManager::SurpriseBox() {}
void BuffDebuffManager::PalmLeafFan(Character&, const NodeRef&) {}
void BuffDebuffManager::Stun(Character&, float) {}
void BuffDebuffManager::Stoned(Character&, float) {}
void BuffDebuffManager::SoulPiece() {}
void BuffDebuffManager::Propolis() {}
void BuffDebuffManager::CheckAthenaShieldEffect() {}
void BuffDebuffManager::PoisonBead(Vec2) {}
void BuffDebuffManager::ValhallaFlag(Character&) {}
void BuffDebuffManager::Reflux(Character&) {}
void BuffDebuffManager::BindingHeart() {}
void BuffDebuffManager::SisyphusStone(Character&) {}
void BuffDebuffManager::FireDebuffAttack(Character&, int, int, float) {}
void BuffDebuffManager::RegeneratorActive() {}
void BuffDebuffManager::Execution() {}
void BuffDebuffManager::JavelinSpear() {}
void BuffDebuffManager::JavelinBombSpear() {}
void BuffDebuffManager::GoldDrop(const NodeRef&, AlterType) {}
void BuffDebuffManager::EnergyCell(Character&) {}
void BuffDebuffManager::PocketOn() {}
void BuffDebuffManager::DeliveryServices() {}
Routine BuffDebuffManager::Static(Ref<Enemy>) { co_return; }
