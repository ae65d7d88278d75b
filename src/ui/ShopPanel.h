#pragma once

#include "ui/ServicePanel.h"

// Who lacks one of these is led to where the shop has it.
ENUM(ShopSection, None, Gold, Hourglass, SkinToken, SilverKey);

// The dungeon master's shop: above, what the camp's chest gives for nothing now and then, below, what he sells for gold.
class ShopPanel : public ServicePanel {
public:
    static bool Sells(ShopSection section);    // just now
    void OpenSection(ShopSection section);     // also over other windows
    void OnEnabled() override;
    void Refresh() override;
    void Look(int place);
    void Purchase();
    OPERATIONS(Look, Purchase);

    FIELD(Ref<Object>, shadow);
    FIELD(Ref<Object>, goods);
    FIELD(Ref<Button>, buy);

private:
    Routine ShowSold();
    static constexpr int none = -1;
    int chosen = none;
    RoutineHandle selling;
};

// The way there from the camp, once the dungeon master is free
class ShopButton : public Panel {
public:
    void Refresh() override;
    void OpenNPCShopFromMenu();
    OPERATIONS(OpenNPCShopFromMenu);
    FIELD(Ref<Object>, Shop);

private:
    static bool CanOpenNPCShopFromMenu();
};
