#pragma once

#include "ui/Panel.h"

// Who lacks one of these is led to where the shop sells it.
ENUM(ShopSection, None, Gold, Items, SkinToken, Hourglass);

// The dungeon master's shop.
// STAND-IN: has no more than others call so far, and no layout. Nobody is led there while it sells nothing.
class ShopPanel : public Popup {
public:
    static bool Sells(ShopSection) { return false; }
    void OpenSection(ShopSection) {}
};
