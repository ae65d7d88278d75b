#include "combat/BuffDebuffManager.h"

#include "characters/Player.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "world/Item.h"
#include "world/Loot.h"
#include "world/ObjectPoolManager.h"

using enum AlterType;

// What falls to the floor or into the bag.

static Object* Floor() { return &services.Grid->curMap->RuntimeObjectRoot(); }

void BuffDebuffManager::MatDrop(Enemy& enemy) {
    const ItemType essence{Random::Range(Int(ItemType::MonsterEssence1), Int(ItemType::MonsterEssence6) + 1)};
    if (enemy.ThisNode) services.ObjectPools->SpawnItem(enemy.ThisNode->position, Floor(), essence, 1);
}

void BuffDebuffManager::ItemDrop(NodeRef node) {
    using enum DropItem;
    constexpr std::array candidates{Gold, Heart, BronzeKey, SilverKey, GoldKey, MonsterEssence1, MonsterEssence2, MonsterEssence3,
                                   MonsterEssence4, MonsterEssence5, MonsterEssence6};
    if (!node) return;
    const DropItem kind = Random::Of(candidates);
    if (kind == Gold) {
        const int amount = Loot().GoldAmount(Random::Range(10, 21)) / (services.Arcade->PlaysRage() ? 10 : 1);
        if (!Has(SynergyType::GoldSpoon)) Loot().DropGold(amount, node->position, Floor());
    } else {
        const int count = kind >= MonsterEssence1 && Has(Alchemy) ? 10 : 1;
        Loot().Drop({kind, 100, count, count}, node->position, Floor());
    }
}

// So much at most, of each kind in each room.
void BuffDebuffManager::GoldDrop(const NodeRef& node, AlterType type) {
    constexpr int most = 31;
    RoomMemory& here = run.rooms[services.Grid->curMap];
    int& dropped = type == MaidasHand ? here.maidasGold : here.goldenBootsGold;
    if (!node || dropped >= most) return;
    ++dropped;
    if (node->tile->IsItemDropTile() && !node->tile->IsBlockedTile() && !node->tile->IsDoor()) Loot().DropGold(1, node->position, Floor());
}

// The room is cleared.
void BuffDebuffManager::PocketOn() {
    if (Has(Pocket)) Item::HandGold(Random::Range(Data().minAcquireGold, Data().maxAcquireGold + 1));
}

void BuffDebuffManager::DeliveryServices() {
    std::vector<NodeRef> free = services.Grid->curMap->nodes;
    std::erase_if(free, [](const NodeRef& node) { return !node->tile->IsSpawnTile(); });
    Random::Shuffle(free);
    free.resize(std::min(free.size(), static_cast<std::size_t>(std::max(Data().deliveryServicesItemCount, 0))));
    for (const NodeRef& node : free) ItemDrop(node);
}
