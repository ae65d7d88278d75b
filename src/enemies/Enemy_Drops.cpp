#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/EnemyData.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/SummonEnemy.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "framework/MyMath.h"
#include "meta/MonsterBookManager.h"
#include "world/CampFire.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

static bool IsRage() { return services.Arcade->PlaysRage(); }
static bool IsWave() { return services.Arcade->PlaysWaves(); }

Object* Enemy::DropParent() const {
    Ref<Map> room = ResolveOwningMap();
    return room ? &room->RuntimeObjectRoot() : nullptr;
}

int Enemy::WithBookBonus(int value) const {
    constexpr int usefulPage = 2;  // its level, from which on there is half as much again
    const bool isKnown = MonsterBookManager::LevelOf(enemyType) >= usefulPage;
    return isKnown ? (value * 3 + 1) / 2 : value;
}

// ---- An ordinary monster's one draw ----

void Enemy::ItemDrop() {
    const LootData* loot = Data().loot;
    if (!loot || !ThisNode || !ThisNode->tile->IsItemDropTile()) return;
    std::vector<DropItems> table = loot->items;
    if (services.Buffs->Has(AlterType::FruitBasket) && !isBoss) {  // a boss's prize is sure: the last one's ends the story
        const float shift = static_cast<float>(services.Buffs->Data().hpItemDropRate) * 0.01f;
        for (DropItems& entry : table) entry.itemRate += entry.item == DropItem::Heart || entry.item == DropItem::HeartSlot ? shift : -shift;
    }
    if (const DropItems* drawn = Loot::Draw(table)) ItemDrop(drawn->item, drawn->itemMinCount, drawn->itemMaxCount);
    for (const DropItems& prize : loot->prizes) ItemDrop(prize.item, prize.itemMinCount, prize.itemMaxCount);
}

void Enemy::ItemDrop(DropItem itemType, int itemMinCount, int itemMaxCount) { ItemDrop(itemType, itemMinCount, itemMaxCount, ThisNode); }

static std::optional<ItemType> EssenceOf(DropItem item, int stage) {
    using enum ItemType;
    if (item != DropItem::MonsterEssenceCurStage) return Same<ItemType>(item);
    switch (stage) {
    case 1: return MonsterEssence1;
    case 2: case 4: case 6: return MonsterEssence2;
    case 3: return MonsterEssence3;
    case 5: return MonsterEssence4;
    case 7: return MonsterEssence5;
    case 8: return MonsterEssence6;
    default: return stage > 8 ? std::optional(ItemType{Random::Range(Int(MonsterEssence1), Int(MonsterEssence6) + 1)}) : std::nullopt;
    }
}

void Enemy::ItemDrop(DropItem itemType, int itemMinCount, int itemMaxCount, const NodeRef& node) {
    using enum DropItem;
    if (!node || IsWave() != (itemType == WaveShard)) return;
    const int count = Random::Range(itemMinCount, itemMaxCount + 1);
    auto spawn = [&](ItemType type, int value, Particles beam = Particles::Total) { services.ObjectPools->SpawnItem(node->position, DropParent(), type, value, beam); };
    const bool isEssence = (itemType >= MonsterEssence1 && itemType <= MonsterEssence6) || itemType == MonsterEssenceCurStage;
    if (isEssence) {
        if (IsRage()) return;
        if (services.Buffs->Has(AlterType::Alchemy)) return services.Buffs->Has(SynergyType::GoldSpoon) ? void() : SpawnGold(10, node, true);
        if (auto essence = EssenceOf(itemType, services.Grid->selectedStage)) spawn(*essence, WithBookBonus(count));
        return;
    }
    switch (itemType) {
    case Gold: return services.Buffs->Has(SynergyType::GoldSpoon) ? void() : SpawnGold(GoldValue(count), node, true);
    case WaveShard: return spawn(ItemType::WaveShard, arcadeWaveShardCount);
    case PhotonCore: case AbyssEye: return spawn(*Same<ItemType>(itemType), count);
    case Artifact1: case Artifact2: case Artifact3: case Artifact4: return spawn(*Same<ItemType>(itemType), count, Particles::OrangeLay);
    default: Loot().Drop({itemType, 100, itemMinCount, itemMaxCount}, node->position, DropParent());
    }
}

// ---- Gold ----

int Enemy::GoldValue(int count) const { return Loot().GoldAmount(count); }

void Enemy::SpawnGold(int value, const NodeRef& node, bool explodes) {
    value = WithBookBonus(value);
    if (IsRage()) value /= 10;
    Ref<Item> gold = services.ObjectPools->SpawnItem(node->position, DropParent(), ItemType::Gold, value);
    if (gold && (services.Buffs->Has(AlterType::GoldBomb) || (explodes && services.Buffs->Has(SynergyType::Squandering)))) gold->GoldBombStart();
}

void Enemy::GoldDrop(int minCount, int maxCount) { GoldDrop(minCount, maxCount, ThisNode); }
void Enemy::GoldDrop(int minCount, int maxCount, const NodeRef& node) {
    if (node && !IsWave()) SpawnGold(GoldValue(Random::Range(minCount, maxCount + 1)), node, false);
}

void Enemy::MatDrop() {
    if (ThisNode) services.ObjectPools->SpawnItem(ThisNode->position, DropParent(), ItemType{Random::Range(Int(ItemType::MonsterEssence1), Int(ItemType::MonsterEssence6) + 1)}, WithBookBonus(1));
}

void Enemy::ScatterGold() {
    constexpr int all = 3000, mostPiles = 5;
    if (!ThisNode) return;
    std::vector<NodeRef> places;
    for (auto [dx, dy] : {std::pair{0, 0}, {0, 1}, {0, -1}, {1, 0}, {-1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}})
        if (NodeRef node = ThisNode->GetNode(dx, dy); node && node->tile->IsItemDropTile() && !node->tile->IsBlockedTile()) places.push_back(node);
    const int piles = std::min(static_cast<int>(places.size()), mostPiles);
    for (int i = 0; i < piles; ++i) {  // its own cell first
        auto place = i == 0 && places.front() == ThisNode ? places.begin() : places.begin() + Random::Range(0, static_cast<int>(places.size()));
        GoldDrop(all / piles, all / piles, *place);
        places.erase(place);
    }
}

// ---- A camp fire in the middle of a boss's room ----

void Enemy::DropCampFire() {
    Map& room = *services.Grid->curMap;
    const NodeRef middle = services.Grid->GetNode(Vec2{4, 4});
    if (!middle) return;
    NodeRef place;
    for (const NodeRef& cell : {middle, middle->GetUpperNode(), middle->GetUnderNode(), middle->GetLeftNode(), middle->GetRightNode()})
        if (!place && cell && cell->tile->IsFloorTileEnemy()) place = cell;
    if (!place) place = FreeCellBeside(middle, 2, Pick::ByChance, &Tile::IsFloorTileEnemy);
    if (!place) return;
    Ref<Object> fire = services.ObjectPools->PopFromPoolCampFire(place->position, &room);
    if (!fire) return;
    const Ref<Object> layer = room.ThisObject().Child("Obstacle");  // not every hall has one
    fire->SetParent(layer ? &*layer : &room.ThisObject());
    place->tile->SetTrigger(TileTrigger::PlayerSelect, fire);
    room.playerSelectList.push_back(fire);
    room.CampFireList.push_back(fire->Find<CampFire>());
}
