#pragma once

#include "data/EffectTypes.h"
#include "dungeon/Node.h"
#include "engine/Collider.h"
#include "engine/Saved.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/Managers.h"
#include "framework/TickBinding.h"

enum class InventoryItemType : int;
enum class ItemType : int;
class Enemy;
class Map;
class Player;

// Something to pick up. It hops out of what held it, lands, and serves whoever touches it.
class Item : public Component, public ILowFrequencyTickable {
public:
    Item();
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void LowFrequencyTick(float elapsedTime) override;

    void ItemIconSet();                        // after its kind and value were set
    static void GainGold(int amount);          // counts for the run, too
    static void HandGold(int amount);          // the same, seen and heard; none has lain there
    static void TakeAll(const Map& room, bool (Item::*isWanted)() const = nullptr);  // for who doesn't come back
    void GoldBombStart();                      // gold that explodes, unless somebody takes it
    void Magnet();                             // flies to the hero
    bool IsMagnetPossible() const;
    bool IsAutoMagnet() const;                 // too dear to be left behind
    bool ComesAlong() const;                   // with who leaves the room: what flies to him, too

    FIELD(Ref<SpriteRenderer>, itemIcon, nullptr);
    FIELD(Ref<Collider>, itemCollider, nullptr);
    FIELD(float, artifactAutoGetTime, 2);      // s
    ItemType itemType;
    int itemValue = 0;
    Particles beam = Particles::Total;         // shows from afar that it is rare
    Ref<Object> lay;                           // that beam, while it lies there
    Saved<bool>* once = nullptr;               // noted when he takes it, which is for good; none: no such prize

private:
    void Land(int version);
    void LeaveBlockedCell();
    Routine GoldBombAct();
    Routine MagnetActive();
    int BombDamage() const;
    void Explode(int damage);
    void Take();

    // What it does (Item_Effects.cpp)
    void Serve(Player& hero);
    void AddToInventory(InventoryItemType item);

    NodeRef thisNode;
    Ref<Map> owningMap;
    Handle tick;
    bool onGround = false, magnetActive = false, consumed = false;
    int activationVersion = 0;
    float artifactTimer = 0;
};
