#include <fmt/format.h>

#include "flow/GameManager.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "meta/RewardOfferGrants.h"
#include "meta/RewardOfferManager.h"

constexpr int pricePerPiece = 250;           // gold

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

bool PlayerSelect::TakesPieces(PlayerType hero) { return Infomation::IsOpen(hero) && Infomation::playerLevel[hero] < Infomation::maxLevel; }

int PlayerSelect::MissingPieces(PlayerType hero) {
    const int level = Infomation::playerLevel[hero];
    return level < Infomation::maxLevel ? std::max(0, Infomation::playerMaxPiece[level] - Infomation::playerPiece[hero]) : 0;
}

Price PlayerSelect::expBuyLevelPrice(PlayerType hero) { return {.gold = MissingPieces(hero) * pricePerPiece}; }

std::string PlayerSelect::GiftOf(PlayerType hero, int level) {
    const int beyond = level - Infomation::maxLevel;
    if (beyond > 0 && (hero != PlayerType::Poor || beyond == Infomation::maxPlusLevel)) return fmt::format("PlusLevel{}_Info", beyond);
    return fmt::format("{}_Level{}Info", Name(hero), beyond > 0 ? 1 : level);  // the poor one has no talents: nothing, again
}

// ---- What he can have for the hero he looks at ----

bool PlayerSelect::MayGrow() const {
    return !isGacha() && TakesPieces(tempSelectPlayerType) && MaySpend();
}

// Unlike those of a summon, these count for the achievement.
HeroGain PlayerSelect::GivePieces(int count) {
    const PlayerType hero = tempSelectPlayerType;
    const HeroGain gain{hero, HeroGain::Pieces, Infomation::playerLevel[hero], Infomation::playerPiece[hero]};
    if (AddPieces(hero, count)) services.Achievements->AchieveCountAdd(Achieve::CharacterMaxLevelCount, 1);
    return gain;
}

void PlayerSelect::PlayerPurchaseExp() {
    HeroGain gain;
    if (MayGrow() && Buy({.gold = gachaData().expBuyPrices}, [&] { gain = GivePieces(piecesForGold); })) Show(gain);
}

void PlayerSelect::PlayerPurchaseExpLevel() {
    HeroGain gain;
    if (MayGrow() && Buy(expBuyLevelPrice(tempSelectPlayerType), [&] { gain = GivePieces(MissingPieces(tempSelectPlayerType)); })) Show(gain);
}

void PlayerSelect::PlayerPurchaseExpAD() {
    if (!services.RewardOffers->Problem(RewardOfferType::GetExp) && MayGrow()) RewardOfferGrants::GetExpReward();
}

void PlayerSelect::PlayerPurchaseExpReward() {
    HeroGain gain;
    if (MayGrow() && services.RewardOffers->Give(RewardOfferType::GetExp, [&] { gain = GivePieces(piecesOfOffer); })) Show(gain);
}
