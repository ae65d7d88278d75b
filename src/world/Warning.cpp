#include "world/Warning.h"

#include <algorithm>

#include "dungeon/Tile.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Tween.h"
#include "engine/draw/SpriteRenderer.h"

COMPONENT(DangerMark);

constexpr float flashTime = 0.07f, fadeTime = 0.2f;  // s, after the blow

static std::vector<DangerMark*> marksShown;
static const AtStart reset(AtStart::ResetStatics, [] { marksShown.clear(); });

void DangerMark::OnEnabled() { marksShown.push_back(this); }
void DangerMark::OnDisabled() { std::erase(marksShown, this); }
bool DangerMark::IsAt(Vec2 place) {
    return std::ranges::any_of(marksShown, [&](DangerMark* mark) {
        return mark->fill->LocalScale().x < 0.99f && Distance(mark->ThisObject().Position(), place) < 0.5f;
    });
}

void DangerMark::Begin(float seconds) {
    fill->LocalScale(0.12f);
    Tween::Scale(*fill, 1, seconds).SetEase(Ease::Linear).OnComplete(this, [this] {
        SpriteRenderer& red = *fill->Find<SpriteRenderer>();
        red.colour = Color{1, 1, 1, 1};
        red.sprite = "Danger_Flash";
        Tween::Fade(red, 0, fadeTime).SetDelay(flashTime);
        Tween::Fade(*ThisObject().Find<SpriteRenderer>(), 0, fadeTime).SetDelay(flashTime).OnComplete(this, [this] { ThisObject().Destroy(); });
    });
}

Warning::Warning(const std::vector<NodeRef>& cells, float seconds) {
    for (const NodeRef& cell : cells) {
        if (!cell || !cell->tile || !(cell->tile->IsFloorTileEnemy() || cell->tile->ActiveCharacter())) continue;
        Object& mark = Assets::Template("Dungeon/Danger").Copy(cell->position);
        mark.Find<DangerMark>()->Begin(seconds);
        marks.push_back(&mark);
    }
}

// A blow that was stopped takes its cells along; one that fell lets them flash.
Warning::~Warning() {
    for (auto& mark : marks)
        if (mark && mark->Find<DangerMark>()->fill->LocalScale().x < 0.99f) mark->Destroy();
}
