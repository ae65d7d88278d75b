#pragma once

#include "ui/ServicePanel.h"

struct Price;

// The priest lifts the abyss's curse for a chaos shard, or for many tokens, and mends the hero's shield.
class PurifyPanel : public ServicePanel {
public:
    void Refresh() override;
    void Purify();
    void PurifyPurchase();                     // asks first
    OPERATIONS(Purify, PurifyPurchase);

    FIELD(Ref<Text>, info);
    FIELD(Ref<Text>, shield);                  // "2 → 5"
    FIELD(std::vector<Ref<Object>>, prices);   // in tokens, in shards

private:
    void Pay(const Price& price);
};
