#include <list>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "ui/UIManager.h"
#include "world/Danger.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

// Blessings and synergies that strike a place in the room, again and again. What falls belongs to the room, and is gone
// with it.

namespace {

bool IsStruckFromAbove(const NodeRef& cell) {
    const TileType floor = cell->tile->TileType;
    return (floor != TileType::Wall && floor != TileType::Empty) || FoeAt(cell);
}

NodeRef AnyCell() {
    std::vector<NodeRef> cells;
    std::ranges::copy_if(services.Grid->curMap->nodes, std::back_inserter(cells), IsStruckFromAbove);
    return cells.empty() ? nullptr : Random::Of(cells);
}

NodeRef AnyFoesCell() {
    std::vector<NodeRef> cells;
    ForEachFoe([](const Node&) { return true; }, [&](Enemy&, const NodeRef& place) { if (IsStruckFromAbove(place)) cells.push_back(place); },
               AllFoes | AskNobody | Flashing | Immortal);
    return cells.empty() ? nullptr : Random::Of(cells);
}

// A meteor is seen for a second before it strikes nine cells.
Routine Fall(NodeRef cell, int damage) {
    Show(Particles::Meteor, cell);
    co_await Seconds(1);
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    ForEachFoe(Around(cell, 1), [damage](Enemy& foe, const NodeRef&) {
        foe.BlinkTrap(0);
        Hurt(foe, damage);
    }, Monsters | Ghosts | AskGhosts);
}
RoutineHandle LetFall(const NodeRef& cell, int damage) { return services.Grid->curMap->Start(Fall(cell, damage)); }

// A row or column of the room, without its walls.
struct Line {
    bool isRow = Random::Range(0, 2) == 1;
    int at = Random::Range(1, std::max((isRow ? services.Grid->numOfY : services.Grid->numOfX) - 1, 2));

    bool Holds(const Node& cell) const { return (isRow ? cell.y : cell.x) == at; }
    Vec2 End() const {  // right, or above: the beam shines to the left, as drawn
        const Vec2 room{static_cast<float>(services.Grid->numOfX), static_cast<float>(services.Grid->numOfY)};
        return isRow ? Vec2{room.x - 0.5f, static_cast<float>(at)} : Vec2{static_cast<float>(at), room.y - 0.5f};
    }
};

}  // namespace

class Blessing_Meteor : public Blessing {
    void OnEnabled() override { Start(Strike()); }
    Routine Strike() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(Data().meteorTimeRate);
            if (const NodeRef cell = AnyCell()) co_await LetFall(cell, held->Share(Data().meteorDamageRate));
        }
    }
};
COMPONENT(Blessing_Meteor);

class Synergy_SupportRequest : public Blessing {
    void OnEnabled() override { Start(Strike()); }
    Routine Strike() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(Data().supportRequestTimeRate);
            if (const NodeRef cell = AnyFoesCell()) co_await LetFall(cell, held->Share(Data().SupportRequestDamageRate));
        }
    }
};
COMPONENT(Synergy_SupportRequest);

// A line of meteors across the room. It is marked cell by cell, since it spares the hero: a red line would warn him.
class Synergy_CarpetBombing : public Blessing {
    static constexpr float pause = 3, warning = 1, step = 0.02f;  // s
    void OnEnabled() override { Start(Strike()); }
    Routine Strike() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(pause);
            const Ref<Map> room = services.Grid->curMap;
            std::vector<NodeRef> cells;
            for (const Line line; const NodeRef& cell : room->nodes)
                if (line.Holds(*cell) && cell->tile->IsItemDropTile()) cells.insert(line.isRow ? cells.end() : cells.begin(), cell);  // from the left, or from above
            {
                std::list<Rented> marks;
                for (const NodeRef& cell : cells) marks.emplace_back(services.ObjectPools->PopFromPool(Particles::AllyAlert, cell->position));
                co_await Seconds(warning);
            }
            for (const NodeRef& cell : cells) {
                if (services.Grid->curMap != room) break;
                LetFall(cell, held->Share(Data().carpetBombingDamageRate));
                co_await Seconds(step);
            }
        }
    }
};
COMPONENT(Synergy_CarpetBombing);

class Blessing_PreciseAim : public RoomBlessing {
    void OnEnabled() override { Start(Aim()); }
    Routine Aim() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(Data().preciseAimTime);
            const NodeRef cell = AnyCell();
            if (!cell) continue;
            const Rented mark(services.ObjectPools->PopFromPool(Particles::AllyAlert, cell->position));
            co_await Seconds(Data().preciseAimAlertTime);
            Show(Particles::HellFire, cell, services.Sound->targetSFX);
            co_await Seconds(0.2);
            StrikeCell(cell, Data().preciseAimDamageRate);
        }
    }
};
COMPONENT(Blessing_PreciseAim);

// A beam across the room that hurts him, too. Nothing but a step aside helps, so it spares him while a window holds his steps.
class Blessing_Laser : public Blessing {
    static constexpr float pause = 3, warning = 1;  // s
    void OnEnabled() override { Start(Fire()); }
    Routine Fire() {
        for (;;) {
            co_await inFight;
            co_await Seconds(pause);
            const Line line;
            const Area crossed = [line](const Node& cell) { return line.Holds(cell); };
            const Ref<Map> room = services.Grid->curMap;
            if (const auto beam = services.ObjectPools->PopFromPool(Particles::Laser, line.End()); beam && !line.isRow) beam->Rotation(90);
            const bool isWarned = MayHurtHero(*room);
            {
                std::vector<Danger::Cell> cells;     // the beam itself is their sign
                if (isWarned) for (const NodeRef& cell : CellsIn(crossed)) cells.push_back({cell, warning});
                const Danger red(cells);
                co_await Seconds(warning);
            }
            if (services.Grid->curMap != room) continue;
            if (Player& hero = Hero(); isWarned && MayHurtHero(*room) && line.Holds(*hero.ThisNode) && !hero.IsBlink && !hero.IsSafeFromEffects())
                Harm(hero, {.damage = 1, .cause = "AlterType_Laser", .guards = 0});
            ForEachFoe(crossed, [this](Enemy& foe, const NodeRef&) { Hurt(foe, held->Share(Data().laserDamageRate)); }, Monsters | Ghosts);
        }
    }
    static bool MayHurtHero(const Map& room) {
        const bool isHaunted = !room.enemyList.empty() || !room.ghostList.empty();
        const bool isForFights = room.mapType == MapType::MapStage || room.mapType == MapType::MapBoss || (room.mapType == MapType::MapSpecialEnemy && isHaunted);
        return isForFights && services.Game->FloorStart() && !services.Ui->Holds(Act::Steps);
    }
};
COMPONENT(Blessing_Laser);
