#include "data/Pictures.h"

#include <gtest/gtest.h>

#include <map>
#include <nlohmann/json.hpp>

#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/ArcadeWaveTypes.h"
#include "data/BuffTypes.h"
#include "data/EffectTypes.h"
#include "data/InterfaceTypes.h"
#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "data/MapTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/OfferTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Content.h"

namespace {

class Pictures : public testing::Test {
protected:
    template <class... Es>
    std::vector<std::string> Of() {
        std::vector<std::string> names;
        auto add = [&]<class E>(E) {
            if constexpr (requires { E::Total; }) for (E value : Kinds<E>()) names.push_back(PictureOf(value));
            else for (E value : All<E>()) names.push_back(PictureOf(value));
        };
        (add(Es{}), ...);
        return names;
    }
    nlohmann::json sprites = nlohmann::json::parse(ReadContent("art/atlas.json"))["sprites"];
};

TEST_F(Pictures, ShowEveryValue) {
    for (const std::string& name :
         Of<PlayerType, PetType, NPCType, DungeonMaster, MonsterType, ItemType, InventoryItemType, InventoryItemGrade,
            DropItem, MonsterShopItemType, AlterType, SynergyType, Alter, MysticCardType, DarkShamanCardType,
            BalanceAlterType, SpiritBuffType, LockType, GateType, ArcadeMode, ArcadeTorchSkin, ArcadeCampfireSkin,
            ArcadeWaveBuffType, Projectiles, EnemyProjectiles, TrapProjectiles, Achieve, MedalType, UnderPanel>())
        EXPECT_TRUE(sprites.contains(name)) << name;
}

// In a fight one must know at a glance who is who.
TEST_F(Pictures, TellFiguresApart) {
    std::map<nlohmann::json, std::string> seen;
    for (const std::string& name : Of<PlayerType, MonsterType>()) {
        auto [other, isNew] = seen.insert({sprites[name]["parts"], name});
        EXPECT_TRUE(isNew) << name << " looks like " << other->second;
    }
}

}  // namespace
