#include "world/Danger.h"

#include <algorithm>

#include "dungeon/Tile.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Tween.h"
#include "engine/draw/SpriteRenderer.h"
#include "world/Box.h"

COMPONENT(DangerMark);

constexpr float late = 0.15f;                         // s: a blow may fall a frame later, and a shot needs a moment to pass
constexpr float flashTime = 0.07f, fadeTime = 0.2f;  // s, after the blow

static std::vector<const Danger*> announced;
static const AtStart reset(AtStart::ResetStatics, [] { announced.clear(); });

// Now, or once he has broken or opened what is there: he can do so before the blow. A shut door he can't.
static bool CanBeStoodOn(const NodeRef& cell) {
    if (!cell || !cell->tile || cell->tile->TileType == TileType::Empty) return false;
    if (cell->tile->IsDoor() && !cell->tile->ActiveCharacter() && !cell->tile->IsMovableTile()) return false;
    return !cell->tile->IsBlockedTile() || cell->tile->TileTrigger == TileTrigger::Box || cell->tile->Trigger<DestroyObstacle>();
}

Danger::Danger(const std::vector<Cell>& cells, Look look, float lasts) {
    for (auto& [cell, seconds] : cells) {
        if (!CanBeStoodOn(cell)) continue;
        struck.push_back({cell, Clock::time + seconds, Clock::time + seconds + lasts});
        if (look == Unlit) continue;
        Object& mark = Assets::Template("Dungeon/Danger").Copy(cell->position);
        mark.Find<DangerMark>()->Begin(seconds, lasts);
        marks.push_back(&mark);
    }
    announced.push_back(this);
}

static std::vector<Danger::Cell> AtOnce(const std::vector<NodeRef>& cells, float seconds) {
    std::vector<Danger::Cell> all;
    for (const NodeRef& cell : cells) all.push_back({cell, seconds});
    return all;
}

Danger::Danger(const std::vector<NodeRef>& cells, float seconds, float lasts) : Danger(AtOnce(cells, seconds), Red, lasts) {}

// Marks whose blow has fallen flash, and end by themselves.
Danger::~Danger() {
    std::erase(announced, this);
    for (std::size_t i = 0; i < marks.size(); ++i)
        if (marks[i] && Clock::time < struck[i].end - Clock::instant) marks[i]->Destroy();
}

std::vector<Danger::Cell> Danger::All() {
    std::vector<Cell> all;
    for (const Danger* danger : announced)
        for (auto& [cell, time, end] : danger->struck)
            if (Clock::time < end + late) all.push_back({cell, std::max(static_cast<float>(time - Clock::time), 0.0f)});
    return all;
}

bool Danger::IsAt(Vec2 place) {
    for (const Danger* danger : announced)
        for (auto& [cell, time, end] : danger->struck)
            if (Clock::time < end + late && Distance(cell->position, place) < 0.5f) return true;
    return false;
}

void DangerMark::Begin(float seconds, float lasts) {
    fill->LocalScale(0.12f);
    Tween::Scale(*fill, 1, seconds).SetEase(Ease::Linear);
    Start(Glow(seconds, lasts));
}

Routine DangerMark::Glow(float seconds, float lasts) {
    SpriteRenderer& red = *fill->Find<SpriteRenderer>();
    co_await Seconds(seconds);
    red.sprite = "Danger_Flash";
    co_await Seconds(flashTime);
    if (lasts > flashTime) {
        red.sprite = "Danger_Fill";
        co_await Seconds(lasts - flashTime);
    }
    Tween::Fade(red, 0, fadeTime);
    Tween::Fade(*ThisObject().Find<SpriteRenderer>(), 0, fadeTime);
    co_await Seconds(fadeTime);
    ThisObject().Destroy();
}
