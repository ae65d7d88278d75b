#include "engine/Records.h"

#include <gtest/gtest.h>

#include "characters/HeroGrowth.h"
#include "data/AchieveData.h"
#include "data/ArcadeTypes.h"
#include "data/ArcadeWaveBuff.h"
#include "data/ArcadeWaveData.h"
#include "data/ArcadeWaveTypes.h"
#include "data/ArtifactData.h"
#include "data/BuffData.h"
#include "data/EnemyData.h"
#include "data/MonsterShopData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerData.h"
#include "data/PlayerGachaData.h"

namespace {

// Reading them checks their names, fields and numbers.
TEST(GameRecords, AreWhole) {
    EXPECT_EQ(RecordOf<BuffData>().javelinSpearDamageRate, (std::vector{2.0f, 1.5f, 0.5f}));
    EXPECT_EQ(RecordOf<ArtifactData>().stoneMaxLevel, 50);
    EXPECT_EQ(RecordOf<PlayerGachaData>().petPurchaseSpiritCorePrice.size(), 4u);
    for (PlayerType hero : Kinds<PlayerType>()) {
        auto& data = RecordOf<PlayerData>(Name(hero));
        EXPECT_GT(data.hp + data.shield, 0) << Name(hero);
        EXPECT_TRUE(FindRecord<HeroGrowth>(Name(hero))) << Name(hero);
    }
    for (MonsterType monster : Kinds<MonsterType>()) EXPECT_GT(RecordOf<EnemyData>(Name(monster)).hp, 0);
    for (Achieve achieve : Kinds<Achieve>()) {
        const auto tiers = RecordOf<AchieveData>().checkPoints[achieve].size();
        EXPECT_TRUE(tiers == 6 || tiers == 1) << Name(achieve);
    }
}

TEST(GameRecords, WavesWeighEachMonster) {
    EXPECT_EQ(AllRecords<ArcadeWaveData>().size(), 3 * 4u);
    for (auto& [name, wave] : AllRecords<ArcadeWaveData>()) {
        const bool isElite = name.ends_with("_4");
        EXPECT_EQ(isElite ? wave.enemyBossTypeList.size() : wave.enemyTypeList.size(), wave.rate.size()) << name;
        EXPECT_EQ(isElite ? 0 : wave.rate.size(), wave.Shard.size()) << name;
    }
    EXPECT_EQ(AllRecords<ArcadeWaveBuffData>().size(), Kinds<ArcadeWaveBuffType>().size());
}

// A shop fills three places, two of them from the common goods when the last one is special.
TEST(GameRecords, ShopsHaveEnoughToSell) {
    auto& shop = RecordOf<MonsterShopData>();
    EXPECT_GE(shop.monsterShopLobbyItemType.size(), 3u);
    EXPECT_GE(shop.monsterShopItemType.size(), 3u);
    EXPECT_FALSE(shop.monsterShopLobbySpecialItemType.empty());
    EXPECT_FALSE(shop.monsterShopSpecialItemType.empty());
}

}  // namespace
