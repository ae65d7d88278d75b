#include "ui/MysticPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "meta/MysticManager.h"
#include "ui/BlessingText.h"
#include "ui/GainText.h"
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

// What it is worth to him
static std::string InfoOf(const MysticCard& card) {
    if (const auto gain = MysticManager::GainOf(card.kind)) return GainText(*gain);
    if (const std::string refusal = services.Game->CurPlayer()->Refusal(); card.IsBlessing() && !refusal.empty()) return services.Strings->GetString(refusal);
    if (card.kind == MysticCardType::FixedAlter) return BlessingInfo(card.blessing);
    return services.Strings->GetString(fmt::format("MysticCard_{}_SubScription", Name(card.kind)));
}

void MysticPanel::CardSelect(int index) {
    chosen = index;
    const MysticCard& card = services.Mystic->CardType().at(static_cast<std::size_t>(index));
    if (card.kind == MysticCardType::FixedAlter) Tell(PictureOf(card.blessing), BlessingName(card.blessing), InfoOf(card));
    else Tell(PictureOf(card.kind), services.Strings->GetString(fmt::format("MysticCard_{}_Title", Name(card.kind))), InfoOf(card));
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
