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

// Since the last picture a few have come or moved: only they are sorted, and merged with the others.
const std::vector<Renderer::Shown>& Renderer::InOrder() {
    static std::vector<Shown> kept, moved;
    Forget();
    kept.clear(), moved.clear();
    for (Shown& each : shown) {
        each.key = each.renderer->SortingKey();
        if (!kept.empty() && each.key < kept.back().key) {
            const bool isAlone = kept.size() < 2 || each.key > kept[kept.size() - 2].key;  // who stands too far back
            moved.push_back(isAlone ? std::exchange(kept.back(), each) : each);
        } else {
            kept.push_back(each);
        }
    }
    if (moved.empty()) return shown;
    std::ranges::sort(moved, {}, &Shown::key);
    std::ranges::merge(kept, moved, shown.begin(), {}, &Shown::key, &Shown::key);
    return shown;
}
