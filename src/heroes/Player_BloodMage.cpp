#include "heroes/Player_BloodMage.h"

#include "data/Infomation.h"

COMPONENT(Player_BloodMage);

void Player_BloodMage::StepStarts() {
    if (services.Progression->playerSkin[playerType] != 1) return;
    const int offset = Direction() == ::Direction::Up ? 2 : 0;
    for (auto& sprite : skin0SpriteLayerSorts) sprite->sortingOrder = DepthAt(static_cast<float>(ThisNode->y)) + offset;
}
