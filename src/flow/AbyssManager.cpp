#include "flow/AbyssManager.h"

#include "engine/Engine.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

COMPONENT(AbyssManager);

constexpr float weaknessTime = 2;  // s
static const AtStart reset(AtStart::ResetStatics, [] { AbyssManager::untoldLimit = 0; });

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
    const int limit = AbyssLevelLimit();
    if (AbyssLevel < limit || limit == abyssLevelMax) return;
    AbyssLevelLimit(limit + 100);
    if (untoldLimit == 0) untoldLimit = limit;
}
