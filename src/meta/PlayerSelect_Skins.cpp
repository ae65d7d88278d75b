#include <fmt/format.h>

#include "data/ItemTypes.h"
#include "data/PlayerProgressData.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "platform/Analytics.h"
#include "world/EventTokenManager.h"

static const PlayerSkinData& DataOf(PlayerType hero, int skin) {
    return services.Progression->ProgressData(hero).skinDatas.at(static_cast<std::size_t>(skin));
}

std::string PlayerSelect::SubtitleOf(PlayerType hero, int skin) { return hero == PlayerType::Queen ? "King_Subtitle" : DataOf(hero, skin).name + "_Subtitle"; }

void PlayerSelect::SkinSelect(int skin) {
    if (skin >= 0 && skin < static_cast<int>(services.Progression->ProgressData(tempSelectPlayerType).skinDatas.size())) tempSelectPlayerSkin = skin;
}

std::optional<Price> PlayerSelect::SkinPrice(PlayerType hero, int skin) {
    int price = DataOf(hero, skin).price;
    auto token = InventoryItemType::SkinToken;
    if (const EventTokenManager& event = *services.EventTokens; event.eventTokenEvent && event.IsEventTokenSkin(hero, skin)) {
        token = *Same<InventoryItemType>(event.eventTokenType);
        const auto priced = std::ranges::find_if(event.eventTokenSkin, [=](auto& sold) { return sold.playerType == hero && sold.tokenPrice > 0; });
        if (priced != event.eventTokenSkin.end()) price = priced->tokenPrice;  // all of a hero's cost the same then
    }
    if (price <= 0) return {};
    return Price{.items = {{token, price}}};
}

void PlayerSelect::PurchaseSkin() {
    const PlayerType hero = tempSelectPlayerType;
    const int skin = tempSelectPlayerSkin;
    const auto price = SkinPrice(hero, skin);
    if (!price || !Infomation::IsOpen(hero) || services.Progression->OwnsSkin(hero, skin) || !MaySpend()) return;
    const auto give = [=] {
        services.Progression->SkinUnlock(hero, skin);
        Infomation::playerSkin[hero] = skin;
    };
    if (!Buy(*price, give)) return;
    const auto [token, count] = price->items[0];
    services.Analytics->ItemPurchased("Skin", fmt::format("{}_{}", Name(hero), skin), 1, count, Name(token));
    WearSkin();
    Show({hero, HeroGain::Skin, Infomation::playerLevel[hero], Infomation::playerPiece[hero]});
}

void PlayerSelect::WearSkin() {
    if (Infomation::IsOpen(tempSelectPlayerType)) services.Progression->SetSkin(tempSelectPlayerType, tempSelectPlayerSkin);
}
