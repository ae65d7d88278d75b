#include "ui/BalanceAlterPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/Script.h"
#include "meta/BalanceAlterManager.h"
#include "ui/UIManager.h"

COMPONENT(BalanceAlterPanel);

void BalanceAlterPanel::Refresh() {
    BalanceAlterManager& altar = *services.BalanceAlter;
    const bool isUsed = altar.IsUsed();
    bless->Set(altar.TextOf(true));
    curse->Set(altar.TextOf(false));
    deadly->SetActive(!isUsed && altar.IsDeadly());
    flip->interactable = !isUsed;
    flip->ThisObject().Child("Label")->Find<Text>()->Key(isUsed ? "CoinHasFallen" : "FlipCoin");
}

void BalanceAlterPanel::Flip() {
    Close();
    services.BalanceAlter->BalanceAlterOn();
}

static const ScriptState cardState([](nlohmann::json& state) {
    if (!services.Ui || !services.BalanceAlter || !IsShown(&services.Ui->Get<BalanceAlterPanel>().ThisObject())) return;
    for (const char* side : {"Bless", "Curse"}) state["cards"].push_back(fmt::format("{}_{}", side, Name(services.BalanceAlter->BalanceType())));
});
