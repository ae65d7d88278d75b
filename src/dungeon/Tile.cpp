#include "dungeon/Tile.h"

#include <algorithm>
#include <array>
#include <optional>

#include "characters/HeroAttack.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/Door.h"
#include "dungeon/ShortCutDoor.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

using enum TileTrigger;

static bool IsDoorTrigger(TileTrigger trigger) {
    return trigger == Door || trigger == SpecialDoor || trigger == StageClearDoor || trigger == ShortCutDoor;
}

static bool Blocks(TileTrigger trigger) {
    switch (trigger) {
    case Obstacle: case ArrowTrap: case ThornStone: case PlayerSelect: case NPC: case Box: case Alter: case Cage: case Gate:
    case LeaderBoard: case DestinyAlter: case BalanceAlter: case Arcade: case Chest: case PetBox: case GoldenGhoulStatue: return true;
    default: return false;
    }
}

// ---- Who stands here ----

static bool IsLiving(const Ref<Character>& character) {
    return character && character->IsActiveAndEnabled() && character->ExistHP();
}

Ref<Character> Tile::ActiveCharacter() {
    if (IsLiving(character)) return character;
    character = nullptr;  // dead or gone
    if (TileTrigger != Obstacle || !triggerObj || !triggerObj->IsActive()) return nullptr;
    auto obstacle = triggerObj->Find<Character>();  // some monsters are obstacles themselves
    if (IsLiving(obstacle) && obstacle->ThisNode == thisNode.lock()) character = obstacle;
    return character;
}

bool Tile::TryOccupy(Character& occupant) {
    auto present = ActiveCharacter();
    if (present && present != Ref(&occupant)) return false;
    character = &occupant;
    return true;
}

bool Tile::Release(const Character& occupant) {
    if (character.Id() != occupant.Id()) return false;
    character = nullptr;
    return true;
}

// ---- Questions ----

bool Tile::IsBlockedTile() const { return TileType == ::TileType::Wall || Blocks(TileTrigger); }
bool Tile::IsEmptyTile() { return !IsBlockedTile() && !ActiveCharacter(); }
bool Tile::IsDoor() const { return IsDoorTrigger(TileTrigger); }

bool Tile::IsItemDropTile() const {
    return TileType == ::TileType::Floor || TileType == ::TileType::Swamp || TileType == ::TileType::Frozen;
}
bool Tile::IsFloorTile() { return (IsItemDropTile() || TileType == ::TileType::DropFloor) && IsEmptyTile(); }
bool Tile::IsFloorTileEnemy() { return IsFloorTile() && !IsDoor() && TileTrigger != VideoTape; }
bool Tile::IsSpawnTile() { return IsItemDropTile() && IsEmptyTile() && !IsDoor() && TileTrigger != VideoTape; }
bool Tile::IsSpawnSwamp() { return TileType == ::TileType::Floor && IsSpawnTile(); }
bool Tile::IsMovableTileEnemy() { return IsEmptyTile() && !IsDoor() && TileTrigger != VideoTape; }

bool Tile::IsMovableTile() {
    if (!IsEmptyTile() || TileTrigger == VideoTape) return false;
    if (!IsDoor() || !triggerObj) return true;
    return TileTrigger == ShortCutDoor ? Trigger<class ::ShortCutDoor>()->isUnLock : Trigger<class ::Door>()->isUnLock;
}

bool Tile::IsCharacter() {
    auto occupant = ActiveCharacter();
    if (!occupant || occupant == Ref<Character>(services.Game->CurPlayer())) return false;
    return !occupant->thisEnemy || occupant->thisEnemy->enemyType != MonsterType::ArcadeEnemyBox;
}

// ---- Does a blow land? ----

bool HoldsShieldAhead(const Character& monster) {
    const std::string& name = monster.ThisObject().name;
    return name.find("DarkKnight") != name.npos || name.find("RedKnight") != name.npos || name.find("General") != name.npos;
}

