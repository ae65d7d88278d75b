#include "world/Box.h"

#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Box.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "framework/Yielders.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Box);
COMPONENT(DestroyObstacle);
COMPONENT(Trap_Box);

// Items lie among the things of the room, two levels up.
static Object* LootLayer(const Object& container, GridManager& grid) {
    Object* layer = container.Parent();
    Object* room = layer ? layer->Parent() : nullptr;
    if (Ref<Object> found = room ? room->Child("Trap") : nullptr) return &*found;
    return grid.curMap ? &grid.curMap->RuntimeObjectRoot() : nullptr;
}

// ---- Boxes ----

void Box::OnRent() {
    isUsedBox = false;
    if (!animator) animator = ThisObject().FindBelow<Animator>();
    if (animator) animator->Rebind();
}

void Box::OnReturn() { isUsedBox = false; }

// The hero may have left while it opened.
void Box::OnEnabled() { if (isUsedBox) Start(DestroyBox()); }

NodeRef Box::Cell() const { return services.Grid->GetNode(ThisObject().Position()); }

void Box::BoxOpen() {
    if (std::exchange(isUsedBox, true)) return;
    Start(DestroyBox());
    services.Sound->PlayOneShotSFX(services.Sound->openBoxSFX);
    if (!services.Buffs->Has(AlterType::SurpriseBox)) return;
    services.ObjectPools->PopFromPool(Particles::SurpriseBox, ThisObject().Position());
    services.Buffs->SurpriseBox();
}

Routine Box::DestroyBox() {
    if (animator) {
        animator->SetBool("Open", true);
        co_await Yielders::WaitForAnimation(animator, "Open");
    }
    if (!services.Arcade->PlaysArcade()) Drop();
    if (NodeRef cell = Cell()) cell->tile->SetTrigger(TileTrigger::Empty, nullptr);
    if (!services.ObjectPools->TryReturnOwnedInstance(&ThisObject())) ThisObject().Destroy();
}

std::vector<DropItems> Box::CurrentRates() const {
    std::vector<DropItems> table = loot->items;
    if (!services.Buffs->Has(AlterType::FruitBasket)) return table;
    const auto shift = static_cast<float>(static_cast<int>(static_cast<float>(services.Buffs->Data().hpItemDropRate) * 0.01f));
    for (DropItems& entry : table) entry.itemRate += entry.item == DropItem::Heart || entry.item == DropItem::HeartSlot ? shift : -shift;
    return table;
}

void Box::Drop() {
    Object* parent = LootLayer(ThisObject(), *services.Grid);
    const Vec2 place = ThisObject().Position();
    if (!loot || loot->items.empty()) return void(Loot().DropGold(Random::Range(1, 11), place, parent));
    const std::vector<DropItems> table = CurrentRates();
    const DropItems* entry = Loot::Draw(table);
    if (!entry) entry = &table.front();
    using enum DropItem;
    const DropItem kind = entry->item;
    const bool isForObstacles = kind == Alter || (kind >= Artifact1_Piece && kind <= Artifact4_Piece) || (kind >= MonsterEssence1 && kind <= MonsterEssence6);
    if (!isForObstacles) Loot().Drop(*entry, place, parent);
}

// ---- Pots and stones ----

void DestroyObstacle::OnFirstFrame() { ThisNode = services.Grid->GetNode(ThisObject().Position()); }

void DestroyObstacle::ItemDrop() {
    if (!dropItemsData.empty() && ThisNode && ThisNode->tile->IsItemDropTile() && !services.Arcade->PlaysArcade())
        if (const DropItems* entry = Loot::Draw(dropItemsData)) Loot().Drop(*entry, ThisObject().Position(), LootLayer(ThisObject(), *services.Grid));
    if (auto room = services.Grid->curMap) std::erase(room->destroyObstacleList, Ref(&ThisObject()));
    ThisObject().Destroy();
}

// ---- Where a box stands ----

void Trap_Box::OnFirstFrame() {
    const Vec2 place = ThisObject().Position();
    Object* parent = ThisObject().Parent();
    Ref<Object> spawned;
    if (boxType < BoxType::WoodMimic) {
        spawned = services.ObjectPools->PopFromPool(boxType, place);
        if (spawned) spawned->SetParent(parent);
    } else {
        spawned = services.ObjectPools->PopFromPool(*Same<SpawnEnemyType>(boxType), place, parent);
        services.ObjectPools->Keep(spawned);
    }
    if (NodeRef cell = services.Grid->GetNode(place)) cell->tile->SetTrigger(spawned ? cell->tile->TileTrigger : TileTrigger::Empty, spawned);
    ThisObject().Destroy();
}
