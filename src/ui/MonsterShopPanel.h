#pragma once

#include "ui/ServicePanel.h"

// The monster scholar's three goods: he points at one, reads what it does, and takes it.
class MonsterShopPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Look(int slot);
    void PurchaseItem();
    void ResetMonsterShop();                   // asks first: it throws these away
    OPERATIONS(Look, PurchaseItem, ResetMonsterShop);

    FIELD(Ref<Object>, goods);
    FIELD(Ref<Button>, buy);
    FIELD(Ref<Button>, restock);

private:
    static constexpr int none = -1;
    int chosen = none;
};
