#include "heroes/Player_Dancer.h"

#include "characters/Projectile.h"
#include "enemies/Enemy.h"

COMPONENT(Player_Dancer);
COMPONENT(Player_Dancer_Attack);

void Player_Dancer::ShotHurts(Projectile& shot, Enemy& enemy) {
    auto attack = shot.playerAttack.As<Player_Dancer_Attack>();
    if (!attack || shot.projectilesType != Projectiles::Projectile_Fan || enemy.enemyType == MonsterType::GhostKing) return;
    attack->FindFanTarget(enemy, 0);
    if (dancerLv5Passive) attack->DancerLevel5Attack(enemy, 0);
}
