#include <algorithm>

#include "engine/Engine.h"
#include "engine/Layers.h"
#include "engine/draw/SpriteRenderer.h"

namespace {

std::vector<Renderer::Shown> shown;
std::size_t gone = 0;  // of these, still listed
const AtStart reset(AtStart::ResetStatics, [] { shown.clear(), gone = 0; });

void Forget() {
    if (std::exchange(gone, 0)) std::erase_if(shown, [](const Renderer::Shown& each) { return !each.renderer; });
}

}  // namespace

void Renderer::OnEnabled() {
    if (gone > shown.size() / 2) Forget();  // perhaps nobody draws
    shown.push_back({0, this});
}

// Marked only: many go in one frame when a part of the world is left. Those that came last go first.
void Renderer::OnDisabled() {
    auto found = std::find_if(shown.rbegin(), shown.rend(), [this](const Shown& each) { return each.renderer == this; });
    if (found == shown.rend()) return;
    found->renderer = nullptr;
    ++gone;
}

std::int64_t Renderer::SortingKey() const {
    // Neighbours in the order are mostly of one layer.
    static std::string known;
    static std::int64_t layer = Layers::SortingOrder(known);
    const std::string& name = leader && sortingLayer == "Default" ? leader->sortingLayer : sortingLayer;
    if (known != name) known = name, layer = Layers::SortingOrder(known);
    constexpr std::int64_t half = 1 << 21;
    const std::int64_t order = sortingOrder + (leader ? leader->sortingOrder : 0);
    return layer << 54 | (std::clamp(order, -half, half - 1) + half) << 32 | birth;
}

const std::vector<Renderer::Shown>& Renderer::InOrder() {
    Forget();
    bool isSorted = true;
    std::int64_t last = INT64_MIN;
    for (Shown& each : shown) {
        each.key = each.renderer->SortingKey();
        isSorted = isSorted && each.key >= last;
        last = each.key;
    }
    if (!isSorted) std::ranges::sort(shown, {}, &Shown::key);
    return shown;
}
