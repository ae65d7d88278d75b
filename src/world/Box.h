#pragma once

#include "data/LootData.h"
#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "framework/PoolService.h"
#include "world/Loot.h"

class Animator;

// Opens once, to whoever bumps into it.
class Box : public Component, public IPooledObject {
public:
    void OnRent() override;
    void OnReturn() override;
    void OnEnabled() override;
    void BoxOpen();
    void Drop();
    bool IsUsedBox() const { return isUsedBox; }

    FIELD(BoxType, boxType, BoxType::Box_Bronze);
    FIELD(const LootData*, loot, nullptr);     // one of them always comes, the first if none is drawn
    FIELD(Ref<Animator>, animator, nullptr);

private:
    Routine DestroyBox();
    std::vector<DropItems> CurrentRates() const;
    NodeRef Cell() const;
    bool isUsedBox = false;
};

// A pot or a stone. The first blow breaks it.
class DestroyObstacle : public Component {
public:
    void OnFirstFrame() override;
    void ItemDrop();  // whoever broke it has freed the cell

    static bool IsPot(const Object& thing) { return thing.name.find("Pot") != std::string::npos; }
    static bool IsStone(const Object& thing) { return thing.name.find("Stone") != std::string::npos; }

    FIELD(std::vector<DropItems>, dropItemsData, {});
    NodeRef ThisNode;
};
