#include "ui/DungeonMasterPanel.h"

#include <fmt/format.h>

#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "flow/DungeonMasterManager.h"
#include "framework/MyMath.h"
#include "meta/Buy.h"
#include "meta/InventoryManager.h"
#include "ui/Alram.h"
#include "ui/GainText.h"
#include "ui/PriceTag.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(DungeonMasterPanel);

static const char* const effectTexts[] = {"DungeonMasterAdvantageGold", "DungeonMasterPenaltyEnemyHP", "DungeonMasterAdvantageStone",
                                          "DungeonMasterPenaltyEnemyAttack", "DungeonMasterAdvantageSpecRoom", "DungeonMasterPenaltyEnemyGuard"};

static std::array<int, std::size(effectTexts)> EffectsOf(int level) {
    const DungeonRules rules(level);
    auto percent = [](float rate) { return MyMath::RoundToInt((rate - 1) * 100); };
    return {percent(rules.GoldRate), percent(rules.EnemyHPRate), rules.StoneMax, rules.EnemyAttackDamage, MyMath::RoundToInt(rules.SpecialRoomRate), MyMath::RoundToInt(rules.EnemyShieldRate)};
}

void DungeonMasterPanel::OnEnabled() {
    const DungeonMasterManager& master = *services.DungeonMaster;
    picker->Begin(master.DungeonLevel(), 1, master.HighestLevel());
    ServicePanel::OnEnabled();
}

void DungeonMasterPanel::Refresh() {
    const DungeonMasterManager& master = *services.DungeonMaster;
    const int level = master.DungeonLevel(), highest = master.HighestLevel(), chosen = picker->Level();
    const bool isOther = chosen != level, canRise = !isOther && level == highest && level < master.dungeonMaxLevel;
    picker->ThisObject().SetActive(highest > 1);
    onlyLevel->ThisObject().SetActive(highest == 1);
    onlyLevel->Set(services.Strings->GetString("DungeonLevel", level));

    const auto now = EffectsOf(chosen), next = EffectsOf(canRise ? level + 1 : chosen);
    for (std::size_t i = 0; i < now.size(); ++i) {
        auto told = [i](int value) { return services.Strings->GetString(effectTexts[i], value); };
        effects->Child(static_cast<int>(i)).Find<Text>()->Set(Growth(told(now[i]), told(next[i])));
    }

    known->ThisObject().SetActive(!canRise);
    known->Set(services.Strings->GetString("DungeonLevelKnown", highest));
    essences->SetActive(canRise);
    for (int i = 0; canRise && i < essences->ChildCount(); ++i) {
        const auto [essence, count, offered] = master.Needs().at(static_cast<std::size_t>(i));
        const int has = services.Inventory->GetItemCount(*Same<InventoryItemType>(essence));
        Object& card = essences->Child(i);
        card.Child("Icon")->Find<Image>()->sprite = services.Ui->GetEssenceSprite(essence);
        card.Child("Has")->Find<Text>()->Set(fmt::format("x{}", has));
        card.Child("Offered")->Find<Text>()->Set(fmt::format("{}/{}", offered, count));
        card.Child("Done")->SetActive(offered >= count);
        card.Find<Button>()->interactable = offered < count;
    }

    confirm->ThisObject().SetActive(!canRise || master.IsOffered());  // the essences come first
    confirm->interactable = isOther || canRise;
    confirm->ThisObject().Child("Label")->Find<Text>()->Key(isOther || !canRise ? "DungeonLevelChange" : "DungeonLevelUp");
    Object& price = *confirm->ThisObject().Child("Price");
    price.SetActive(canRise);
    if (canRise) price.Find<PriceTag>()->Show({.gold = master.NeedGold()});
    ShowReach(*confirm, !canRise || IsWithinReach({.gold = master.NeedGold()}));
    shortCut->ThisObject().Child("Price")->Find<PriceTag>()->Show({.gold = master.shortCutPrice});
}

void DungeonMasterPanel::UseEssence(int place) {
    const auto [essence, count, offered] = services.DungeonMaster->Needs().at(static_cast<std::size_t>(place));
    const auto item = *Same<InventoryItemType>(essence);
    if (services.Inventory->GetItemCount(item) == 0) return services.Ui->OpenNotEnoughPopup(item, count - offered);  // it says where he finds it
    services.DungeonMaster->UseEssence(place);
    Refresh();
}

void DungeonMasterPanel::Confirm() {
    if (IsShown(busy)) return;
    DungeonMasterManager& master = *services.DungeonMaster;
    const int before = master.DungeonLevel();
    picker->Level() == before ? master.DungeonLevelUp() : master.DungeonLevelChange(picker->Level());
    if (master.DungeonLevel() == before) return;
    picker->Begin(master.DungeonLevel(), 1, master.HighestLevel());
    Refresh();
    Celebrate(services.Sound->blessLevelUpSFX);
}

void DungeonMasterPanel::UseShortCut() {
    const int price = DungeonMasterManager::shortCutPrice;
    if (!CanPay({.gold = price})) return services.Ui->OpenNotEnoughGoldPopup(price);
    services.Alert->Open([this] {
        busy->SetActive(false);                // the way there doesn't wait for a new level's effect
        Back();
        services.DungeonMaster->UseShortCutGold();
    }, services.Strings->GetString("ShortCutQuestion", price), 2);
}
