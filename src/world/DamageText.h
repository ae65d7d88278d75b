#pragma once

#include "data/EffectTypes.h"
#include "engine/draw/WorldText.h"
#include "framework/Managers.h"

// A number that jumps up where somebody was hurt, falls and fades. What hurts a monster again at once is added to it.
class DamageText : public Component {
public:
    void OnEnabled() override;
    void OnTick() override;
    void OnDisabled() override;
    void Show(int amount, DamageTarget target, Vec2 place);  // before it appears
    static Ref<Object> TryAdd(int amount, DamageTarget target, Vec2 place);  // to one that rises already; else none
    void Paint(Color other) { colour = other; }              // in place of its kind's own

    FIELD(bool, autoDestroy, true);

    static constexpr float scale = 0.07f;

private:
    void Write();
    Routine ActiveParticle();
    Routine TextAnimation(float pop);
    DamageTarget kind = DamageTarget::playerHP;
    int sum = 0;
    Vec2 victim;
    float way = 0;    // to the side: 1 or -1 when it must not cover the hero
    float highest = 0;
    Color colour;
    float timer = 0;  // s, since it appeared
};
