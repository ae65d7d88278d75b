#include "characters/Hits.h"
#include "combat/Blessing.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"

// On some floors time is on his side.
class Blessing_Time : public FloorBlessing {
    bool isFast = false;

    void EnteredFloor() override {
        isFast = Chance(Data().timeRate);
        if (isFast) ShowAtWork(AlterType::Time);
    }
    void Adds(Totals& sum) const override {
        if (!isFast) return;
        sum.PlusAttackDelayRate += Data().timeAttackSpeedRate - 1;
        sum.PlusMoveSpeedRate += Data().timeMoveSpeedRate;
    }
};
COMPONENT(Blessing_Time);
