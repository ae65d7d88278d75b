#include "combat/BuffDebuffManager.h"

#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/MonsterTraits.h"

// Blasts around a cell, and what a death sets off.
// STAND-IN: they do nothing yet.

void BuffDebuffManager::Nova(const NodeRef&, int, bool) {}
void BuffDebuffManager::PurpleNova(const NodeRef&, int, bool) {}
void BuffDebuffManager::CrossBomb(const NodeRef&, int) {}
void BuffDebuffManager::CrossBombX(const NodeRef&, int) {}
void BuffDebuffManager::BigBangNova(const NodeRef&, int) {}
void BuffDebuffManager::SurpriseBox() {}
void BuffDebuffManager::SoulPiece() {}
void BuffDebuffManager::Execution() {}

// Pushes a monster a cell away from the attacker. From a corner, that is up or down if it can be.
void BuffDebuffManager::PalmLeafFan(Character& character, const NodeRef& attakerNode) {
    const Ref<Enemy> foe = character.thisEnemy;
    if (!foe || !foe->ThisNode || !attakerNode || foe->isBoss || !TraitsOf(foe->enemyType).isPushable) return;
    auto away = [](int own, int other) { return (own > other) - (own < other); };
    const int x = away(foe->ThisNode->x, attakerNode->x), y = away(foe->ThisNode->y, attakerNode->y);
    for (auto [dx, dy] : {std::pair{0, y}, {x, 0}}) {
        const NodeRef next = foe->ThisNode->GetNode(dx, dy);
        if (next && next->tile->IsMovableTileEnemy()) return foe->ForceMove(next);  // never its own cell: there it stands
    }
}
