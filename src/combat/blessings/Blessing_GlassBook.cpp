#include "combat/Blessing.h"
#include "data/AlterTypes.h"
#include "dungeon/GridManager.h"

// Each room that he leaves unhurt makes him stronger, and one where he was hurt takes that back.
class Blessing_GlassBook : public Blessing {
    void WasHurt() override {
        auto& hits = held->run.rooms[services.Grid->curMap].hits;
        hits = hits.value_or(0) + 1;
    }
    void EnteredFloor() override {
        const GridManager& grid = *services.Grid;
        if (!grid.prevMap) return;
        auto& left = held->run.rooms[grid.prevMap].hits;
        const bool isNew = !left && !held->run.rooms[grid.curMap].hits;
        int& strength = held->run.gathered[AlterType::GlassBook];
        if (!isNew && (left.value_or(0) == 0 || strength == 0)) return;
        left = 0;
        strength += isNew ? 1 : -1;
        if (isNew) Burst(Particles::AttackUp);
    }
    void OnDisabled() override { for (auto& [room, memory] : held->run.rooms) memory.hits.reset(); }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += held->Gathered(AlterType::GlassBook); }
};
COMPONENT(Blessing_GlassBook);
