#include <ranges>

#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/DamageMeter.h"
#include "world/ObjectPoolManager.h"

// Whoever hurts a monster lowers its HP or shield. Here that becomes damage: with what the hero's blessings make of it,
// the number that rises, and what others feel of it.

static int Share(float rate, int damage) { return MyMath::CeilToInt(rate * static_cast<float>(damage)); }

void Enemy::RecordTrainingDummyDamage(int damage) {
    if (auto meter = damage > 0 && IsTrainingDummy() ? Beside<DamageMeter>() : nullptr) meter->Record(damage);
}

int Enemy::Shape(int damage, DamageTarget& number, bool isShield) {
    const BuffDebuffManager& buffs = *services.Buffs;
    if (!isShield && buffs.Has(AlterType::FrenzyOrb) && buffs.OrbFrenzyDamageText) number = DamageTarget::playerBackHit;
    const float more = isShield ? 0 : Frailty();
    damage = IsBackAttacked ? MyMath::CeilToInt(1.5f * static_cast<float>(damage) + more) : damage + static_cast<int>(more);
    if (IsBackAttacked) number = DamageTarget::playerBackHit;
    services.Game->CurPlayer()->thisPlayerAttack->ShapeDamage(damage, number);
    if (buffs.Has(SynergyType::Champion)) damage += Share(0.3f, damage);
    else if (buffs.Has(AlterType::BossDamagePlus)) damage += CountsAsBoss() ? Share(0.3f, damage) : -Share(0.3f, damage);
    else if (buffs.Has(AlterType::NormalDamagePlus)) damage += CountsAsBoss() ? -Share(0.1f, damage) : Share(0.3f, damage);
    else if (isShield && buffs.Has(AlterType::FrenzyOrb) && !buffs.IsOrbFrenzyFirstAttack) number = buffs.OrbFrenzyDamageText ? DamageTarget::enemy : DamageTarget::playerBackHit;
    if (SplitsHarm() && buffs.Has(AlterType::JointResponsibility)) {
        const Map& room = *services.Grid->curMap;
        const auto all = static_cast<int>(room.enemyList.size() + room.ghostList.size());
        damage = std::max(MyMath::CeilToInt(static_cast<float>(damage) / static_cast<float>(std::max(all, 1))), 1);
    }
    return damage;
}

// The pool may stand below 0 for the rest of the blow; whoever strikes sets it to 0.
void Enemy::Take(int& pool, int value, bool isShield) {
    const bool isBarred = abyssBarrior && abyssBarrior->ActiveSelf();
    if (value >= pool) {
        if (value == pool && services.Buffs->ContractOn) {
            ShowNumber(*this, 0, DamageTarget::enemy);
        } else {
            if (!isShield) HPWillBe(value, DamageTarget::enemy);
            pool = value;
        }
    } else if (IsDrop) {
        if (pool <= 0) return;  // it has died of it already
        ShowNumber(*this, pool, DamageTarget::enemy);
        if (!isShield) HPWillBe(0, DamageTarget::enemy);
        pool = 0;
        HPReduce();
    } else if (isBarred && (services.Game->selectedPlayerType != PlayerType::Dwarf || enemyType == MonsterType::GoldenGhoul)) {
        abyssBarrior->SetActive(false);
        services.ObjectPools->PopFromPool(Particles::PerfectShield, ThisObject().Position());
    } else {
        if (isBarred) abyssBarrior->SetActive(false);
        DamageTarget number = DamageTarget::enemy;
        const int damage = Shape(pool - value, number, isShield);
        if (damage >= 1) ShowNumber(*this, damage, number);
        if (SharesHarm() && (services.Buffs->Has(AlterType::VoodooDoll) || services.Buffs->Has(SynergyType::PlagueBead))) SpreadToLikes(damage);
        if (SharesHarm() && services.Buffs->Has(AlterType::JointResponsibility)) ShareWithAll(damage);
        RecordTrainingDummyDamage(damage);
        if (!isShield) HPWillBe(pool - damage, number);
        const bool hadSome = pool > 0;
        pool = IsTrainingDummy() && !isShield ? MaxHP : pool - damage;
        if (hadSome) HPReduce();
    }
    HPChange();
}

void Enemy::HP(int value) { if (services.Game->FloorStart() && !IsUntouchable()) Take(hp, value, false); }
void Enemy::Shield(int value) { if (services.Game->FloorStart() && !IsUntouchable()) Take(shield, value, true); }

void Enemy::SetHP(int value) {
    if (!IsTrainingDummy()) return Character::SetHP(value);
    if (value > 0) RecordTrainingDummyDamage(hp - value);
    hp = MaxHP;
    HPChange();
}

void Enemy::SetShield(int value) {
    const int before = shield;
    Character::SetShield(value);
    RecordTrainingDummyDamage(before - shield);
}

void Enemy::ApplyDirectHealthDamage(int damage) {
    if (damage < 1) return;
    if (IsTrainingDummy()) SetHP(hp - damage);
    else SetHP(std::max(hp - damage, 0));
}

void Enemy::HPCheck() { if (ExistHP()) EnemyHPSetting(); }

// ---- What others feel of it ----

// Passed-on damage is not shaped again, and spreads no further. False: there was nothing to take.
static bool Feel(Enemy& other, int damage) {
    if (other.Shield() >= 1) other.SetShield(other.Shield() - damage);
    else if (other.HP() >= 1) other.ApplyDirectHealthDamage(damage);
    else return false;
    if (damage > 0) ShowNumber(other, damage, DamageTarget::enemy);
    other.HPReduce();
    other.HPChange();
    return true;
}

void Enemy::SpreadToLikes(int damage) {
    const BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    const bool isPlague = buffs.Has(SynergyType::PlagueBead) && Chance(data.plagueBeadPosionRate);
    const int share = Share(data.voodooAttackRate, damage);
    const Map& room = *services.Grid->curMap;
    const std::vector<Ref<Enemy>> likes = ThisObject().tag == "GhostEnemy" ? room.ghostList : room.enemyList;  // some may leave it
    for (auto& other : std::views::reverse(likes)) {
        if (!other || other == Ref(this) || other->enemyType != enemyType) continue;
        Feel(*other, share);
        if (isPlague && other && other->ExistHP() && !other->poisonBead.IsRunning())
            other->poisonBead = other->Start(other->Poison(Share(data.poisonBeadDamageRate, damage), 1));
    }
}

void Enemy::ShareWithAll(int damage) {
    const Map& room = *services.Grid->curMap;
    for (auto& list : {room.enemyList, room.ghostList})
        for (auto& other : std::views::reverse(list))
            if (other && other != Ref(this)) Feel(*other, damage);
}
