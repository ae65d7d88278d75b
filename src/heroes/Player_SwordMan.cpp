#include "heroes/Player_SwordMan.h"

#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "framework/MyMath.h"

COMPONENT(Player_SwordMan);
COMPONENT(Player_SwordMan_Attack);

void Player_SwordMan_Attack::SkillAttack(Character& target) {
    if (hero->Level() == 5) {
        const float damage = hero->skillDamageRate * static_cast<float>(hero->GetDamage());
        const NodeRef place = target.ThisNode;  // the nova can push or kill the target
        services.Buffs->Nova(place, MyMath::CeilToInt(damage * services.Buffs->Data().novaDamageRate));
    }
    HeroAttack::SkillAttack(target);
}
