#include "heroes/Player_Gunner.h"

#include "characters/Projectile.h"

COMPONENT(Player_Gunner);
COMPONENT(Player_Gunner_Attack);

bool Player_Gunner_Attack::IsPlainShot(const Projectile& shot) const { return shot.projectilesType == hero->OfSkin(hero->AttackProjectilesType); }
