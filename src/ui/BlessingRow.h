#pragma once

#include "combat/HeldBlessings.h"
#include "composition/Managers.h"
#include "data/AlterTypes.h"
#include "ui/Panel.h"

// The blessings that the hero holds, in their order. Each tells what it does while it is touched.
class BlessingRow : public Panel {
public:
    void Refresh() override;
    Ref<Object> IconOf(AlterType blessing) const;  // of the first of its kind, or none
    Ref<Object> IconAt(int slot) const;

    FIELD(Ref<Object>, icons);                     // its first child is copied

private:
    std::vector<HeldBlessings::Slot> shown;
};
