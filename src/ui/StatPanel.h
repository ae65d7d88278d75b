#pragma once

#include "framework/Managers.h"
#include "ui/Panel.h"

// A value whose last change stays marked for a moment: "120 <color=green>+20</color>".
class StatLine {
public:
    std::string Text(float value, const char* unit = "");
    void Reset(float value);

private:
    float baseline = 0, change = 0;  // 0: not measured yet, so that a rise from there is never marked
    double changeEnd = 0;            // game time
};

// The hero's attack, speeds and block rate.
class StatPanel : public Panel {
public:
    FIELD(Ref<Text>, attackText);
    FIELD(Ref<Text>, attackSpeedText);
    FIELD(Ref<Text>, moveSpeedText);
    FIELD(Ref<Text>, shieldRateText);

    void Refresh() override;
    void ShowStat(bool show) { ThisObject().SetActive(show); }
    void ResetAttackStat();
    OPERATIONS(ShowStat);

private:
    StatLine attack, attackSpeed, moveSpeed, shieldRate;
};
