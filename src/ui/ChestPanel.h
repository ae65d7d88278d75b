#pragma once

#include "meta/TreasureManager.h"
#include "ui/ServicePanel.h"

// The treasure chest: its gifts, how far it has grown, and what each of its levels gives.
class ChestPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Look(ChestGift gift);
    void LookAtLevel(int level);
    void Take();                               // what he looks at
    static bool Take(ChestGift gift);          // and shows it
    OPERATIONS(Look, LookAtLevel, Take);

    FIELD(Ref<Text>, title);
    FIELD(Ref<Slider>, progress);
    FIELD(Ref<Text>, experience);
    FIELD(Ref<Object>, levels);
    FIELD(Ref<Object>, gifts);                 // by ChestGift
    FIELD(Ref<Button>, take);

private:
    ChestGift chosen = ChestGift::Total;       // none
};
