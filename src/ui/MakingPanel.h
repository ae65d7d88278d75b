#pragma once

#include "ui/ServicePanel.h"

// The fortune teller makes an artifact of its pieces, or brings it a level higher. While she is at it, her window shows how
// long that takes.
class MakingPanel : public ServicePanel {
public:
    void Refresh() override;
    void Choose(int artifact);
    void Make();
    void Finish();
    OPERATIONS(Choose, Make, Finish);
    void ShowMade(int artifact, bool isGivenBack);  // what he paid, since it was at its highest level by then

    FIELD(Ref<Object>, choices);
    FIELD(Ref<Object>, making);
    FIELD(Ref<Image>, made);
    FIELD(Ref<Slider>, gauge);
    FIELD(Ref<Text>, timeLeft);
    FIELD(Ref<Button>, make);
    FIELD(Ref<Button>, finish);

private:
    void ShowChoices();
    void ShowMaking(int artifact);
    double begun = -1;                              // when he last touched "Make"
};
