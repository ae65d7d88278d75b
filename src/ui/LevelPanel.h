#pragma once

#include "framework/Managers.h"
#include "ui/Panel.h"

// The chosen hero's level, and how far it is to the next. The numbers show while it is touched.
class LevelPanel : public Panel {
public:
    void OnCreated() override;
    void Refresh() override;

    FIELD(Ref<Text>, playerLevelText);
    FIELD(Ref<Slider>, expSlider);
    FIELD(Ref<Image>, expSliderBar);
    FIELD(Ref<Object>, expBalloon);
    FIELD(Ref<Text>, expBalloonText);
};
