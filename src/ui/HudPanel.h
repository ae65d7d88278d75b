#pragma once

#include "framework/Managers.h"
#include "ui/Panel.h"

// What a player always sees of a fight: health, shield, the floor, a boss's bar, what stands beside the hero. Heroes,
// monsters and rooms write it themselves. Each element is optional, so that a test can do without a display.
class HudPanel : public Panel {
public:
    FIELD(Ref<Slider>, hpSlider, nullptr);
    FIELD(Ref<Text>, heartText, nullptr);              // "14 / 20"
    FIELD(Ref<RectTransform>, hpBar, nullptr);         // shaken by a hit
    FIELD(Ref<Object>, shieldIcons, nullptr);          // its first child is one point
    FIELD(Ref<Object>, purse, nullptr);                // gold and keys
    FIELD(Ref<Object>, gold, nullptr);                 // where it is counted
    FIELD(Ref<Image>, hitAlertImage, nullptr);         // red edges of the screen
    FIELD(Ref<Text>, floorText, nullptr);
    FIELD(Ref<Object>, silverKeyBox, nullptr);         // in the abyss the other one
    FIELD(Ref<Object>, goldKeyBox, nullptr);
    FIELD(Ref<Object>, stackDamage, nullptr);          // what the credit card has put off
    FIELD(Ref<Text>, stackDamageText, nullptr);
    FIELD(Ref<Object>, skewer, nullptr);               // what shashlik keeps: one piece for each hit that it can take
    FIELD(Ref<Object>, skewerMeat, nullptr);
    FIELD(Ref<Object>, pauseButton, nullptr);          // in the first steps there is no pause
    FIELD(Ref<Object>, playerAbyssLevelObject, nullptr);
    FIELD(Ref<Text>, playerAbyssLevelText, nullptr);
    FIELD(Ref<Slider>, playerAbyssExperienceGauge, nullptr);
    FIELD(Ref<Object>, chestBuffIcon, nullptr);
    FIELD(Ref<Object>, blessIcon, nullptr);            // of the abyss
    FIELD(Ref<Object>, abyssCurseIcon, nullptr);
    FIELD(Ref<Object>, hardcoreIcon, nullptr);
    FIELD(Ref<Object>, handicaps, nullptr);              // of an arcade run
    FIELD(Ref<Object>, hardcoreScreenEffect, nullptr);
    FIELD(Ref<Object>, weakness, nullptr);             // of this floor's monsters
    FIELD(Ref<CanvasGroup>, bossPanel, nullptr);
    FIELD(Ref<Text>, bossNameText, nullptr);
    FIELD(Ref<Object>, bossEnter, nullptr);            // a full-screen card below it for each boss that has one, by his type
    FIELD(Ref<Object>, bossHPGaugeObject, nullptr);
    FIELD(Ref<Slider>, bossHPGauge, nullptr);
    FIELD(Ref<Text>, bossHPGaugeText, nullptr);        // whose it is
    Ref<Object> bossOfGauge;                           // it goes with him
    FIELD(Ref<Text>, arcadeWaveTimerText, nullptr);
    FIELD(Ref<Object>, goldenGhoulStatueIcon, nullptr);
    FIELD(Ref<Object>, upperTransform, nullptr);

    void OnFirstFrame() override;
    void OnTick() override;
    void Refresh() override;
    void ShowShields(int count);
    float LowerEdge() const;                           // in the world: what is higher there can't be seen

private:
    void ShowStackDamage();
    void ShowSkewer();
    void ShowAbyssLevel(bool isAbyss);
};

std::string CountdownText(float seconds);            // "1:05:37", with small hundredths
