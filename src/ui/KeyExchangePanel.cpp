#include "ui/KeyExchangePanel.h"

#include "data/InventoryManager.h"
#include "meta/Buy.h"
#include "world/SoundManager.h"

COMPONENT(KeyExchangePanel);

using enum InventoryItemType;

void KeyExchangePanel::KeyExchange() {
    auto give = [] { services.Inventory->AddItem(GoldKey, 1); };
    if (!IsShown(busy) && Buy({.items = {{SilverKey, 5}}}, give)) Start(ShowExchange());
}

Routine KeyExchangePanel::ShowExchange() {
    services.Sound->PlayOneShotSFX(services.Sound->knightSFX);
    busy->SetActive(true);
    co_await Seconds(0.917f);
    busy->SetActive(false);
}
