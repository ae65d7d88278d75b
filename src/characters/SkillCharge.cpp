#include "characters/SkillCharge.h"

#include "characters/HeroAttack.h"

// One step a frame, also when the charge is so short that it has passed them all.
ChargeSign HeroAttack::ChargeGrows(float pressed, int& step, float& fill) {
    constexpr float steps[] = {0.5f, 0.8f, 1};  // of the whole time
    const float full = hero->GetSkillTime();
    fill = ChargeFill(pressed, full);
    if (step > 2 || pressed < steps[step] * full) return ChargeSign::None;
    return ++step > 2 ? ChargeSign::Full : ChargeSign::Step;
}
