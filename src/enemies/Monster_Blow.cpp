#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Monster.h"
#include "flow/GameManager.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

// ---- Which cells ----

static Area AreaOf(BlowShape shape, const NodeRef& own, Direction way) {
    switch (shape) {
    case BlowShape::Beside: return RowAndColumn(own, 1);
    case BlowShape::Around: return Around(own, 1);
    case BlowShape::Cross: return RowAndColumn(own, 2);
    case BlowShape::Block: return Facing(own, way, [](int ahead, int aside) { return (ahead == 1 || ahead == 2) && std::abs(aside) <= 1; });
    default: return Facing(own, way, [](int ahead, int aside) { return ahead >= 0 && ahead <= 2 && std::abs(aside) <= 1; });  // BlockAndSides
    }
}

std::vector<NodeRef> Monster::BlowCells(const NodeRef& target) {
    if (blowShape == BlowShape::Target || blowShape == BlowShape::Far) return {target};
    if (target == ThisNode && blowShape >= BlowShape::Block) return {};  // it faces nobody
    if (blowShape == BlowShape::Line) return LineOfFire(ThisNode, Direction());
    std::vector<NodeRef> cells = CellsIn(AreaOf(blowShape, ThisNode, Direction()));
    std::erase(cells, ThisNode);
    return cells;
}

std::vector<Danger::Cell> Monster::Threatened(float seconds) {
    std::vector<Danger::Cell> cells;
    for (const NodeRef& cell : AttackNode) cells.push_back({cell, seconds});
    return cells;
}

// ---- What the player reads ----

Routine Monster::Announce(float seconds) {
    const bool isRed = blowShape != BlowShape::Target;
    const std::vector<Danger::Cell> cells = Threatened(seconds);
    const Danger danger(cells, isRed ? Danger::Red : Danger::Unlit);
    services.Sound->PlayOneShotSFX(isRed ? services.Sound->enemyWindUpSFX : services.Sound->enemyWarningSFX);
    const Vec2 head = thisRenderer->ThisObject().ToWorld() * Vec2{0, thisRenderer->sprite->bounds.Max().y + 0.2f};
    const Rented sign(isRed ? nullptr : services.ObjectPools->PopFromPool(Particles::AttackWait, head));
    float last = seconds;
    if (isRed)                                         // until the shot is there, too
        for (auto& cell : cells) last = std::max(last, cell.seconds);
    co_await Seconds(last);
}

Routine Monster::StrikeArea(Area area, NodeRef at, Warned blow) {
    auto show = [&](Particles kind) { return kind == Particles::Total ? nullptr : services.ObjectPools->PopFromPool(kind, at->position); };
    {
        const Danger red(area, blow.seconds);
        const Rented sign(show(blow.sign));
        co_await Seconds(blow.seconds);
    }
    show(blow.effect);
    if (blow.sound) services.Sound->PlayOneShotSFX((*services.Sound).*blow.sound);
    Player& hero = *services.Game->CurPlayer();
    if (!hero.ThisNode || !area(*hero.ThisNode)) co_return;
    const std::optional<int> damage = blow.damage > 0 ? std::optional(blow.damage) : std::nullopt;
    if (Harm(hero, {.damage = damage, .by = this, .from = blow.isHisOwn ? std::nullopt : std::optional(at->position), .guards = blow.guards}) && blow.reverses) hero.ReverseControls();
}
