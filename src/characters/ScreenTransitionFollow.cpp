#include "characters/ScreenTransitionFollow.h"

#include "characters/Player.h"
#include "flow/GameManager.h"

COMPONENT(ScreenTransitionFollow);

void ScreenTransitionFollow::PositionSetting() {
    Ref<Player> hero = services.Game->CurPlayer();
    if (hero && hero->ThisNode) ThisObject().Position(hero->ThisNode->position + offset);
}
