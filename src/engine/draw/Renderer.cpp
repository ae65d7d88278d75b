#include <algorithm>

#include "engine/Engine.h"
#include "engine/Layers.h"
#include "engine/draw/SpriteRenderer.h"

namespace {

std::vector<Renderer::Shown> shown;
const AtStart reset(AtStart::ResetStatics, [] { shown.clear(); });

}  // namespace

void Renderer::OnEnabled() { shown.push_back({0, this}); }

// Marked only: many go in one frame when a room is left.
void Renderer::OnDisabled() {
    auto found = std::ranges::find(shown, this, &Shown::renderer);
    if (found != shown.end()) found->renderer = nullptr;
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
    std::erase_if(shown, [](const Shown& each) { return !each.renderer; });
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
