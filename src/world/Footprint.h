#pragma once

#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "framework/Managers.h"

// The cells on which something stands. It takes them when it appears; when it goes, those that nobody has taken since
// become what they were. A thing that doesn't fit into the room takes none.
class Footprint : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override { Leave(); }
    void StandOn(const NodeRef& cell);        // moves there from where it stands
    void Become(TileTrigger other);           // from now on
    NodeRef Cell() const { return taken.empty() ? nullptr : taken.front().cell; }  // the lower left one

    FIELD(TileTrigger, trigger, TileTrigger::Obstacle);
    FIELD(Vec2, size, (Vec2{1, 1}));          // cells
    FIELD(Vec2, lowerLeft, Vec2{});           // from its own cell

private:
    void Leave();
    struct Taken {
        NodeRef cell;
        TileTrigger trigger;                  // before
        Ref<Object> object;
    };
    std::vector<Taken> taken;
};
