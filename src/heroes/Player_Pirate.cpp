#include "heroes/Player_Pirate.h"

#include "characters/Projectile.h"
#include "enemies/Enemy.h"

COMPONENT(Player_Pirate);
COMPONENT(Player_Pirate_Attack);

void Player_Pirate_Attack::ShotHurts(Projectile& shot, Enemy& enemy) {
    const Projectiles kind = shot.projectilesType;
    if (kind != hero->OfSkin(hero->SkillProjectilesType) && kind != hero->OfSkin(hero->ShellFragmentsProjectilesType)) return;
    if (std::ranges::find(scarEnemyList, Ref(&enemy)) == scarEnemyList.end()) scarEnemyList.push_back(&enemy);
    if (enemy.scar) enemy.scar->SetActive(true);
}
