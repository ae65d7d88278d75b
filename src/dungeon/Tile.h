#pragma once

#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/Component.h"

class Character;

// What a cell is made of, what stands on it and who. Walking, spawning, drops, paths and blows ask its questions and
// never look at objects themselves. Who places, opens, moves or removes something on a cell writes that here.
class Tile {
public:
    // One character at a time.
    Ref<Character> ActiveCharacter();       // the occupant while it lives and stands here
    bool TryOccupy(Character& occupant);
    bool Release(const Character& occupant);

    // The behaviour behind the trigger: `tile->Trigger<Door>()`.
    template <class T>
    Ref<T> Trigger() const { return triggerObj ? triggerObj->template Find<T>() : nullptr; }
    void SetTrigger(::TileTrigger trigger, Ref<Object> object) { TileTrigger = trigger, triggerObj = object; }

    bool IsBlockedTile() const;             // a wall, or something that blocks
    bool IsEmptyTile();                     // neither blocked nor occupied
    bool IsItemDropTile() const;
    bool IsFloorTile();
    bool IsFloorTileEnemy();
    bool IsSpawnTile();
    bool IsSpawnSwamp();
    bool IsMovableTile();                   // the hero may step here: open doors and holes too
    bool IsMovableTileEnemy();
    bool IsDoor() const;
    bool IsCharacter();                     // a living monster that can be struck

    // Whether a blow at the one who stands here lands. It rolls, spends the first block and shows what was blocked: ask
    // once for each blow, never as a mere question. Layers are a mask.
    bool IsAttackableTile(float accuracy);
    bool IsAttackableTile(int attackLayer);
    bool IsAttackableTile(int attackLayer, float accuracy);
    bool IsAttackableTile(const NodeRef& attackerNode, int attackLayer, float accuracy);
    bool IsAttackableTile(const NodeRef& attackerNode, int attackLayer);
    bool IsAttackableTileVision(const NodeRef& attackerNode, int attackLayer, float accuracy);
    bool IsAttackableTileProjectile(const NodeRef& attackerNode, int attackLayer);

    std::weak_ptr<Node> thisNode;
    ::TileType TileType = ::TileType::Empty;
    ::TileTrigger TileTrigger = ::TileTrigger::Empty;
    Ref<Object> triggerObj, floorObj;
    Ref<Character> character;
};

bool HoldsShieldAhead(const Character& monster);  // no blow from the side that it looks to gets through, unless it shuts him in

constexpr bool IndexInMask(int mask, int layer) { return mask >> layer & 1; }
