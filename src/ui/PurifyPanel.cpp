#include "ui/PurifyPanel.h"

#include "characters/Player.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "meta/PriestManager.h"
#include "ui/Alram.h"
#include "ui/GainText.h"
#include "ui/NotePopup.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(PurifyPanel);

static const Price inTokens{.items = {{InventoryItemType::SkinToken, 10}}}, inShards{.items = {{InventoryItemType::Chaosshard, 1}}};

static bool IsWhole() {
    const Player& hero = *services.Game->CurPlayer();
    return hero.Shield() >= hero.FullShield();
}

void PurifyPanel::Refresh() {
    const Player& hero = *services.Game->CurPlayer();
    const int now = hero.Shield(), after = std::max(now, hero.FullShield());
    const bool isDone = services.Priest->Purify(), isNeedless = !isDone && IsWhole();
    info->Key(isDone ? "AlreadyPurified" : isNeedless ? "PurifyWhole" : "Purify_Info");
    shield->Set(Growth(std::to_string(now), std::to_string(after)));
    const bool hasShard = IsWithinReach(inShards);  // one of the two is golden until it is done, and that the better one
    const std::pair<const Price&, bool> answers[] = {{inTokens, !isDone && !hasShard && IsWithinReach(inTokens)}, {inShards, !isDone && hasShard}};
    for (std::size_t i = 0; const auto& [price, isGolden] : answers) {
        const Ref<Object>& tag = prices[i++];
        tag->Find<PriceTag>()->Show(price);
        const Button& answer = *tag->Parent()->Find<Button>();
        ShowReach(answer, isGolden || isNeedless);
        if (isNeedless) Show(*answer.Beside<Image>(), "UI_Button");  // no key takes a rare shard for nothing
    }
}

// A rare shard goes for nothing only if he says so.
void PurifyPanel::Purify() {
    if (services.Priest->Purify() || !IsWhole() || !CanPay(inShards)) return Pay(inShards);
    services.Alert->Open([this] { Pay(inShards); }, services.Strings->GetString("PurifyWholeQuestion"), 2);
}

void PurifyPanel::PurifyPurchase() {
    if (services.Priest->Purify() || !CanPay(inTokens)) return Pay(inTokens);  // which tells why not
    services.Alert->Open([this] { Pay(inTokens); }, services.Strings->GetString("PurifyQuestion", inTokens.items[0].second), 2);
}

void PurifyPanel::Pay(const Price& price) {
    if (IsShown(busy)) return;
    if (services.Priest->Purify()) return services.Ui->Get<NotePopup>().Show({"AbyssCurse", "AbyssCurse", "AlreadyPurified"});
    if (!Buy(price, [] {})) return;
    services.Priest->Lift();
    Celebrate(services.Sound->knightSFX);
    Refresh();
}
