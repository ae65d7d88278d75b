#include "engine/Records.h"

#include <gtest/gtest.h>

#include "data/AchieveData.h"
#include "data/ArcadeWaveData.h"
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
    EXPECT_EQ(RecordOf<ArcadeWaveBuffData>().attackValueMaster, 9);
    EXPECT_EQ(RecordOf<PlayerGachaData>().petPurchaseSpiritCorePrice.size(), 4u);
    for (PlayerType hero : Kinds<PlayerType>()) {
        auto& data = RecordOf<PlayerData>(Name(hero));
        EXPECT_GT(data.hp + data.shield, 0) << Name(hero);
    }
    for (MonsterType monster : Kinds<MonsterType>()) EXPECT_GT(RecordOf<EnemyData>(Name(monster)).hp, 0);
    for (Achieve achieve : Kinds<Achieve>()) {
        const auto tiers = RecordOf<AchieveData>().checkPoints[achieve].size();
        EXPECT_TRUE(tiers == 6 || tiers == 1) << Name(achieve);
    }
}

TEST(GameRecords, WavesWeighEachMonster) {
    auto& waves = AllRecords<ArcadeWaveData>();
    auto& bossWaves = AllRecords<ArcadeBossWaveData>();
    EXPECT_EQ(waves.size(), 3 * bossWaves.size());
    auto check = [](auto& list, auto& wave, const std::string& name) {
        EXPECT_EQ(list.size(), wave.rate.size()) << name;
        EXPECT_EQ(list.size(), wave.Shard.size()) << name;
    };
    for (auto& [name, wave] : waves) check(wave.enemyTypeList, wave, name);
    for (auto& [name, wave] : bossWaves) check(wave.enemyBossTypeList, wave, name);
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
