#pragma once

#include "ui/ServicePanel.h"
#include "world/CampFire.h"

// Three cards at a fire that has just been lit. He takes one of them, so there is no way out.
class CandlePanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Back() override {}
    void Look(CandleCard card);
    void Take();
    OPERATIONS(Look, Take);

    FIELD(Ref<Object>, cards);                 // by CandleCard
    FIELD(Ref<Text>, promise);                 // what the fire keeps for him

private:
    CandleCard chosen = CandleCard::Both;      // nothing speaks against it
};
