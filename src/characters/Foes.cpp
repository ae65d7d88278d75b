#include "characters/Foes.h"

#include "bosses/Boss_Ghost.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/PlayerTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

Foe FoeAt(const NodeRef& cell) {
    if (!cell) return {};
    if (cell->tile->IsCharacter()) return {cell->tile->ActiveCharacter()->thisEnemy, cell};
    const auto core = cell->tile->Trigger<Boss_Ghost_Core>();
    return core ? Foe{core->Ghost, cell, true} : Foe{};
}

// After each hit the core is nowhere for a moment; then the king himself says where.
Foe FoeOf(Enemy& enemy) {
    const auto core = services.Grid->curMap->ghostCore;
    if (!core || core->Ghost != Ref(&enemy)) return {&enemy, enemy.ThisNode};
    return {&enemy, core->ThisNode ? core->ThisNode : enemy.ThisNode, true};
}

// Only a vision mage strikes the ghost king himself.
Vec2 WoundOf(const Character& victim) {
    const bool isSeen = !victim.thisEnemy || services.Game->selectedPlayerType == PlayerType::VisionMage;
    const Foe foe = isSeen ? Foe{} : FoeOf(*victim.thisEnemy);
    return foe.isCore ? foe.cell->position : victim.ThisObject().Position();
}

bool IsOpenAt(const Enemy& enemy, const NodeRef& cell) {
    const auto core = services.Grid->curMap->ghostCore;
    return enemy.IsAttackAble() || (cell && core && core->Ghost == Ref(&enemy) && core->ThisNode == cell);
}

bool Foe::Guards() const {
    const bool isBlocked = Chance(enemy->GetShieldRate());
    if (!isBlocked && !enemy->IsImmotal) return false;
    services.ObjectPools->PopFromPool(isBlocked ? Particles::Shield : Particles::PerfectShield, cell->position);
    services.Sound->PlayOneShotSFX(services.Sound->shieldSFX);
    return true;
}

void ForEachFoe(const Area& area, const std::function<void(Enemy&, const NodeRef&)>& strike, int kinds) {
    const Ref<Map> room = services.Grid->curMap;
    auto strikeAt = [&](const Ref<Enemy>& foe, const NodeRef place) {  // a copy: the blow may move him
        if (!foe || !place || (foe->IsBlinkTrap && !(kinds & Flashing)) || (foe->IsImmotal && !(kinds & Immortal))) return;
        if (area(*place)) strike(*foe, place);
    };
    auto walk = [&](std::vector<Ref<Enemy>>& list, bool isAsked) {
        for (std::size_t i = list.size(); i-- > 0;) {
            if (i >= list.size()) continue;  // some died of the last one
            const Ref<Enemy> foe = list[i];
            if (foe && (!isAsked || IsOpenAt(*foe, foe->ThisNode))) strikeAt(foe, foe->ThisNode);
        }
    };
    if (kinds & Monsters) walk(room->enemyList, !(kinds & AskNobody));
    if (kinds & Ghosts) walk(room->ghostList, kinds & AskGhosts);
    if (kinds & GhostKing && room->ghostCore) strikeAt(room->ghostCore->Ghost, room->ghostCore->ThisNode);
}

Ref<Enemy> NearestFoe(Vec2 place, const std::function<bool(const Enemy&)>& suits) {
    Ref<Enemy> nearest;
    float least = std::numeric_limits<float>::infinity();
    const Map& room = *services.Grid->curMap;
    for (auto* list : {&room.enemyList, &room.ghostList}) {
        for (const Ref<Enemy>& foe : *list) {
            if (!foe || !foe->ThisNode || !foe->ExistHP() || !foe->IsAttackAble() || !suits(*foe)) continue;
            const float distance = Distance(foe->ThisObject().Position(), place);
            if (distance < least) nearest = foe, least = distance;
        }
    }
    return nearest;
}

