#include "combat/BuffDebuffManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "enemies/MonsterTraits.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "heroes/SecondShadow.h"
#include "world/ObjectPoolManager.h"

COMPONENT(BuffDebuffManager);

BuffDebuffManager::BuffDebuffManager() : HeldBlessings(static_cast<Component&>(*this)) {}

// ---- Values whose change has a rule of its own ----

void BuffDebuffManager::PlusMaxHP(int value) {
    run.earned.PlusMaxHP += value - PlusMaxHP();
    Recount();
    if (curPlayer) curPlayer->HPChange();
}

int BuffDebuffManager::CreditCardDamage() const { return Gathered(AlterType::CreditCard); }
void BuffDebuffManager::CreditCardDamage(int value) {
    run.gathered[AlterType::CreditCard] = services.Arcade->PlaysRage() && value > 0 ? ArcadeManager::rageDamage : value;
    CreditCardDamageChange();
}

int BuffDebuffManager::ShashlikCount() const { return Gathered(SynergyType::Shashlik); }
void BuffDebuffManager::ShashlikCount(int value) { run.gathered[SynergyType::Shashlik] = value; }

bool BuffDebuffManager::RecordNatureForceFood() {
    const bool isSecond = Has(AlterType::NatureForce) && ++run.gathered[AlterType::NatureForce] % 2 == 0;
    Recount();
    return isSecond;
}

bool BuffDebuffManager::IsExecutionTarget(const Enemy& enemy) {
    return !enemy.isBoss && !enemy.IsSafeFromEffects() && !enemy.IsDead && enemy.HP() >= 1 && TraitsOf(enemy.enemyType).isFellable;
}

// ---- Small effects ----

void BuffDebuffManager::Reflect(Character& character, int damage) {
    services.ObjectPools->PopFromPool(Particles::Reflect, services.Game->CurPlayer()->ThisObject().Position());
    HurtByEffect(character, damage);
}

void BuffDebuffManager::DefencedAttack(Character& enemy, float damage, float damageRate) {
    HurtByEffect(enemy, MyMath::CeilToInt(damage * damageRate));
}

// ---- Rooms ----

void BuffDebuffManager::PrepareForMapUnload() {
    LeaveRoom(false);
    if (SecondShadow) services.ObjectPools->PushToPool(&SecondShadow->ThisObject());
}
void BuffDebuffManager::MapChangeInit() {
    LeaveRoom(true);
    run.rooms[services.Grid->curMap].maidasGold = 0;  // a wave of the arcade begins in the room of the last one
    if (curPlayer) curPlayer->Reveal();
    Follow();
}
void BuffDebuffManager::RestorePersistentEffectsAfterMapLoad() {
    Follow();
    RenewOffers();  // he has been elsewhere
}

// ---- What lasts on a body is the body's own ----

void BuffDebuffManager::Stun(Character& character, float seconds) { character.Daze(seconds); }
void BuffDebuffManager::Stoned(Character& character, float seconds) { character.Petrify(seconds); }
void BuffDebuffManager::FireDebuffAttack(Character& character, int damage, int ticks, float chance) { character.Burn(damage, ticks, chance); }
