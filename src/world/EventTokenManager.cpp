#include "world/EventTokenManager.h"

#include "data/ItemTypes.h"
#include "meta/AchieveManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"

COMPONENT(EventTokenManager);

constexpr int tokenWorth = 50;  // gold

bool EventTokenManager::IsEventTokenSkin(PlayerType hero, int skinIndex) const {
    return std::ranges::any_of(eventTokenSkin, [&](const EventTokenSkin& skin) { return skin.playerType == hero && skin.skinIndex == skinIndex; });
}

std::optional<InventoryItemType> EventTokenManager::OldToken() const {
    for (InventoryItemType token : {InventoryItemType::FallToken, InventoryItemType::HalloweenToken, InventoryItemType::ChristmasToken}) {
        const bool isInUse = eventTokenEvent && Name(eventTokenType) == Name(token);
        if (!isInUse && services.Inventory->GetItemCount(token) > 0) return token;
    }
    return {};
}

int EventTokenManager::GoldFor(int tokens) {
    return static_cast<int>(std::min<std::int64_t>(std::int64_t{tokens} * tokenWorth, std::numeric_limits<int>::max()));
}

void EventTokenManager::ExchangeEventToken() {
    const auto token = OldToken();
    if (!token) return;
    const int count = services.Inventory->GetItemCount(*token), gold = GoldFor(count);
    Buy({.items = {{*token, count}}}, [gold] {
        services.Progression->AddGold(gold);
        services.Achievements->AchieveCountAdd(Achieve::GetGold, gold);
    });
}
