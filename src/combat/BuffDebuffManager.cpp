#include "combat/BuffDebuffManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/BuffData.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"

COMPONENT(BuffDebuffManager);

const BuffData& BuffDebuffManager::Data() const { return RecordOf<BuffData>(); }

// ---- Values whose change has a rule of its own ----

void BuffDebuffManager::AnvilPlusAttack(int value) { BuffStateContainer::AnvilPlusAttack = std::min(value, 20); }
void BuffDebuffManager::HolyWaterPlusAttack(int value) { BuffStateContainer::HolyWaterPlusAttack = std::clamp(value, 0, 20); }

void BuffDebuffManager::PlusMaxHP(int value) {
    BuffStateContainer::PlusMaxHP = value;
    if (curPlayer) curPlayer->HPChange();
}

void BuffDebuffManager::CreditCardDamage(int value) {
    BuffStateContainer::CreditCardDamage = services.Arcade && services.Arcade->IsRageMode ? 99999 : value;
    CreditCardDamageChange();
}

// STAND-IN: the gauge is not drawn.
void BuffDebuffManager::ShashlikCount(int value) { BuffStateContainer::ShashlikCount = value; }

bool BuffDebuffManager::RecordNatureForceFood() {
    if (!IsNatureForce || ++NatureForceCount < 2) return false;
    NatureForceCount -= 2;
    NatureForcePlusAttack += Data().natureForceAttackPlus;
    return true;
}

float BuffDebuffManager::ActiveRegeneratorShieldRate() const { return IsRegenerator ? static_cast<float>(RegeneratorShieldRate) : 0; }
float BuffDebuffManager::ActiveBarrierShieldRate() const { return IsBarrier ? BarrierShieldRate : 0; }

int BuffDebuffManager::GetAttackDamage() const {
    const BuffData& data = Data();
    auto forSteps = [](bool isHeld, int steps, int each, int attack) { return isHeld && each > 0 ? steps / each * attack : 0; };
    return forSteps(IsDecimal, DecimalStepCount, data.decimalStepCount, data.decimalAttackBuff) +
           forSteps(IsBinary, BinaryStepCount, data.binaryStepCount, data.binaryAttackBuff) + PlusAttackDamage + DicePlusAttack +
           (IsAnvil ? AnvilPlusAttack() : 0) + (IsHeater ? HeaterPlusAttack : 0) + (IsSunflower ? SunflowerPlusAttack : 0) +
           HolyWaterPlusAttack() + ObsessionPlusDamage + (IsGlassBook ? GlassBookPlusAttack : 0) +
           (IsNatureForce ? NatureForcePlusAttack : 0) + DevilPledgePlusAttack + BrokenHourglassDamage;
}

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

// ---- Hooks ----
// STAND-IN: no blessing answers yet.
void BuffDebuffManager::PlayerAttack(Character&, bool, Direction) {}
void BuffDebuffManager::PlayerMove() {}
void BuffDebuffManager::EnemyAttack(Enemy&) {}
void BuffDebuffManager::EnemyDie(Enemy&) {}
void BuffDebuffManager::ChangeMap() {}
void BuffDebuffManager::PrepareForMapUnload() {}
void BuffDebuffManager::MapChangeInit() {}
void BuffDebuffManager::RestorePersistentEffectsAfterMapLoad() {}
void BuffDebuffManager::ReleaseMapState(Map&) {}
void BuffDebuffManager::ClearBuffDebuff() {}

// ---- Blessings ----
// STAND-IN: none can be gained yet. One that is spent no longer counts as held.
bool BuffDebuffManager::AlterCheck(AlterType) { return false; }
void BuffDebuffManager::AlterOn(AlterType, int) {}
void BuffDebuffManager::AlterOff(int, bool) {}
void BuffDebuffManager::AlterOff(AlterType alterType, bool) {
    if (alterType == AlterType::Charm) IsCharm = false;
    if (alterType == AlterType::Halo) IsHalo = false;
    if (alterType == AlterType::CreditCard) IsCreditCard = false;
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
Routine BuffDebuffManager::Static(Ref<Boss_Ghost_Core>) { co_return; }
