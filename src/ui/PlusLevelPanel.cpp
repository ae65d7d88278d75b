#include "ui/PlusLevelPanel.h"

#include "data/HeroPolicies.h"
#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/ValueText.h"

COMPONENT(PlusLevelPanel);

static void ShowNeed(const Object& card, const std::string& picture, std::string_view value, int needed) {
    Show(*card.Child("Icon")->Find<Image>(), picture);
    ValueText& count = *card.Child("Count")->Find<ValueText>();
    count.of = ShownValue::Find(value);
    count.needed = needed;
}

void PlusLevelPanel::Refresh() {
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    const Price* price = PlayerSelect::PlusLevelPrice(hero);
    if (!price) return;  // he has done it: the window goes as it is
    Show(*above, PortraitOf(hero, Infomation::playerSkin[hero]));
    Show(*opens, PlayerSelect::GiftOf(hero, Infomation::maxLevel + Infomation::playerPlusLevel[hero] + 1));
    ShowReach(*answer, IsWithinReach(*price));
    int shown = 0;
    for (auto [item, count] : price->items) ShowNeed(materials->Child(shown++), PictureOf(item), Name(item), count);
    if (price->gold > 0) ShowNeed(materials->Child(shown), "UI_Coin", "Gold", price->gold);
}

void PlusLevelPanel::PlusLevelUp() {
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    services.PlayerSelection->PlusLevelUp();
    if (!PlayerSelect::IsPlusLevelDue(hero)) Close();
}
