#include "characters/Player.h"
#include "characters/PlayerMapChange.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "ui/UIManager.h"

constexpr int passageFloor = 10;

// He has to have it when he asks, and pays when nothing can fail any more.
void DungeonMasterManager::UseShortCutGold() {
    if (CanPay({.gold = shortCutPrice})) BeginShortCut(shortCutPrice);
    else services.Ui->OpenNotEnoughGoldPopup(shortCutPrice);
}

void DungeonMasterManager::UseShortCutADReward() { BeginShortCut(0); }

void DungeonMasterManager::BeginShortCut(int price) {
    if (usedShortCut) return;
    services.Game->CurPlayer()->Beside<PlayerMapChange>()->Leave(Int(NeutralMap::ShortcutMap), passageFloor, [this, price] {
        return Buy({.gold = price}, [this] { usedShortCut = true; });
    });
}
