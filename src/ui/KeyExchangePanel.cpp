#include "ui/KeyExchangePanel.h"

#include "data/ItemTypes.h"
#include "meta/Buy.h"
#include "meta/InventoryManager.h"
#include "ui/PriceTag.h"
#include "world/SoundManager.h"

COMPONENT(KeyExchangePanel);

using enum InventoryItemType;

static const Price price{.items = {{SilverKey, 5}}};

void KeyExchangePanel::Refresh() { ShowReach(*answer, IsWithinReach(price)); }

void KeyExchangePanel::KeyExchange() {
    auto give = [] { services.Inventory->AddItem(GoldKey, 1); };
    if (!IsShown(busy) && Buy(price, give)) Celebrate(services.Sound->knightSFX);
}