Foe KingOrNearest(const std::function<float(const Enemy&, const Node&)>& distance) {
    const Map& room = *services.Grid->curMap;
    if (room.ghostCore && room.ghostCore->Ghost) return FoeOf(*room.ghostCore->Ghost);
    Foe nearest;
    float least = std::numeric_limits<float>::infinity();
    for (auto* list : {&room.enemyList, &room.ghostList}) {
        for (const Ref<Enemy>& foe : *list) {
            const float away = foe && foe->ThisNode ? distance(*foe, *foe->ThisNode) : least;
            if (away < least) nearest = FoeOf(*foe), least = away;
        }
    }
    return nearest;
}

// ---- Areas ----

static Area Near(const NodeRef& centre, int cells, bool (*isOn)(int x, int y)) {
    return [centre, cells, isOn](const Node& cell) {
        const int x = std::abs(cell.x - centre->x), y = std::abs(cell.y - centre->y);
        return x <= cells && y <= cells && isOn(x, y);
    };
}
Area Around(const NodeRef& centre, int cells) { return Near(centre, cells, [](int, int) { return true; }); }
Area Row(const NodeRef& centre, int cells) { return Near(centre, cells, [](int, int y) { return y == 0; }); }
Area Column(const NodeRef& centre, int cells) { return Near(centre, cells, [](int x, int) { return x == 0; }); }
Area RowAndColumn(const NodeRef& centre, int cells) { return Near(centre, cells, [](int x, int y) { return x == 0 || y == 0; }); }
Area Diagonals(const NodeRef& centre, int cells) { return Near(centre, cells, [](int x, int y) { return x == y; }); }

Area Ahead(const NodeRef& from, Direction way) {
    return [from, way](const Node& cell) {
        const int x = cell.x - from->x, y = cell.y - from->y;
        switch (way) {
        case Direction::Up: return x == 0 && y > 0;
        case Direction::Down: return x == 0 && y < 0;
        case Direction::Left: return y == 0 && x < 0;
        case Direction::Right: return y == 0 && x > 0;
        default: return false;
        }
    };
}

Area Facing(const NodeRef& from, Direction way, bool (*isIn)(int ahead, int aside)) {
    return [from, isIn, ahead = WayOf(way)](const Node& cell) {
        const Vec2 to{static_cast<float>(cell.x - from->x), static_cast<float>(cell.y - from->y)};
        return isIn(static_cast<int>(to.x * ahead.x + to.y * ahead.y), static_cast<int>(to.x * ahead.y - to.y * ahead.x));
    };
}

std::vector<NodeRef> LineOfFire(const NodeRef& from, Direction way) {
    const Vec2 step = WayOf(way);
    std::vector<NodeRef> cells;
    for (NodeRef cell = from; cell && step != Vec2{};) {
        cell = cell->GetNode(static_cast<int>(step.x), static_cast<int>(step.y));
        if (!cell || cell->tile->IsBlockedTile()) break;
        cells.push_back(cell);
    }
    return cells;
}

bool IsOnHisCell(Vec2 shot) {
    const Player& hero = *services.Game->CurPlayer();
    return hero.ThisNode && services.Grid->GetNode(shot) == hero.ThisNode;
}

bool HasLeftRoom(Vec2 shot) {
    const GridManager& grid = *services.Grid;
    return shot.x < -1 || shot.y < -1 || shot.x > static_cast<float>(grid.numOfX + 1) || shot.y > static_cast<float>(grid.numOfY + 1);
}

// Whoever blocks his cell himself is struck, and no cover. A slanting shot passes between two corners.
NodeRef CoverAt(Vec2 place) {
    constexpr float reach = 0.45f;
    const NodeRef cell = services.Grid->GetNode(place);
    if (!cell || Distance(cell->position, place) >= reach || cell->tile->ActiveCharacter()) return nullptr;
    return (cell->tile->IsBlockedTile() || cell->tile->IsDoor()) && !FoeAt(cell) ? cell : nullptr;
}

std::vector<NodeRef> CellsIn(const Area& area) {
    std::vector<NodeRef> cells;
    std::ranges::copy_if(services.Grid->curMap->nodes, std::back_inserter(cells), [&](const NodeRef& cell) { return area(*cell); });
    return cells;
}
