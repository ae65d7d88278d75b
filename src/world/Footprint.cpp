#include "world/Footprint.h"

#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"

COMPONENT(Footprint);

void Footprint::OnEnabled() { StandOn(services.Grid->GetNode(ThisObject().Position())); }

void Footprint::StandOn(const NodeRef& cell) {
    Leave();
    const int left = static_cast<int>(lowerLeft.x), bottom = static_cast<int>(lowerLeft.y);
    for (int x = left; x < left + static_cast<int>(size.x); ++x) {
        for (int y = bottom; y < bottom + static_cast<int>(size.y); ++y) {
            const NodeRef part = cell ? cell->GetNode(x, y) : nullptr;
            if (!part) return taken.clear();
            taken.push_back({part, part->tile->TileTrigger, part->tile->triggerObj});
        }
    }
    for (auto& place : taken) place.cell->tile->SetTrigger(trigger, &ThisObject());
}

void Footprint::Become(TileTrigger other) {
    trigger = other;
    for (auto& place : taken)
        if (place.cell->tile->triggerObj == Ref(&ThisObject())) place.cell->tile->TileTrigger = other;
}

void Footprint::Leave() {
    for (auto& [cell, before, object] : std::exchange(taken, {}))
        if (cell->tile->triggerObj == Ref(&ThisObject())) cell->tile->SetTrigger(object ? before : TileTrigger::Empty, object);
}
