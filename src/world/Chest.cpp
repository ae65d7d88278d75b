#include "world/Chest.h"

#include "meta/TreasureManager.h"

COMPONENT(Chest);

void Chest::ChestSetting() {
    const int level = TreasureManager::ChestLevel();
    picture->sprite = looks.at(level >= 7 ? 4 : static_cast<std::size_t>(std::max(level, 0) / 2));
}
