#include "heroes/Player_Gunner.h"

#include "characters/Projectile.h"

COMPONENT(Player_Gunner);

bool Player_Gunner::IsPlainShot(const Projectile& shot) const { return shot.projectilesType == OfSkin(AttackProjectilesType); }
