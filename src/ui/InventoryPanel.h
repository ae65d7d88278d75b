#pragma once

#include "framework/Managers.h"
#include "ui/Panel.h"

// What the player owns, a slot for each kind. It tells what an item is for while that is touched.
class InventoryPanel : public Panel {
public:
    void OnEnabled() override { InventoryInit(); }
    void InventoryInit();
    void PurchaseInventorySlot(int count);  // more places; a row or more that is still locked shows that there could be others

    FIELD(Ref<Object>, slots);  // its first child is copied

private:
    int lockedSlots = 0;
};
