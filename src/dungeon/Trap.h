#pragma once

#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/Layers.h"
#include "framework/Managers.h"

class Animator;
class Character;
class Map;

// Every hazard and every exit of a room.
class TrapRuntimeBehaviour : public Component {
public:
    TrapRuntimeBehaviour();
    void HurtMonster(Character& monster, int damage);  // ten times as much as a hero
};

// A placed trap: an animator, and the layers it hurts.
class Trap : public TrapRuntimeBehaviour {
public:
    Trap();
    void OnCreated() override;
    bool IndexInMask(int layer) const { return checkLayer.Has(layer); }

    FIELD(LayerMask, checkLayer, {});
    Ref<Animator> animator;
};

// An exit: the room it leads to, and once that exists, the room itself, so that walking back finds it again.
class Trap_Door : public TrapRuntimeBehaviour {
public:
    Trap_Door();
    void SetBlueEye(bool isBlueEye);  // its light, for those who see it

    FIELD(int, connectMapIndex, -1);  // -1: not linked yet
    FIELD(Ref<Object>, blueEyeLight, nullptr);
    int connectMapFloor = 0;
    Ref<Map> connectMap;
    std::function<bool()> pay;        // asked when nothing else can fail any more; false: he stays where he is
    bool IsHeldByGuide() const;       // a first-time guide keeps the camp shut, or the room of the first altars
};
