#include "ui/DestinyAlterPanel.h"

#include <fmt/format.h>

#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "ui/BookPanel.h"
#include "ui/PriceTag.h"
#include "ui/ResultView.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(DestinyAlterPanel);

constexpr int price = 10000;                   // gold

static std::string Say(const char* key, DungeonMaster master) {
    return services.Strings->GetString(key, services.Strings->GetString(std::string(Name(master))));
}

void DestinyAlterPanel::OnEnabled() {
    chosen = services.Progression->DungeonMasterType();
    ServicePanel::OnEnabled();
}

void DestinyAlterPanel::Refresh() {
    const DungeonMaster now = services.Progression->DungeonMasterType();
    question->Set(Say("DestinyAlterSubScription", now));
    for (DungeonMaster master : {DungeonMaster::Prince, DungeonMaster::Princess})
        masters->Child(Int(master)).Find<Image>()->sprite = Sprite(master == chosen ? "UI_CardSelected" : "UI_Card");
    confirm->ThisObject().Child("Label")->Find<Text>()->Set(Say(chosen == now ? "DestinyKeep" : "DestinyAlterPopupTitle", chosen));
    Object& tag = *confirm->ThisObject().Child("Price");
    tag.SetActive(chosen != now);
    tag.Find<PriceTag>()->Show({.gold = price});
    ShowReach(*confirm, chosen == now || IsWithinReach({.gold = price}));
}

void DestinyAlterPanel::Choose(DungeonMaster master) {
    chosen = master;
    Refresh();
}

void DestinyAlterPanel::Confirm() {
    Infomation& profile = *services.Progression;
    const bool changes = chosen != profile.DungeonMasterType();
    auto decide = [&] {
        profile.DungeonMasterType(chosen);
        profile.DestinyAlter = 1;
    };
    if (!BuyForGood({.gold = changes ? price : 0}, decide)) return;
    Close();
    if (!changes) return;
    services.Ui->Get<BookPanel>().ThisObject().Destroy();  // it is made anew, with the other one among the monsters
    services.Sound->PlayOneShotSFX(services.Sound->playerNewSFX);
    services.Ui->Start(services.Ui->Get<ResultView>().Show(
        {.news = "DestinyChanged", .picture = "Portrait_" + PictureOf(chosen), .name = services.Strings->GetString(std::string(Name(chosen))), .about = Say("ChangeLoad", chosen), .answer = "Confirm"}));
}
