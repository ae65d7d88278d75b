#include "heroes/Player_SwordMan.h"

COMPONENT(Player_SwordMan);
COMPONENT(Player_SwordMan_Attack);

void Player_SwordMan_Attack::SkillAttack(Character& target) {
    if (hero->Level() == 5) SkillNova(target, hero->skillDamageRate);
    HeroAttack::SkillAttack(target);
}
