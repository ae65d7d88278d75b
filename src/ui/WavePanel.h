#pragma once

#include "ui/Panel.h"

// The arcade's waves, in place of gold and keys: the shards and the time, and what a won wave was worth.
class WavePanel : public Panel {
public:
    FIELD(Ref<Text>, time, nullptr);
    FIELD(Ref<Text>, cleared, nullptr);
    FIELD(Ref<Text>, bonus, nullptr);
    FIELD(Ref<Object>, taken, nullptr);          // leads to the buffs that he has
    FIELD(Ref<Object>, choose, nullptr);         // back to the cards that he has put aside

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
