#include "ui/ChestPanel.h"

#include <fmt/format.h>

#include "characters/Vigour.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "ui/GainPopup.h"
#include "ui/GainText.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(ChestPanel);

using Chest = TreasureManager;

static std::string Say(const char* key, const auto&... values) {
    return services.Strings->GetString(key, values...);
}
static std::string LevelText(const char* key, int level) { return Say(key, level < Chest::maxLevel ? std::to_string(level + 1) : "max"); }

static Prize GainOf(ChestGift gift, int level) {
    const ChestData& data = Chest::DataOf(level);
    if (gift == ChestGift::Gold) return Prize::Gold(data.gold);
    if (gift == ChestGift::Hourglass) return {InventoryItemType::Hourglass, data.hourglasses};
    return {"ChestBuff", Say("ChestBuff_Title")};
}

// What it gives him for half an hour
static std::string BuffText(int level) {
    const ChestData& data = Chest::DataOf(level);
    const Vigour gain = VigourOf(*services.Game->CurPlayer(), data.hp, data.shield);
    return GainText({{"BuffHPInfo", gain.hp}, {"BuffShieldInfo", gain.shield}, {"BuffShieldRateInfo", static_cast<int>(data.shieldRate)}}, services.Strings->Comma());
}

void ChestPanel::OnEnabled() {
    chosen = ChestGift::Total;
    ServicePanel::OnEnabled();
}

void ChestPanel::Refresh() {
    const int level = Chest::ChestLevel(), next = std::min(level + 1, Chest::maxLevel);
    const int least = next > level ? Chest::DataOf(level).experience : 0, most = Chest::DataOf(next).experience;
    title->Set(LevelText("ChestLevel", level));
    said->Key(level < Chest::maxLevel ? "ChestSays" : "ChestSaysGrown");
    progress->Range(static_cast<float>(least), static_cast<float>(most));
    progress->SetSilently(static_cast<float>(Chest::ChestExperience()));
    experience->Set(fmt::format("{}/{}", Chest::ChestExperience() - least, most - least));
    for (int i = 0; i < levels->ChildCount(); ++i) levels->Child(i).Child("Icon")->Find<Image>()->colour = i < level ? white : Color::Hex(0x6a5a9a);

    for (ChestGift gift : Kinds<ChestGift>()) {
        Object& card = gifts->Child(Int(gift));
        const Prize gain = GainOf(gift, level);
        const std::string wait = services.RewardOffers->TimeTo(Chest::OfferOf(gift));
        const bool isReady = wait.empty() && Chest::IsUnlocked(gift);
        card.Find<Image>()->sprite = Sprite(gift == chosen ? "UI_CardSelected" : "UI_Card");
        card.Child("Icon")->Find<Image>()->sprite = gain.picture;
        card.Child("Icon")->Find<Image>()->colour.a = isReady ? 1 : 0.4f;
        card.Child("Count")->Find<Text>()->Set(gain.count ? fmt::format("x{}", gain.count) : "");
        card.Child("When")->Find<Text>()->Set(!Chest::IsUnlocked(gift) ? LevelText("ChestLevelTitle", Chest::buffUnlockLevel) :
                                              isReady ? services.Strings->GetString("Free") : wait);
        if (gift == chosen) take->interactable = isReady;
    }
    if (chosen == ChestGift::Total) take->interactable = false;
}

static std::string TextOf(ChestGift gift) {
    const int level = Chest::ChestLevel();
    if (!Chest::IsUnlocked(gift)) return Say("ChestBuff_Locked", Chest::DataOf(Chest::buffUnlockLevel).experience - Chest::ChestExperience());
    if (gift == ChestGift::Buff) return Say("ChestBuff_Info") + " " + BuffText(level);
    const std::string again = Say("ChestAgain", services.RewardOffers->HoursBetween(Chest::OfferOf(gift)) * 60);
    return gift == ChestGift::Hourglass ? Say("Item_Hourglass_Info") + " " + again : again;
}

void ChestPanel::Look(ChestGift gift) {
    chosen = gift;
    const Prize gain = GainOf(gift, Chest::ChestLevel());
    Tell(gain.picture, gain.name, TextOf(gift));
    Refresh();
}

void ChestPanel::LookAtLevel(int level) {
    chosen = ChestGift::Total;
    const ChestData& data = Chest::DataOf(level);
    std::string text = Say("ChestLevel_Info", data.gold, data.hourglasses);
    if (level >= Chest::buffUnlockLevel) text += " " + BuffText(level);
    Tell("Portrait_Chest", LevelText("ChestLevelTitle", level) + ": " + Say("ChestCondition", data.experience), text);
    Refresh();
}

bool ChestPanel::Take(ChestGift gift) {
    const int before = Chest::ChestLevel();
    if (!services.Treasures->Take(gift, [gift] { Take(gift); })) return false;
    const bool hasGrown = Chest::ChestLevel() > before;
    services.Sound->PlayOneShotSFX(hasGrown ? services.Sound->chestLevelUpSFX : services.Sound->boxOpenSFX);
    if (services.Grid->IsAtHome())  // on his way nothing more covers the room
        services.Ui->Get<GainPopup>().Show(hasGrown ? "ChestGrows" : "ChestGift", {GainOf(gift, before)});
    return true;
}

void ChestPanel::Take() {
    if (chosen != ChestGift::Total && Take(chosen)) OnEnabled();
}
