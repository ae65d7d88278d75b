#include "ui/MysticPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "combat/BuffDebuffManager.h"
#include "data/BlessingText.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "meta/MysticManager.h"
#include "ui/RisingCards.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"

COMPONENT(MysticPanel);

void MysticPanel::OnEnabled() {
    chosen = none;
    held->SetActive(!services.Buffs->run.slots.empty());
    ServicePanel::OnEnabled();
    cards->Find<RisingCards>()->Rise();
}

void MysticPanel::Refresh() {
    const auto& dealt = services.Mystic->CardType();
    for (int i = 0; i < MysticManager::cards; ++i) {
        Object& card = cards->Child(i);
        const auto [kind, blessing] = dealt[static_cast<std::size_t>(i)];
        const bool isKnown = kind == MysticCardType::FixedAlter;
        card.Find<Image>()->sprite = isKnown ? Sprite("Card_Front") : Sprite(PictureOf(kind));
        card.Find<Image>()->colour = chosen == none || chosen == i ? white : Color::Hex(0x8a80a8);
        card.Child("Blessing")->SetActive(isKnown);
        if (isKnown) card.Child("Blessing")->Find<Image>()->sprite = Sprite(PictureOf(blessing));
        card.Child("Chosen")->SetActive(chosen == i);
    }
    take->interactable = chosen != none;
}

void MysticPanel::CardSelect(int card) {
    chosen = card;
    const auto [kind, blessing] = services.Mystic->CardType().at(static_cast<std::size_t>(card));
    const std::string key = fmt::format("MysticCard_{}_", Name(kind));
    if (kind == MysticCardType::FixedAlter) Tell(PictureOf(blessing), BlessingName(blessing), BlessingInfo(blessing));
    else Tell(PictureOf(kind), services.Strings->GetString(key + "Title"), services.Strings->GetString(key + "SubScription"));
    Refresh();
}

void MysticPanel::CardGet() {
    if (chosen == none) return;
    services.Mystic->CardGet(chosen);
    Close();
    services.Ui->Get<TalkPanel>().End();
}

// A hidden blessing stays hidden.
static const ScriptState cardState([](nlohmann::json& state) {
    if (!services.Game || services.Game->selectedNPC != NPCType::Mystic || !IsShown(&services.Ui->Get<MysticPanel>().ThisObject())) return;
    for (const auto& [kind, blessing] : services.Mystic->CardType())
        state["cards"].push_back(kind == MysticCardType::FixedAlter ? Name(blessing) : Name(kind));
});
