#include "characters/HeroTokens.h"

#include "characters/StackOrbitVisual.h"
#include "engine/Clock.h"
#include "engine/Object.h"
#include "engine/draw/SpriteRenderer.h"

COMPONENT(HeroTokens);

void HeroTokens::Count(int value) {
    count = std::clamp(value, 0, static_cast<int>(ThisObject().Children().size()));
    left = fadeTime;
    Arrange();
}

void HeroTokens::OnTick() {
    if (count == 0) return;
    if (fadeTime > 0 && (left -= Clock::delta) <= 0) Count(count - 1);
    Arrange();
}

void HeroTokens::Arrange() {
    const auto signs = ThisObject().Children();
    if (order == TokenOrder::Orbit) return StackOrbitVisual::Refresh({signs.begin(), signs.end()}, count);
    const auto turned = static_cast<float>(std::fmod(Clock::time * speed, 360)), all = static_cast<float>(count);
    for (int i = 0; Object* sign : signs) {
        const auto place = static_cast<float>(i);
        sign->SetActive(i++ < count);
        if (order == TokenOrder::Row) {
            sign->LocalPosition({size * (place - (all - 1) / 2), 0});
            continue;
        }
        constexpr float flat = 0.45f;          // seen from above, a ring around his feet
        const Vec2 at = Turned({size, 0}, turned + 360 * place / std::max(all, 1.0f));
        sign->LocalPosition({at.x, at.y * flat});
        if (auto picture = sign->Find<SpriteRenderer>()) picture->SortingLayer(at.y > 0 ? "Projectile" : "Particle");
    }
}
