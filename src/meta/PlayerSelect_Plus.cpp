#include "characters/Player.h"
#include "data/ItemTypes.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "platform/Manager.h"

struct PlusStep { int from; Price price; };

static const PlusStep* DueStep(PlayerType hero) {
    using enum InventoryItemType;
    static const PlusStep steps[] = {
        {0, {.items = {{MonsterEssence3, 30}, {MonsterEssence4, 30}, {MonsterEssence5, 30}, {PhotonCore, 1}}}},
        {2, {.items = {{Artifact0, 3}, {Artifact1, 3}, {Artifact2, 3}, {PhotonCore, 1}}}},
        {4, {.gold = 50'000, .items = {{PhotonCore, 1}, {Chaosshard, 1}, {AbyssEye, 1}}}},
    };
    const auto step = std::ranges::find(steps, Infomation::playerPlusLevel[hero](), &PlusStep::from);
    const bool isDue = step != std::end(steps) && Infomation::IsOpen(hero) && Infomation::playerLevel[hero] == Infomation::maxLevel &&
                       Infomation::playerPlusExperience[hero] >= Infomation::playerPlusLevelNeedExp[step->from];
    return isDue ? step : nullptr;
}

const Price* PlayerSelect::PlusLevelPrice(PlayerType hero) {
    const PlusStep* step = DueStep(hero);
    return step ? &step->price : nullptr;
}

void PlayerSelect::PlusLevelUp() {
    const PlayerType hero = tempSelectPlayerType;
    const PlusStep* step = DueStep(hero);
    if (!step || !MaySpend()) return;
    const auto give = [&] {
        Infomation::playerPlusLevel[hero] = step->from + 1;
        Infomation::playerPlusExperience[hero] = 0;  // what was beyond the need is lost
    };
    if (Buy(step->price, give)) Show({hero, HeroGain::PlusLevel, Infomation::maxLevel});
}

void PlayerSelect::PlusLevelCheat() {
    Infomation::playerLevel[tempSelectPlayerType].Pretend(Infomation::maxLevel);
    Infomation::playerPlusLevel[tempSelectPlayerType].Pretend(Infomation::maxPlusLevel);
    if (tempSelectPlayerType == services.Game->selectedPlayerType) services.Game->CurPlayer()->Init();
}
