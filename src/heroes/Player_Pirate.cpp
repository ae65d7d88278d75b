#include "heroes/Player_Pirate.h"

#include "characters/Projectile.h"
#include "enemies/Enemy.h"

COMPONENT(Player_Pirate);

void Player_Pirate::ShotHurts(Projectile& shot, Enemy& enemy) {
    const Projectiles kind = shot.projectilesType;
    if (kind != OfSkin(SkillProjectilesType) && kind != OfSkin(ShellFragmentsProjectilesType)) return;
    if (std::ranges::find(scarEnemyList, Ref(&enemy)) == scarEnemyList.end()) scarEnemyList.push_back(&enemy);
    if (enemy.scar) enemy.scar->SetActive(true);
}
