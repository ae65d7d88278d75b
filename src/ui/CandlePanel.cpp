#include "ui/CandlePanel.h"

#include <nlohmann/json.hpp>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Script.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/RewardOfferGrants.h"
#include "ui/GainText.h"
#include "ui/RisingCards.h"
#include "ui/UIManager.h"

COMPONENT(CandlePanel);

static std::string Say(const std::string& key) { return services.Strings->GetString(key); }

static std::string HealthText(int times) { return GainText({.heal = times * services.Buffs->Data().candleHP}); }

// To who takes no blessing it is but warmth.
static std::string InfoOf(CandleCard card) {
    if (!services.Game->CurPlayer()->TakesBlessing() || card == CandleCard::HP) return HealthText(card == CandleCard::Both ? 2 : 1);
    const std::string warmth = card == CandleCard::Both ? HealthText(1) : Say("NoGain");
    return warmth == Say("NoGain") ? Say("CandleBlesses") : warmth + "\n" + Say("CandleBlesses");
}

void CandlePanel::OnEnabled() {
    ServicePanel::OnEnabled();
    promise->ThisObject().SetActive(!services.Arcade->PlaysArcade());  // there no fire keeps a run
    promise->Key(services.Grid->IsInAbyss() ? "CandleSavesRun" : "CandleSays");
    Look(CandleCard::Both);
    cards->Find<RisingCards>()->Rise();
}

void CandlePanel::Refresh() {
    for (CandleCard card : Kinds<CandleCard>()) {
        Object& shown = cards->Child(Int(card));
        shown.Find<Image>()->colour = chosen == card ? white : Color::Hex(0x8a80a8);
        shown.Child("Chosen")->SetActive(chosen == card);
    }
}

void CandlePanel::Look(CandleCard card) {
    chosen = card;
    const std::string name(Name(card));
    Tell("CandleCard_" + name, Say("CandleCard_" + name), InfoOf(card));
    Refresh();
}

void CandlePanel::Take() {
    if (!services.Game->CurPlayer()->ExistHP()) return;  // the fire would keep him dead
    Close();
    chosen == CandleCard::Both ? RewardOfferGrants::CandleReward() : CampFire::Take(chosen);
}

static const ScriptState cardState([](nlohmann::json& state) {
    if (services.Ui && services.Game && IsShown(&services.Ui->Get<CandlePanel>().ThisObject()))
        for (CandleCard card : Kinds<CandleCard>()) state["cards"].push_back(Name(card));
});
