#include "data/Infomation.h"
#include "meta/PlayerSelect.h"

template <class Group>
static std::vector<PlayerType> Summonable() {
    std::vector<PlayerType> heroes;
    for (Group kind : Kinds<Group>())
        if (const PlayerType hero = *Same<PlayerType>(kind); Infomation::playerUnlock[hero] == 0 || Infomation::playerLevel[hero] < Infomation::maxLevel)
            heroes.push_back(hero);
    return heroes;
}

std::vector<PlayerType> PlayerSelect::gachaNormalPlayerList() { return Summonable<NormalPlayerType>(); }
std::vector<PlayerType> PlayerSelect::gachaSpecialPlayerList() { return Summonable<SpecialPlayerType>(); }

float PlayerSelect::gachaSpecialRate() {
    const auto normal = gachaNormalPlayerList().size(), special = gachaSpecialPlayerList().size();
    if (normal == 0) return special == 0 ? 0.0f : 100.0f;
    return 11.0f * static_cast<float>(special) / static_cast<float>(normal);
}
