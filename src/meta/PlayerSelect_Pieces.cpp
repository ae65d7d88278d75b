#include "data/Infomation.h"
#include "meta/PlayerSelect.h"

constexpr int pricePerPiece = 250;  // gold

bool PlayerSelect::AddPieces(PlayerType hero, int count) {
    int level = Infomation::playerLevel[hero], pieces = Infomation::playerPiece[hero] + count;
    if (level >= Infomation::maxLevel) return false;
    while (level < Infomation::maxLevel && pieces >= Infomation::playerMaxPiece[level]) pieces -= Infomation::playerMaxPiece[level++];
    const bool isLast = level == Infomation::maxLevel;
    Infomation::playerLevel[hero] = level;
    Infomation::playerPiece[hero] = isLast ? Infomation::playerMaxPiece[level - 1] : pieces;
    if (isLast && hero == PlayerType::Poor) {  // who has got so far is no longer poor
        services.Progression->SkinUnlock(hero, 1);
        Infomation::playerSkin[hero] = 1;
    }
    return isLast;
}

int PlayerSelect::expBuyLevelPrice(PlayerType hero) {
    const int level = Infomation::playerLevel[hero];
    return level < Infomation::maxLevel ? std::max(0, Infomation::playerMaxPiece[level] - Infomation::playerPiece[hero]) * pricePerPiece : 0;
}
