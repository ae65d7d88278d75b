#include "characters/StackOrbitVisual.h"

#include "data/HeroPolicies.h"
#include "engine/Clock.h"
#include "engine/draw/SpriteRenderer.h"

void StackOrbitVisual::Refresh(const std::vector<Ref<Object>>& tokens, int count) {
    count = std::min(count, static_cast<int>(tokens.size()));
    for (int i = 0; const Ref<Object>& token : tokens) {
        const int place = i++;
        token->SetActive(place < count);
        if (place >= count) continue;
        const float phase = StackOrbitLayout::GetPhase(static_cast<float>(std::fmod(Clock::time, StackOrbitLayout::PeriodSeconds)), place, count);
        token->LocalPosition({StackOrbitLayout::GetHorizontalOffset(phase), token->LocalPosition().y});
        if (auto picture = token->Find<SpriteRenderer>()) picture->SortingLayer(phase < 0.5f ? "Particle" : "Projectile");
    }
}
