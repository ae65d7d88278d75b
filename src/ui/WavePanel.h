#pragma once

#include "ui/Panel.h"

// The arcade's waves, in place of gold and keys: the shards and the time, and what a won wave was worth.
class WavePanel : public Panel {
public:
    FIELD(Ref<Object>, timer);
    FIELD(Ref<Text>, time);
    FIELD(Ref<Text>, cleared);
    FIELD(Ref<Object>, gain);
    FIELD(Ref<Text>, bonus);
    FIELD(Ref<RectTransform>, buttons);
    FIELD(Ref<Object>, taken);                   // leads to the buffs that he has
    FIELD(Ref<Object>, choose);                  // back to the cards that he has put aside

    void OnTick() override;
    void ShowCleared();
    void ShowBonus(int shards);
    void OpenTaken();
    void OpenCards();
    OPERATIONS(OpenTaken, OpenCards);

private:
    Routine FadeCleared();
    Routine HideBonus();
};
