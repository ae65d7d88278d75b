#include "world/Loot.h"

#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "dungeon/GridManager.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "meta/AlterManager.h"
#include "meta/ArtifactManager.h"
#include "world/EventTokenManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

void Read(Loading& loading, const Value& value, DropItem& item) { Read<DropItem>(loading, value, item); }

const DropItems* Loot::Draw(const std::vector<DropItems>& table) {
    const float roll = Random::Range(0.0f, 100.0f);
    float sum = 0;
    for (const DropItems& entry : table) {
        sum += entry.itemRate;
        if (sum <= 100 && roll <= sum) return &entry;
    }
    return nullptr;
}

int Loot::GoldAmount(int count) const {
    const float rate = services.Grid->IsInAbyss() ? 1 : services.DungeonMaster->GoldRate();
    return static_cast<int>((1 + services.Buffs->GoldPlusRate + services.Buffs->GreedGoldPlusRate + services.Artifacts->stoneGoldPlusRate * services.Arcade->ArcadeStoneArtifactStatRate) *
                            static_cast<float>(count) * rate);
}

Ref<Item> Loot::DropGold(int amount, Vec2 place, Object* parent) const {
    Ref<Item> gold = services.ObjectPools->SpawnItem(place, parent, ItemType::Gold, amount);
    if (gold && (services.Buffs->Has(AlterType::GoldBomb) || services.Buffs->Has(SynergyType::Squandering))) gold->GoldBombStart();
    return gold;
}

Ref<Item> Loot::Drop(const DropItems& entry, Vec2 place, Object* parent) const {
    const auto season = services.EventTokens.Get();
    if (entry.item == DropItem::EventToken && !(season && season->eventTokenEvent)) return nullptr;
    const int count = Random::Range(entry.itemMinCount, entry.itemMaxCount + 1);
    auto make = [&](ItemType type, int value, Particles beam = Particles::Total) { return services.ObjectPools->SpawnItem(place, parent, type, value, beam); };
    using enum DropItem;
    switch (entry.item) {
    case Gold: return services.Buffs->Has(SynergyType::GoldSpoon) ? nullptr : DropGold(GoldAmount(count), place, parent);
    case HeartSlot: return make(ItemType::HeartSlot, 2);
    case Shoes: return make(ItemType::Shoes, 10);
    case Alter: {
        const AlterType blessing = services.Alter->DrawGift();  // none that he has
        return blessing == AlterType::Total ? nullptr : make(ItemType::BuffDebuff, Int(blessing));
    }
    case Artifact1_Piece: case Artifact2_Piece: case Artifact3_Piece: case Artifact4_Piece: return make(*Same<ItemType>(entry.item), count, Particles::RedLay);
    case Stone_Level1: case Stone_Level2: case Stone_Level3: case Stone_Level4: case Stone_Level5:
        return make(ItemType{Random::Range(Int(ItemType::StoneA), Int(ItemType::StoneH) + 1)}, Int(entry.item) - Int(Stone_Level1) + 1, Particles::PurpleLay);
    case RoyalKey: return make(ItemType::RoyalKey, count, Particles::PurpleLay);
    case EventToken: return make(ItemType{Int(season->eventTokenType)}, count);
    default:
        if (entry.item >= WaveShard) return nullptr;
        return make(*Same<ItemType>(entry.item), count);  // hearts, keys, essences, ... of the same name
    }
}
