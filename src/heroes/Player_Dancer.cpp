#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "data/MonsterTypes.h"
#include "enemies/Enemy.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

constexpr float flight = 0.5f;                        // s, of a fan

class Player_Dancer : public Player {
public:
    Player_Dancer() { skillDamageRate = 0.5f; }

    FIELD(float, skillLv3DamageRate, 0.25f);         // of the second fan in a chain, and those after it
    FIELD(int, dancerFanCount, 1);                   // in a chain
    FIELD(bool, dancerLv3Passive, false);            // whom a fan hits, the next one leaves
    FIELD(bool, dancerLv5Passive, false);            // another one follows to the same foe
    FIELD(float, dancerLv5PassiveRate, 50);          // percent, after a blow; always after a fan
    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_Fan});  // by skin
    FIELD(std::vector<Particles>, PassiveFanType, {Particles::DancerPassiveFan});
    FIELD(int, attackProjectilesSpeed, 3);           // cells per second, of the skill's
};

// Each of her blows throws a fan at the next foe nearby.
class Player_Dancer_Attack : public AttackOf<Player_Dancer> {
public:
    void Attack(Character& target, int damage) override;
    void SkillAttack(Character&) override;
    void ShotHurts(Projectile& shot, Enemy& enemy) override;

protected:
    void CastSkill() override { Target = hero; }     // she needs nobody ahead

private:
    void FindFanTarget(const NodeRef& struck, int thrown);  // the next fan of a chain, which has had so many
    Routine ThrowFan(Vec2 from, Lease<Enemy> foe, int number);
    Routine ThrowAgain(Lease<Enemy> foe);
    static bool CanStrike(const Lease<Enemy>& foe);
    void StrikeWithFan(Enemy& foe, int damage);
    int Damage(const Enemy& foe, float rate) const { return services.Buffs->Share(rate) + BookBonus(foe); }
};

COMPONENT(Player_Dancer);
COMPONENT(Player_Dancer_Attack);

}  // namespace

void Player_Dancer_Attack::Attack(Character& target, int damage) {
    const NodeRef struck = target.ThisNode;
    const Lease<Enemy> foe = *target.thisEnemy;
    HeroAttack::Attack(target, damage);
    FindFanTarget(struck, 0);
    if (hero->dancerLv5Passive && Chance(hero->dancerLv5PassiveRate)) Start(ThrowAgain(foe));
}

// ---- Fans that fly after a foe ----

void Player_Dancer_Attack::FindFanTarget(const NodeRef& struck, int thrown) {
    if (thrown >= hero->dancerFanCount || !struck) return;
    if (const Ref<Enemy> next = NearestBySteps(struck)) Start(ThrowFan(struck->position, *next, thrown + 1));
}

Routine Player_Dancer_Attack::ThrowFan(Vec2 from, Lease<Enemy> foe, int number) {
    const int damage = Damage(*foe, number == 1 ? hero->skillDamageRate : hero->skillLv3DamageRate);
    co_await Fly(hero->OfSkin(hero->PassiveFanType), from, *foe, flight);
    if (!CanStrike(foe)) co_return;
    const NodeRef struck = foe->ThisNode;
    StrikeWithFan(*foe, damage);
    if (hero->dancerLv3Passive) FindFanTarget(struck, number);
    if (hero->dancerLv5Passive) co_await ThrowAgain(foe);
}

Routine Player_Dancer_Attack::ThrowAgain(Lease<Enemy> foe) {
    co_await Seconds(0.3);
    if (!foe || !foe->ExistHP()) co_return;
    const int damage = Damage(*foe, hero->skillDamageRate);
    co_await Fly(hero->OfSkin(hero->PassiveFanType), hero->ThisObject().Position(), *foe, flight);
    if (CanStrike(foe)) StrikeWithFan(*foe, damage);
}

// It flew for a while.
bool Player_Dancer_Attack::CanStrike(const Lease<Enemy>& foe) { return foe && FeelsEffects(*foe); }

void Player_Dancer_Attack::StrikeWithFan(Enemy& foe, int damage) {
    const NodeRef cell = foe.ThisNode;
    const Vec2 place = foe.ThisObject().Position();
    const Lease<Enemy> struck = foe;
    HurtByEffect(foe, damage);
    if (!foe.ExistHP()) KillEffects(cell, place);
    services.ObjectPools->PopFromPool(hitMark, place);
    if (struck) services.Buffs->PlayerAttack(foe, false, hero->Direction());
    services.Sound->PlayOneShotSFX(services.Sound->playerHit, hero->playerType);
}

// ---- Two that fly to the corners ahead of her ----

void Player_Dancer_Attack::SkillAttack(Character&) {
    constexpr std::pair<float, float> turns[] = {{45, 315}, {135, 225}, {45, 135}, {225, 315}};
    const auto& [one, other] = turns[Int(hero->Direction())];
    for (float turn : {one, other})
        Shoot(hero->OfSkin(hero->SkillProjectilesType), hero->ThisNode, Direction::Up,
              {.damage = services.Buffs->Share(hero->skillDamageRate), .speed = hero->attackProjectilesSpeed, .turn = turn});
    EndBlow();
}

void Player_Dancer_Attack::ShotHurts(Projectile& shot, Enemy& enemy) {
    if (shot.projectilesType != hero->OfSkin(hero->SkillProjectilesType) || enemy.enemyType == MonsterType::GhostKing) return;
    FindFanTarget(enemy.ThisNode, 0);
    if (hero->dancerLv5Passive) Start(ThrowAgain(enemy));
}
