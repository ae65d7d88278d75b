#include <gtest/gtest.h>

#include "data/AlterTypes.h"
#include "data/InterfaceTypes.h"
#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/OfferTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"

namespace {

template <class Main, class... Lists>
void ExpectNamesIn() {
    auto check = []<class List>(List) {
        for (List value : Kinds<List>()) EXPECT_TRUE(Same<Main>(value)) << Name(value);
    };
    (check(Lists{}), ...);
}

// Saves hold names and numbers, so a value that is inserted or misspelled would turn one thing into another. New ones
// stand behind these.
TEST(Types, KeepTheNumbersThatSavesHold) {
    EXPECT_EQ(Int(PlayerType::DarkStalker), 26);
    EXPECT_EQ(Int(PetType::PetitSpiritKing), 31);
    EXPECT_EQ(Int(AlterType::SisyphusStone), 172);
    EXPECT_EQ(Int(SynergyType::Tom), 49);
    EXPECT_EQ(Int(ItemType::Artifact4), 49);
    EXPECT_EQ(Int(InventoryItemType::WeeklyTicket), 24);
    EXPECT_EQ(Int(MonsterType::GoldenGhoul), 79);
    EXPECT_EQ(Int(Achieve::NoAlterAbyss), 23);
    EXPECT_EQ(Int(LanguageCode::Indonesia), 12);
    EXPECT_EQ(Int(SpiritBuffType::Shield), 3);
    EXPECT_EQ(AlterWord(AlterType::SisyphusStone), 5);
    EXPECT_EQ(AlterBit(AlterType::SisyphusStone), 131072);
    EXPECT_EQ(AlterBit(AlterType::RedEye), 1073741824);
}

TEST(Types, ListsNameThingsOfTheirKind) {
    ExpectNamesIn<PlayerType, NormalPlayerType, SpecialPlayerType, WeeklyRewardPlayerType>();
    ExpectNamesIn<PetType, PetGrade1Type, PetGrade2Type, PetGrade3Type, PetGrade4Type>();
    ExpectNamesIn<AlterType, ShuffleBanAlterType>();
    ExpectNamesIn<MonsterType, SpawnEnemyType, Stage1_Monster, Stage2_Monster, Stage3_Monster, Stage4_Monster,
        Stage5_Monster, Stage6_Monster, Stage7_Monster, Stage8_Monster, Stage9_Monster, Arcade_Monster>();
    ExpectNamesIn<SynergyType, WhiteCardBanSynergy, SynergyAlterOnType>();
    for (EventToken token : Kinds<EventToken>()) EXPECT_EQ(Int(token), Int(*Same<ItemType>(token)));
    for (auto synergy : Kinds<SynergyAlterOnType>()) EXPECT_EQ(Int(synergy), Int(*Same<SynergyType>(synergy)));
}

}  // namespace