namespace {

// The steps that a question has, beside those that all have.
struct BlowRules {
    std::optional<int> attackLayer = {};
    std::optional<float> accuracy = {};
    bool isVision = false, hasShieldRoll = true;
    const Node* attacker = nullptr;         // from there a shield can be held ahead
};

void ShowBlock(Character& target, Particles effect) {
    services.ObjectPools->PopFromPool(effect, target.ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->shieldSFX);
}

// A shield stops the blow, but some heroes and blessings still get a part of it through. True: all of it.
bool PassesShield(Character& target) {
    auto& game = *services.Game;
    auto& buffs = *services.Buffs;
    ShowBlock(target, Particles::Shield);
    Player& hero = *game.CurPlayer();
    auto damage = static_cast<float>(hero.GetDamage());
    bool isVisionMage = game.selectedPlayerType == PlayerType::VisionMage;
    if (buffs.Has(AlterType::GoblinClub) && !isVisionMage) buffs.DefencedAttack(target, damage, buffs.Data().goblinClubDamageRate + hero.DefencedAttackRate);
    if (hero.DefencedAttackRate <= 0) return false;
    if (hero.thisPlayerAttack->PassesGuard()) return true;
    if (isVisionMage || buffs.Has(AlterType::GoblinClub)) return false;
    buffs.DefencedAttack(target, damage, hero.DefencedAttackRate);
    return false;
}

bool Faces(const Character& guard, const Node& attacker) {
    const Node& own = *guard.ThisNode;
    switch (guard.Direction()) {
    case Direction::Up: return own.x == attacker.x && own.y < attacker.y;
    case Direction::Down: return own.x == attacker.x && attacker.y < own.y;
    case Direction::Left: return own.y == attacker.y && attacker.x < own.x;
    case Direction::Right: return own.y == attacker.y && own.x < attacker.x;
    default: return false;
    }
}

// In a corner or a doorway, with shields before him: he could only wait for his end.
bool IsShutIn(const Node& attacker) {
    using enum Direction;
    return std::ranges::all_of(std::array{Up, Down, Left, Right}, [&attacker](Direction way) {
        const NodeRef next = attacker.GetNode(way);
        const auto guard = next ? next->tile->ActiveCharacter() : nullptr;
        return !next || (guard ? HoldsShieldAhead(*guard) && Faces(*guard, attacker) : !next->tile->IsMovableTile());
    });
}

bool Lands(Tile& tile, const BlowRules& rules) {
    auto target = tile.ActiveCharacter();
    if (!target || !target->thisEnemy || target == Ref<Character>(services.Game->CurPlayer())) return false;
    if (rules.attackLayer && !IndexInMask(*rules.attackLayer, target->ThisObject().layer)) return false;
    if (!(rules.isVision ? target->thisEnemy->IsAttackAbleVision() : target->thisEnemy->IsAttackAble())) return false;

    if (target->FirstBlock) {
        target->FirstBlock = false;
        ShowBlock(*target, Particles::PerfectShield);
        return false;
    }
    if (rules.accuracy && *rules.accuracy < Random::Range(0.0f, 100.0f)) {
        services.ObjectPools->PopFromPool(Particles::Miss, target->ThisObject().Position());
        return false;
    }
    if (rules.hasShieldRoll && Random::Range(0.0f, 100.0f) < target->GetShieldRate()) return PassesShield(*target);
    if (target->IsImmotal) {
        ShowBlock(*target, Particles::PerfectShield);
        return false;
    }
    if (!rules.attacker || !HoldsShieldAhead(*target) || !Faces(*target, *rules.attacker)) return true;
    if (!target->thisEnemy->isBoss && IsShutIn(*rules.attacker)) return true;
    return services.Buffs->BreaksGuards() || PassesShield(*target);
}

}  // namespace

bool Tile::IsAttackableTile(float accuracy) { return Lands(*this, {.accuracy = accuracy}); }
bool Tile::IsAttackableTile(int attackLayer) { return Lands(*this, {.attackLayer = attackLayer}); }
bool Tile::IsAttackableTile(int attackLayer, float accuracy) { return Lands(*this, {.attackLayer = attackLayer, .accuracy = accuracy}); }

bool Tile::IsAttackableTile(const NodeRef& attackerNode, int attackLayer, float accuracy) {
    return Lands(*this, {.attackLayer = attackLayer, .accuracy = accuracy, .attacker = attackerNode.get()});
}

bool Tile::IsAttackableTile(const NodeRef& attackerNode, int attackLayer) {
    return Lands(*this, {.attackLayer = attackLayer, .attacker = attackerNode.get()});
}

bool Tile::IsAttackableTileVision(const NodeRef&, int attackLayer, float accuracy) {
    return Lands(*this, {.attackLayer = attackLayer, .accuracy = accuracy, .isVision = true, .hasShieldRoll = false});
}

bool Tile::IsAttackableTileProjectile(const NodeRef&, int attackLayer) {
    auto target = ActiveCharacter();
    return target && target->thisEnemy && target != Ref<Character>(services.Game->CurPlayer()) &&
           IndexInMask(attackLayer, target->ThisObject().layer) && target->thisEnemy->IsAttackAble();
}
