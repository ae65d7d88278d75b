#include "characters/HeroAttack.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "framework/MyMath.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"

// What several heroes do.

void HeroAttack::Gust(Direction way, Particles seen, std::function<void(Character&)> strike) { Start(GustOn(hero->ThisNode, way, seen, std::move(strike))); }

Routine HeroAttack::GustOn(NodeRef from, Direction way, Particles seen, std::function<void(Character&)> strike) {
    const Ref<Map> room = services.Grid->curMap;
    for (NodeRef cell = from->GetNode(way); cell; from = std::exchange(cell, cell->GetNode(way))) {
        const Foe foe = FoeAt(cell);
        if (cell->tile->IsBlockedTile() && !foe.isCore) co_return;  // it runs on behind the ghost king's core
        if (const auto wind = services.ObjectPools->PopFromPool(seen, cell->position)) wind->Rotation(TurnTo(way));
        const Ref<Character> aim = Target;  // of a blow that is on its way meanwhile
        if (foe.isCore || (foe && cell->tile->IsAttackableTile(from, skillCheckLayer, hero->Accuracy))) strike(*foe.enemy);
        Target = aim;
        co_await Seconds(0.1);
        if (room != services.Grid->curMap) co_return;  // the next cell may be gone with it
    }
}

// In a doorway that a boss fills he would be caught.
static bool LeadsOn(const NodeRef& cell, const NodeRef& foe) {
    return std::ranges::any_of(std::array{Direction::Up, Direction::Left, Direction::Right, Direction::Down}, [&](Direction way) {
        const NodeRef next = cell->GetNode(way);
        if (!next || next == foe || next->tile->TileType == TileType::Empty || next->tile->IsBlockedTile() || next->tile->IsDoor()) return false;
        const Ref<Character> there = next->tile->ActiveCharacter();
        return !there || !there->thisEnemy || !there->thisEnemy->isBoss;
    });
}

bool HeroAttack::LandBeside(const NodeRef& foe) {
    NodeRef place = hero->ThisNode;
    if (foe)
        for (Direction way : {Direction::Up, Direction::Left, Direction::Right, Direction::Down})
            if (const NodeRef beside = foe->GetNode(way); beside && beside->tile->IsSpawnTile() && LeadsOn(beside, foe)) {
                place = beside;
                break;
            }
    if (!place || hero->IsDrop || !hero->TryTransferNodeOccupancy(place)) return false;
    hero->thisPlayerMove->Halt();
    hero->ThisObject().Position(place->position);
    hero->DrawOnRow(place->y);
    hero->thisPlayerMove->ConnectCheck();
    return true;
}

void HeroAttack::StrikeRoom(Particles seen, const std::function<void(Enemy&, const NodeRef&)>& strike) {
    ForEachFoe(Around(hero->ThisNode, wholeRoom), [&](Enemy& foe, const NodeRef& place) {
        const bool isMissed = !Chance(hero->Accuracy), isSafe = foe.IsImmotal;
        Show(isMissed ? Particles::Miss : isSafe ? Particles::PerfectShield : seen, place);
        if (!isMissed && !isSafe && foe.ExistHP()) strike(foe, place);
    }, AllFoes | Flashing | Immortal);
}

void HeroAttack::StrikeAll(const Area& area, LayerMask layers, const std::function<void(Character&)>& strike, int kinds) {
    ForEachFoe(area, [&](Enemy& foe, const NodeRef& cell) {
        if (cell->tile->IsAttackableTile(layers, hero->Accuracy)) strike(foe);
    }, kinds & ~GhostKing);
    if (!(kinds & GhostKing)) return;
    ForEachFoe(area, [&](Enemy& king, const NodeRef& core) {
        if (king.IsSafeFromEffects()) Show(Particles::PerfectShield, core);
        else strike(king);
    }, GhostKing | Flashing | Immortal);
}

void HeroAttack::SkillNova(const Character& target, float rate) {
    const float damage = rate * static_cast<float>(hero->GetDamage());
    services.Buffs->Nova(target.ThisNode, MyMath::CeilToInt(damage * services.Buffs->Data().novaDamageRate));
}

void HeroAttack::SpendBlood(int points, std::string_view cause) {
    services.Progression->BeHit = cause;
    hero->attackedEnemy = nullptr;
    hero->SetHP(hero->HP() - points);
    hero->HPReduce();
    hero->Blink(0);
}
