#include "characters/Player.h"
#include "characters/PlayerMapChange.h"
#include "data/Infomation.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "ui/UIManager.h"

constexpr int dwarfPassage = 6, passageFloor = 10;  // map index

static bool CanPay() {
    const bool hasEnough = services.Progression->Gold() >= DungeonMasterManager::shortCutPrice;
    if (!hasEnough) services.Ui->OpenNotEnoughGoldPopup();
    return hasEnough;
}

void DungeonMasterManager::UseShortCutGold() { if (!usedShortCut && CanPay()) BeginShortCut(true); }
void DungeonMasterManager::UseShortCutADReward() { BeginShortCut(false); }

void DungeonMasterManager::BeginShortCut(bool chargeGold) {
    if (usedShortCut) return;
    services.Game->CurPlayer()->Beside<PlayerMapChange>()->Leave(dwarfPassage, passageFloor, [this, chargeGold] {
        if (chargeGold && !CanPay()) return false;
        if (chargeGold) services.Progression->Gold(services.Progression->Gold() - shortCutPrice);
        usedShortCut = true;
        return true;
    });
}
