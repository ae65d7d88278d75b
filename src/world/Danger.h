#pragma once

#include "characters/Foes.h"
#include "engine/Component.h"
#include "engine/Object.h"

// Cells that will be struck. Red ones fill up until the blow, flash and fade; a blow that is called off takes them along.
//
//     const Danger red(Around(cell, 1), 1.3f);
//     co_await Seconds(1.3);
class Danger {
public:
    struct Cell {
        NodeRef cell;
        float seconds;                               // until it is struck
    };
    enum Look { Unlit, Red };                        // Unlit: something else tells of them, a sign over a head, a shot that flies
    Danger(const Area& area, float seconds, float lasts = 0) : Danger(CellsIn(area), seconds, lasts) {}
    Danger(const std::vector<NodeRef>& cells, float seconds, float lasts = 0);
    explicit Danger(const std::vector<Cell>& cells, Look look = Unlit, float lasts = 0);  // `lasts`: how long they hurt, from the blow on
    ~Danger();
    Danger(const Danger&) = delete;

    static std::vector<Cell> All();
    static bool IsAt(Vec2 place);

private:
    struct Struck {
        NodeRef cell;
        double time, end;
    };
    std::vector<Struck> struck;
    std::vector<Ref<Object>> marks;
};

// One red cell.
class DangerMark : public Component {
public:
    FIELD(Ref<Object>, fill, nullptr);
    void Begin(float seconds, float lasts);

private:
    Routine Glow(float seconds, float lasts);
};
