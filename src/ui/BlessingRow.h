#pragma once

#include "combat/HeldBlessings.h"
#include "framework/Managers.h"
#include "ui/InfoPopup.h"

std::string PictureOf(Kind kind);
InfoPopup::Info InfoOf(Kind kind, SpiritBuffType gift = SpiritBuffType::Empty);
void TellGained(Kind kind, SpiritBuffType gift = SpiritBuffType::Empty);  // to who couldn't read of it before

// What the hero holds: first and larger his synergies, then the blessings that work, in their order. Each tells what it
// does while it is touched. A gift of a spirit shines; a second copy that only waits is not shown.
class BlessingRow : public Panel {
public:
    void Refresh() override;
    Ref<Object> IconOf(Kind kind) const;           // of the first of its kind, or none
    Ref<Object> IconAt(int slot) const;            // of the hero's list
    Ref<Object> Reveal(Kind kind);                 // the last of its kind; for a moment the row rolls to where it can be seen

    FIELD(Ref<Object>, icons);                     // its first child is copied

private:
    struct Entry {
        Kind kind;
        SpiritBuffType gift = SpiritBuffType::Empty;
        int slot = -1;                             // none: a synergy
        bool operator==(const Entry&) const = default;
    };
    Ref<Object> IconWhere(auto isIt) const;
    void Show(Object& icon, const Entry& entry);
    Routine RollBack(Vec2 from);
    std::vector<Entry> shown;
};
