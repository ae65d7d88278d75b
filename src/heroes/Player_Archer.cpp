#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "characters/Hits.h"
#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Shots.h"
#include "data/BuffData.h"
#include "framework/MyMath.h"
#include "world/SoundManager.h"

namespace {

class Player_Archer : public Player {
public:
    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Arrow});      // by skin
    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_MagicArrow});
    FIELD(int, AttackProjectilesSpeed, 10);  // cells per second
    FIELD(int, SkillProjectilesSpeed, 10);
    FIELD(int, SkillProjectilesCount, 5);    // each such shot crosses the room
    FIELD(bool, isFanned, false);            // two more fly beside it
    FIELD(bool, hasNova, false);             // it bursts where it hits
    FIELD(float, pierceRate, 0);             // percent, to fly on through a foe
};

class Player_Archer_Attack : public AttackOf<Player_Archer> {
public:
    void OnFire(Ref<Character>) override;
    bool Shoots() const override { return true; }
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    bool ShotPierces(const Projectile&) const override { return Chance(hero->pierceRate); }
    bool IsPlainShot(const Projectile& shot) const override { return shot.projectilesType == hero->OfSkin(hero->AttackProjectilesType); }

private:
    void ShootPlainly();
    void ShootAcross();
};

COMPONENT(Player_Archer);
COMPONENT(Player_Archer_Attack);

}  // namespace

void Player_Archer_Attack::OnFire(Ref<Character>) {
    const int shots = hero->tokens->Count() + 1;   // since the last one that crossed the room
    const bool isLast = shots >= hero->SkillProjectilesCount;
    hero->tokens->Count(isLast ? 0 : shots);
    if (isLast) ShootAcross();
    else ShootPlainly();
}

void Player_Archer_Attack::ShootPlainly() {
    Shoot(hero->OfSkin(hero->AttackProjectilesType), hero->ThisNode, hero->Direction(),
          {.damage = hero->GetDamage() + FrenzyOrb(), .speed = hero->AttackProjectilesSpeed, .accuracy = hero->Accuracy,
           .distance = static_cast<float>(hero->AttackDistance), .isOwn = true});
    EndBlow();
}

void Player_Archer_Attack::ShootAcross() {
    using enum Direction;
    constexpr std::pair<Direction, Direction> beside[] = {{UpRight, UpLeft}, {DownLeft, DownRight}, {DownLeft, UpLeft}, {UpRight, DownRight}};
    const auto& [one, other] = beside[Int(hero->Direction())];
    std::vector<Direction> ways{hero->Direction()};
    if (hero->isFanned) ways.insert(ways.end(), {one, other});

    services.Sound->PlayOneShotSFX(services.Sound->playerSkill, hero->playerType);
    for (Direction way : ways)
        Shoot(hero->OfSkin(hero->SkillProjectilesType), hero->ThisNode, way,
              {.damage = MyMath::CeilToInt(hero->skillDamageRate * static_cast<float>(hero->GetDamage())),
               .speed = hero->SkillProjectilesSpeed, .accuracy = hero->Accuracy, .isOwn = true});
    EndBlow();
    ThrowSpear();
}

void Player_Archer_Attack::ShotMeets(Projectile& shot, Enemy&, const NodeRef& place) {
    if (!hero->hasNova || shot.projectilesType != hero->OfSkin(hero->SkillProjectilesType)) return;
    services.Buffs->Nova(place, MyMath::CeilToInt(services.Buffs->Data().novaDamageRate * static_cast<float>(shot.damage)));
}
