#pragma once

#include "ui/Panel.h"

// What a player always sees of a fight: health, shield, the floor, a boss's bar, what stands beside the hero. Heroes,
// monsters and rooms write it themselves. Each element is optional, so that a test can do without a display.
class HudPanel : public Panel {
public:
    FIELD(Ref<Slider>, hpSlider, nullptr);
    FIELD(Ref<Text>, heartText, nullptr);              // "14 / 20"
    FIELD(Ref<RectTransform>, hpBar, nullptr);         // shaken by a hit
    FIELD(Ref<Object>, shieldIcons, nullptr);          // its first child is one point
    FIELD(Ref<Slider>, shieldSlider, nullptr);
    FIELD(Ref<Image>, hitAlertImage, nullptr);         // red edges of the screen
    FIELD(Ref<Text>, stageText, nullptr);
    FIELD(Ref<Text>, floorText, nullptr);
    FIELD(Ref<Text>, goldText, nullptr);
    FIELD(Ref<Text>, keyText, nullptr);
    FIELD(Ref<Text>, infoText, nullptr);               // about altars and statues beside the hero
    FIELD(Ref<Text>, infoShadowText, nullptr);
    FIELD(Color, infoTextColor, (Color{1, 1, 1, 0}));  // where it fades from and to
    FIELD(Color, infoShadowColor, (Color{0, 0, 0, 0.6f}));
    FIELD(Ref<Object>, blessIcon, nullptr);            // of the abyss
    FIELD(Ref<Object>, abyssCurseIcon, nullptr);
    FIELD(Ref<Object>, hardcoreScreenEffect, nullptr);
    FIELD(Ref<Object>, arcadeWaveBuffInfoButton, nullptr);
    FIELD(Ref<CanvasGroup>, bossPanel, nullptr);
    FIELD(Ref<Text>, bossNameText, nullptr);
    FIELD(Ref<Object>, bossEnter, nullptr);            // a full-screen card below it for each boss that has one, by his type
    FIELD(Ref<Object>, bossHPGaugeObject, nullptr);
    FIELD(Ref<Slider>, bossHPGauge, nullptr);
    FIELD(Ref<Text>, arcadeWaveTimerText, nullptr);
    FIELD(Ref<Object>, goldenGhoulStatueIcon, nullptr);
    FIELD(Ref<Object>, upperTransform, nullptr);

    void ShowShields(int count);
};
