#pragma once

#include <functional>
#include <vector>

#include "dungeon/Node.h"
#include "engine/Ref.h"

class Character;
class Enemy;

// ---- One cell ----

// Who is struck on a cell, and where the blow meets him. The ghost king can't be struck himself: his core stands for him,
// on a cell of its own. So nobody but this file and his own needs to know him.
struct Foe {
    Ref<Enemy> enemy;                                // none: nobody
    NodeRef cell;
    bool isCore = false;                             // Tile::IsAttackableTile knows nobody there: HeroAttack::Lands does
    explicit operator bool() const { return bool(enemy); }
    bool Guards() const;                             // keeps a blow from him, and is seen: asked once for each
};
Foe FoeAt(const NodeRef& cell);
Foe FoeOf(Enemy& enemy);                             // the same for one who is known
Vec2 WoundOf(const Character& victim);               // where it is seen that he was struck

// Whether what strikes that cell can hurt him now, whatever it is: hands protect some bodies, Arc is mostly shut, and the
// ghost king is open only where his core is.
bool IsOpenAt(const Enemy& enemy, const NodeRef& cell);

// ---- Areas ----

using Area = std::function<bool(const Node& cell)>;
constexpr int wholeRoom = 1000;                      // cells
Area Around(const NodeRef& centre, int cells);       // a square
Area Row(const NodeRef& centre, int cells = wholeRoom);
Area Column(const NodeRef& centre, int cells = wholeRoom);
Area RowAndColumn(const NodeRef& centre, int cells = wholeRoom);
Area Diagonals(const NodeRef& centre, int cells = wholeRoom);
Area Ahead(const NodeRef& from, Direction way);      // its own cell is not in it
Area Facing(const NodeRef& from, Direction way, bool (*isIn)(int ahead, int aside));  // turns with who looks that way
std::vector<NodeRef> CellsIn(const Area& area);      // of this room
std::vector<NodeRef> LineOfFire(const NodeRef& from, Direction way);  // the next cells, up to a wall or whatever blocks
bool IsOnHisCell(Vec2 shot);                         // cells count: the hero's body may still be hopping off one that is struck
bool HasLeftRoom(Vec2 shot);                         // and is a cell away from it
NodeRef CoverAt(Vec2 place);                         // what ends a shot that is there: a wall, a door, a pot; none: it flies on

// Calls `strike` for each foe in the room that stands in the area and can be struck now: for monsters, then ghosts,
// then the ghost king, whose place is that of his core. Any of them may die of it, others too.
enum FoeKinds {
    Monsters = 1, Ghosts = 2, GhostKing = 4, AllFoes = 7,
    AskGhosts = 8,                                   // ghosts must be attackable, as monsters must
    AskNobody = 16,                                  // also who can't be attacked just now
    Flashing = 32,                                   // also who still flashes from another effect
    Immortal = 64,
};
void ForEachFoe(const Area& area, const std::function<void(Enemy& foe, const NodeRef& place)>& strike, int kinds = AllFoes);

// Of the monsters and ghosts in the room that can be attacked.
Ref<Enemy> NearestFoe(Vec2 place, const std::function<bool(const Enemy& foe)>& suits);

// The ghost king, if he is here; else the nearest monster or ghost, whatever protects it. At an infinite distance it doesn't count.
Foe KingOrNearest(const std::function<float(const Enemy& foe, const Node& cell)>& distance);
