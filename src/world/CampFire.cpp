#include "world/CampFire.h"

#include "engine/Animator.h"

COMPONENT(CampFire);

void CampFire::FireOn(bool) { if (auto animator = ThisObject().FindBelow<Animator>()) animator->SetBool("On", true); }
void CampFire::ResetFire() { if (auto animator = ThisObject().FindBelow<Animator>()) animator->SetBool("On", false); }
