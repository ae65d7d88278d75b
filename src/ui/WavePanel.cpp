#include "ui/WavePanel.h"

#include <fmt/format.h>

#include "engine/Clock.h"
#include "flow/ArcadeManager.h"
#include "meta/TreasureManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "ui/WaveBuffPanel.h"

COMPONENT(WavePanel);

constexpr float bonusTime = 3, hurry = 10;  // s
constexpr float atEdge = 3, besideSign = 16;  // units; the sign tells that the chest has made him stronger
constexpr float belowBand = 26.5f, belowBar = 35.5f;  // a boss's

void WavePanel::OnTick() {
    const ArcadeManager& arcade = *services.Arcade;
    const float left = arcade.waveCurTime;
    const bool isTimed = left > 0 || (arcade.isWaveStageOnFight && arcade.IsWaveModeBossRoomUnLock);  // not in a boss's hall
    timer->SetActive(isTimed);
    if (isTimed) time->Set(fmt::format("<color={}>{}</color>", left < hurry ? "red" : "white", CountdownText(left)));
    const HudPanel& hud = services.Ui->Hud();
    const bool isBossNamed = hud.bossPanel && hud.bossPanel->ThisObject().IsActive();  // with a line of advice, as wide as the screen
    taken->SetActive(!isTimed && !isBossNamed && !arcade.selectedArcadeWaveBuffList.empty());
    choose->SetActive(services.Ui->Get<WaveBuffPanel>().isAside);
    const bool isBoss = IsShown(hud.bossHPGaugeObject);
    buttons->AnchoredPosition({services.Treasures->IsBuffOn() ? besideSign : atEdge, isBoss ? -belowBar : -belowBand});
}

void WavePanel::ShowCleared() {
    Stop(NAME(FadeCleared));
    Start(FadeCleared());
}

// It fades in for a third of a second, and out after the first whole one.
Routine WavePanel::FadeCleared() {
    cleared->ThisObject().SetActive(true);
    for (float shown = 0; shown < 1.5f; shown += Clock::delta) {
        cleared->colour = cleared->colour.WithAlpha(shown < 1 ? std::min(3 * shown, 1.0f) : 2 * (1.5f - shown));
        co_await NextFrame;
    }
    cleared->ThisObject().SetActive(false);
}

void WavePanel::ShowBonus(int shards) {
    bonus->Set("+" + std::to_string(shards));
    Stop(NAME(HideBonus));
    Start(HideBonus());
}

Routine WavePanel::HideBonus() {
    gain->SetActive(true);
    co_await Seconds(bonusTime);
    gain->SetActive(false);
}

void WavePanel::OpenTaken() { services.Ui->Get<WaveBuffList>().Open(); }
void WavePanel::OpenCards() { services.Ui->Get<WaveBuffPanel>().Open(); }
