#pragma once

#include "engine/draw/Material.h"
#include "engine/ui/Controls.h"

// An entry of the relic book.
class AlterBookIcon : public Component {
public:
    FIELD(Ref<Image>, alterBookIcons);
    FIELD(Ref<Object>, alterSelects);  // shown while it is selected
    FIELD(Ref<Button>, alterButton);
    FIELD(Ref<Button>, alterInfoButton);
};

class AlterBookAlterIcon : public AlterBookIcon {
public:
    FIELD(Ref<Button>, alterBanButton);
    FIELD(Ref<Object>, alterBans);     // shown while it is banned
    FIELD(MaterialRef, spiritMaterial, nullptr);
};

class AlterBookSynergyIcon : public AlterBookIcon {};

class AlterBookBanSlot : public Component {
public:
    FIELD(Ref<PointerEvents>, slotEventTrigger);
    FIELD(Ref<Image>, itemSlot);
    FIELD(Ref<Image>, itemIcon);
};
