#include <gtest/gtest.h>

#include "data/AlterTypes.h"
#include "data/EffectPolicies.h"
#include "data/HeroPolicies.h"
#include "data/ItemTypes.h"
#include "data/MapPolicies.h"
#include "engine/Error.h"

namespace {

TEST(MapPolicies, KnowBossRoomsAndProgress) {
    const int rooms[] = {12, 12, 14, 13, 11, 12};  // of boss groups 0 to 5
    for (int group = 0; group < 6; ++group)
        EXPECT_EQ(SpecialMapClassifier::GetArcadeWaveBossMapIndex(group), rooms[group]);
    EXPECT_EQ(SpecialMapClassifier::GetArcadeWaveBossSlotIndex(2), 9);
    for (int map : {-1, 0, 7, 9, 10, 15}) EXPECT_FALSE(SpecialMapClassifier::IsDirectBossMapIndex(map)) << map;
    for (int map : {8, 11, 14}) EXPECT_TRUE(SpecialMapClassifier::IsDirectBossMapIndex(map)) << map;

    using enum MapTransitionRouteRole;
    using Source = MapProgressionSourceRole;
    using MapTransitionClassifier::IsActualFloorProgression;
    EXPECT_TRUE(IsActualFloorProgression(Source::Boss, 5, 1, Progression));
    EXPECT_TRUE(IsActualFloorProgression(Source::Other, 1, 2, Progression));
    EXPECT_FALSE(IsActualFloorProgression(Source::Other, 2, 2, Progression));
    EXPECT_FALSE(IsActualFloorProgression(Source::Boss, 1, 2, SideRoom));
}

TEST(HeroPolicies, ChooseFirstSummonsAndSpreadStacks) {
    using enum PlayerType;
    auto isOwned = [](PlayerType hero) { return hero == Dwarf; };
    EXPECT_EQ(FirstCampSummonPolicy::GetCandidates({SwordMan, Ghoul, Ghoul, Dwarf}, isOwned), std::vector{Ghoul});
    EXPECT_TRUE(PlayerTypeExtensions::IsLongDistance(Gunner));
    EXPECT_FALSE(PlayerTypeExtensions::IsLongDistance(Magician));
    EXPECT_EQ(ElementalItemRules::GetItemType(ElementalType::Earth), ItemType::ElementalEarth);
    EXPECT_EQ(ElementalItemRules::GetItemType(ElementalType::Total), ItemType::Total);

    EXPECT_EQ(StackOrbitLayout::GetPhase(1, 0, 2), 0.5f);
    EXPECT_EQ(StackOrbitLayout::GetPhase(1, 1, 2), 0);
    EXPECT_EQ(StackOrbitLayout::GetPhase(1, 3, 0), 0);
    EXPECT_EQ(StackOrbitLayout::GetHorizontalOffset(0.75f), 0);
}

TEST(EffectPolicies, SelectBlessingsAndEndEffects) {
    using enum AlterType;
    auto notIce = [](AlterType alter) { return alter != Ice; };
    auto last = [](int count) { return count - 1; };
    EXPECT_EQ(AlterCandidateSelector::TrySelect({Fire, Gold, Ice}, notIce, last), Gold);
    EXPECT_EQ(AlterCandidateSelector::TrySelect({Ice}, notIce, nullptr), std::nullopt);
    EXPECT_EQ(AlterCandidateSelector::TrySelect({}, nullptr, nullptr), std::nullopt);
    EXPECT_THROW(AlterCandidateSelector::TrySelect({Fire}, nullptr, last), ArgumentError);

    GoldenGhoulLifetime life;
    EXPECT_FALSE(life.IsExpired(1000));
    EXPECT_TRUE(life.TryStart(10, 30));
    EXPECT_FALSE(life.TryStart(20, 30));
    EXPECT_EQ(life.GetRemaining(30), 10);
    EXPECT_TRUE(life.IsExpired(50));
    EXPECT_THROW(life.TryStart(NAN, 1), OutOfRangeError);

    GoldenGhoulSpawnEvaluation spawn;
    EXPECT_TRUE(spawn.TryBegin());
    EXPECT_FALSE(spawn.TryBegin());
    spawn.CancelPending();
    EXPECT_TRUE(spawn.TryBegin());
    spawn.Complete();
    EXPECT_FALSE(spawn.TryBegin());

    EffectRoutineLease lease;
    lease.Complete();
    lease.Cancel();
    EXPECT_FALSE(lease.IsCancellationRequested());
}

}  // namespace
