#include "flow/AbyssManager.h"

#include "ui/HudPanel.h"
#include "ui/UIManager.h"

COMPONENT(AbyssManager);

constexpr float weaknessTime = 2;  // s

void AbyssManager::WeaknessOn() {
    if (services.Ui->hud && services.Ui->Hud().weakness) Start(WeaknessOnOff());
}

Routine AbyssManager::WeaknessOnOff() {
    const Ref<Object> weakness = services.Ui->Hud().weakness;
    weakness->SetActive(true);
    co_await Seconds(weaknessTime);
    if (weakness) weakness->SetActive(false);
}

void AbyssManager::RaiseLimit() {
    if (AbyssLevel >= AbyssLevelLimit()) AbyssLevelLimit(AbyssLevelLimit() + 100);
}
