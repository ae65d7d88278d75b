#pragma once

#include "composition/Managers.h"
#include "data/EffectTypes.h"
#include "engine/draw/WorldText.h"

// A number that jumps up where somebody was hurt, falls and fades.
class DamageText : public Component {
public:
    void OnEnabled() override;
    void OnTick() override;
    void OnDisabled() override;

    FIELD(bool, autoDestroy, true);
    DamageTarget target = DamageTarget::playerHP;

    static constexpr float scale = 0.07f;

private:
    Routine ActiveParticle();
    Routine TextAnimation(float pop);
    Color colour;
    float timer = 0;  // s, since it appeared
};
