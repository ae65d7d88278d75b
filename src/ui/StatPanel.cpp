#include "ui/StatPanel.h"

#include "characters/Player.h"
#include "data/StringManager.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"

COMPONENT(StatPanel);

constexpr double markedFor = 1;  // s, of game time

std::string StatLine::Text(float value, const char* unit) {
    if (baseline == 0) Reset(value);
    if (value != baseline) change = value - baseline, baseline = value, changeEnd = Clock::time + markedFor;
    if (Clock::time >= changeEnd) change = 0;
    const std::string text = services.Strings->Number(value) + unit;
    if (change == 0) return text;
    return text + (change > 0 ? " <color=green>+" : " <color=red>") + services.Strings->Number(change) + unit + "</color>";
}

void StatLine::Reset(float value) { baseline = value, change = 0; }

void StatPanel::Refresh() {
    Ref<Player> hero = services.Game->CurPlayer();
    if (!hero) return;
    const PlayerData& data = hero->Data();
    auto percent = [](float share) { return static_cast<float>(MyMath::RoundToInt(share * 100)); };
    attackText->Set(attack.Text(static_cast<float>(hero->GetDamage())));
    attackSpeedText->Set(attackSpeed.Text(percent(hero->OwnAttackDelay() / hero->GetAttackDelay()), "%"));
    moveSpeedText->Set(moveSpeed.Text(percent(hero->GetMoveSpeed() / data.moveSpeed), "%"));
    shieldRateText->Set(shieldRate.Text(std::round(MyMath::Round(hero->GetShieldRate() * 1000) / 10) / 100, "%"));
}

void StatPanel::ResetAttackStat() {
    if (Ref<Player> hero = services.Game->CurPlayer()) attack.Reset(static_cast<float>(hero->GetDamage()));
}
