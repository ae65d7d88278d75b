#include "heroes/Player_Dancer.h"

#include "characters/Projectile.h"
#include "enemies/Enemy.h"

COMPONENT(Player_Dancer);
COMPONENT(Player_Dancer_Attack);

void Player_Dancer_Attack::ShotHurts(Projectile& shot, Enemy& enemy) {
    if (shot.projectilesType != Projectiles::Projectile_Fan || enemy.enemyType == MonsterType::GhostKing) return;
    FindFanTarget(enemy, 0);
    if (hero->dancerLv5Passive) DancerLevel5Attack(enemy, 0);
}
