#include "ui/CostumePanel.h"

#include "data/HeroPolicies.h"
#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/PlayerProgressData.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/ValueText.h"

COMPONENT(CostumePanel);

void CostumePanel::Refresh() {
    const Infomation& profile = *services.Progression;
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    const int shown = services.PlayerSelection->tempSelectPlayerSkin, worn = Infomation::playerSkin[hero];
    const auto& all = profile.ProgressData(hero).skinDatas;
    const Color light = Infomation::IsOpen(hero) ? white : unknown;
    Show(*above, PortraitOf(hero, shown));
    above->colour = light;
    Show(*title, all.at(static_cast<std::size_t>(shown)).name);
    Show(*subtitle, PlayerSelect::SubtitleOf(hero, shown));
    for (int skin = 0; skin < skins->ChildCount(); ++skin) {
        Object& card = skins->Child(skin);
        Show(card, skin < static_cast<int>(all.size()));
        if (!card.ActiveSelf()) continue;
        Show(*card.Find<Image>(), skin == shown ? "UI_CardSelected" : "UI_Card");
        Show(*card.Child("Icon")->Find<Image>(), PortraitOf(hero, skin));
        card.Child("Icon")->Find<Image>()->colour = light;
        Show(*card.Child("Worn"), skin == worn);
        const auto cost = PlayerSelect::SkinPrice(hero, skin);
        Show(*card.Child("Price"), cost && !profile.OwnsSkin(hero, skin));
        if (cost) card.Child("Price")->Find<PriceTag>()->Show(*cost);
    }

    const bool isOpen = Infomation::IsOpen(hero), isHis = profile.OwnsSkin(hero, shown);
    const auto cost = PlayerSelect::SkinPrice(hero, shown);
    const bool isSold = isOpen && !isHis && cost, isReady = isOpen && isHis && shown != worn;
    Show(buy->ThisObject(), isSold);
    Show(wear->ThisObject(), isReady);
    Show(why->ThisObject(), !isSold && !isReady);
    Show(*why, !isOpen ? "Unacquired" : isHis ? "Worn" : "SkinOfLastLevel");
    if (!cost) return;
    price->Show(*cost);
    ShowReach(*buy, IsWithinReach(*cost));
    const InventoryItemType token = cost->items[0].first;
    Show(*coin, PictureOf(token));
    purse->of = ShownValue::Find(Name(token));
}

void CostumePanel::OnDisabled() {
    Popup::OnDisabled();
    if (const auto roster = services.PlayerSelection) roster->SelectPlayer(roster->tempSelectPlayerType);
}

void CostumePanel::Look(int skin) {
    services.PlayerSelection->SkinSelect(skin);
    Refresh();
}
