#include "combat/Blessing.h"
#include "data/BuffData.h"
#include "engine/Random.h"

// A step may bring him luck, which makes him strong for a while. Four leaves do so more often, but no more than three.
// That they help every other chance is HeldBlessings::Lucky.
template <float BuffData::*rate, float BuffData::*time>
class Clover : public Blessing {
    bool isLucky = false;

    void Stepped() override {
        if (!isLucky && static_cast<float>(Random::Range(0, 100)) < Data().*rate) Start(BeLucky());
    }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += isLucky ? Data().threeLeafCloverAttack : 0; }
    Routine BeLucky() {
        isLucky = true;
        Burst(Particles::AttackUp);
        co_await Seconds(Data().*time);
        isLucky = false;
        held->Recount();
    }
};

using Blessing_ThreeLeafClover = Clover<&BuffData::threeLeafCloverRate, &BuffData::threeLeafCloverTime>;
COMPONENT(Blessing_ThreeLeafClover);
using Blessing_FourLeafClover = Clover<&BuffData::fourLeafCloverRate, &BuffData::fourLeafCloverTIme>;
COMPONENT(Blessing_FourLeafClover);
