#pragma once

#include "combat/HeldBlessings.h"
#include "engine/ui/Controls.h"
#include "ui/Panel.h"

// Icons that play over all else: a blessing, a synergy or an artifact comes, acts or goes. Several can play at once.
class IconEffects : public Panel {
public:
    // Large in the middle, and over its icon in the row, or over those of what it has changed.
    void ShowAtWork(Kind kind, const std::vector<int>& slots = {});
    void PlayInMiddle(const Sprite& icon);
    void Burn(const std::string& icon, const std::string& next, float aside = 0);  // in the middle; another one, if any, comes there
    void Collect(const Sprite& icon, Vec2 place, const Object& counter, int count);  // from a place in the room to where it is counted
    void HandOver(Kind kind, Vec2 place);                // from a place in the room into the row, where he sees it from now on

    FIELD(Ref<Object>, icons);                           // its first child is copied

private:
    struct Growth { float from, to, beyond; };           // scales
    Routine ShowOverRow(Kind kind, std::vector<int> slots);
    Routine Play(Ref<Object> copy, Sprite icon, Growth growth);
    Routine Fly(Ref<Object> copy, Sprite icon, Vec2 to, double delay);
    Routine FlyIntoRow(Kind kind, Vec2 from);
    Routine BurnAt(Vec2 place, std::string icon, std::string next);
    Routine Dissolve(Ref<Object> copy, Sprite icon, bool away);
    Object& Copy(Vec2 place);
    std::optional<Vec2> OnCanvas(Vec2 place) const;
    Vec2 FreeMiddle() const;
};
