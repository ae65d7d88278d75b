#include "ui/KeyExchangePanel.h"

#include "data/ItemTypes.h"
#include "meta/Buy.h"
#include "meta/InventoryManager.h"
#include "world/SoundManager.h"

COMPONENT(KeyExchangePanel);

using enum InventoryItemType;

void KeyExchangePanel::KeyExchange() {
    auto give = [] { services.Inventory->AddItem(GoldKey, 1); };
    if (!IsShown(busy) && Buy({.items = {{SilverKey, 5}}}, give)) Celebrate(services.Sound->knightSFX);
}
