#pragma once

#include "engine/Records.h"

// A line that changes number fields of a hero, by their names: <level AttackDamage="+1" skillDamageRate="2.5"/>. With a
// sign it adds, with * it multiplies, else it sets.
struct FieldChanges {
    struct Change {
        std::string field;
        float value;
        enum How { Sets, Adds, Multiplies } how;
    };
    std::vector<Change> changes;
};
void Read(Loading& loading, const Value& value, FieldChanges& field);

// What a hero's levels and ultimates change; content/records/HeroGrowth.xml has a record for each PlayerType.
struct HeroGrowth {
    FIELD(std::vector<FieldChanges>, levels, {});  // of levels 1 to 5; each keeps what those before it gave
    FIELD(FieldChanges, ultimateA, {});
    FIELD(FieldChanges, ultimateB, {});
};
