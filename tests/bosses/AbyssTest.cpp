#include "Duel.h"
#include "bosses/Boss_AbyssEye.h"
#include "bosses/Boss_AbyssMaster.h"
#include "bosses/TwinAttack.h"
#include "data/ArcadeData.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "meta/InventoryManager.h"
#include "world/Danger.h"

namespace {

template <class T>
T& BossHere() { return *Camp::Room().Beside<MapBossStage>()->boss.As<T>(); }

// Row by row from above.
std::string RedCells() {
    std::string picture;
    const GridManager& grid = Camp::Grid();
    for (int y = grid.numOfY - 2; y > 0; --y) {
        for (int x = 1; x + 1 < grid.numOfX; ++x) picture += Danger::IsAt(Vec2{static_cast<float>(x), static_cast<float>(y)}) ? '#' : '.';
        picture += ' ';
    }
    return picture;
}

// ---- The master ----

TEST(AbyssMaster, MarksThreeCellsWhoseRowsAndColumnsBurstTogether) {
    Duel duel("AbyssMaster");
    auto& master = BossHere<Boss_AbyssMaster>();
    Camp::Hero().IsImmotal = Camp::Hero().isHide = true;  // no blow
    auto marks = [&] { return std::ranges::count_if(master.abyssMasterMark, [](auto& mark) { return mark->ActiveSelf(); }); };
    const Vec2 cells[] = {{2, 2}, {2, 4}, {5, 4}};
    for (int i = 0; i < 3; ++i) {
        Camp::Stand(static_cast<int>(cells[i].x), static_cast<int>(cells[i].y));
        duel.play->Until([&] { return marks() == i + 1; }, 7);
        EXPECT_EQ(master.abyssMasterMark[static_cast<std::size_t>(i)]->Position(), cells[i]);
    }
    duel.play->Until([&] { return Danger::All().size() > 20; }, 7);
    EXPECT_EQ(RedCells(), ".#..#.. .#..#.. .#..#.. ####### .#..#.. ####### .#..#.. ");
    duel.play->Until([&] { return marks() == 0; }, 2);
}

TEST(AbyssMaster, IsDisarmedByWhoCatchesEnoughOfHisBeads) {
    struct { int level, caught; bool isEnough; } given[] = {{99, 4, false}, {99, 5, true}, {100, 6, false}, {100, 7, true}};
    for (auto& [level, caught, isEnough] : given) {
        SCOPED_TRACE(caught);
        Duel duel("AbyssMaster");
        services.Abyss->AbyssLevel = level;
        auto& master = BossHere<Boss_AbyssMaster>();
        Player& hero = Camp::Hero();
        master.skillTime = 0.1f, master.ArrowSpeed = 4;
        master.ThisObject().SetActive(false);  // his clocks begin anew
        master.ThisObject().SetActive(true);
        hero.IsImmotal = true;
        duel.play->Until([&] { return master.IsSkill; }, 10);
        EXPECT_FALSE(master.IsAttackAble());
        int seen = 0;
        bool flew[9] = {};
        duel.play->Until([&] {                 // he is wherever one begins to fly, so many times
            for (std::size_t i = 0; i < 9; ++i) {
                Object& bead = master.skillProjectiles[i]->ThisObject();
                if (!bead.IsActive() || std::exchange(flew[i], true)) continue;
                if (seen++ < caught) hero.ThisObject().Position(bead.Position());
                else hero.ThisObject().Position({1, -5});
            }
            return seen == 9;
        }, 20);
        EXPECT_EQ(hero.abyssShieldObject->ActiveSelf(), isEnough);
        hero.IsImmotal = false;
        hero.MaxHP = 50, hero.SetHP(50);
        duel.play->Until([&] { return !master.IsSkill; }, 20);
        EXPECT_EQ(hero.HP(), isEnough ? 50 : 45);
        EXPECT_FALSE(hero.abyssShieldObject->ActiveSelf());
    }
}

TEST(AbyssMaster, CallsThunderOnlyInTheDeep) {
    for (int level : {99, 100}) {
        Duel duel("AbyssMaster");
        services.Abyss->AbyssLevel = level;
        auto& master = BossHere<Boss_AbyssMaster>();
        master.abyssSpearTime = master.teleportTime = 100;
        master.ThisObject().SetActive(false);
        master.ThisObject().SetActive(true);
        Player& hero = Camp::Hero();
        hero.IsImmotal = hero.isHide = true;   // no blow
        Camp::Stand(2, 2);
        int reds = 0;
        for (int i = 0; i < 70; ++i, duel.play->Wait(0.1)) reds += Danger::IsAt({2, 2}) && Danger::All().size() == 1;
        EXPECT_EQ(reds > 0, level == 100) << reds;
    }
}

// Nobody else has one, and no hero gets his very last level without it.
TEST(AbyssMaster, LeavesAChaosShard) {
    Duel duel("AbyssMaster");
    EXPECT_EQ(services.Inventory->Chaosshard(), 0);
    EXPECT_EQ(Script::Do("fell"), "ok");
    duel.play->Until([] { return services.Inventory->Chaosshard() == 1; }, 10);
}

// The paper tells of the blow that ended the run, too.
TEST(AbyssMaster, FallsToOneBlowInRage) {
    Duel duel("AbyssMaster");
    services.Arcade->played = ArcadeMode::RageModeAbyss;
    EXPECT_TRUE(duel.Play(Duel::Fights, 20, 1000).isWon);
    duel.play->Wait(0);
    EXPECT_EQ(ArcadeManager::arcadeClear[ArcadeMode::RageModeAbyss], 1);
    EXPECT_EQ(ArcadeManager::arcadeClearRewardCount, ArcadeManager::DataOf(ArcadeMode::RageModeAbyss).skinTokens);
    duel.play->Until([&] { return Camp::IsPaperOpen(*duel.play); }, 30);
    EXPECT_EQ(duel.play->State()["ending"]["lines"]["Boss"], "Master of the Abyss");
    Camp::Return(*duel.play);
}

TEST(AbyssMaster, LosesHisBeadsWhenHeIsPushed) {
    Duel duel("AbyssMaster");
    auto& master = BossHere<Boss_AbyssMaster>();
    master.skillTime = 2;
    Camp::Hero().IsImmotal = true;
    duel.play->Until([&] { return master.skillProjectiles[1]->ThisObject().IsActive(); }, 60);
    master.ForceMove(master.ThisNode->GetNode(1, 0));
    duel.play->Wait(0.1);
    EXPECT_FALSE(master.IsSkill || master.IsImmotal);
    for (auto& bead : master.skillProjectiles) EXPECT_FALSE(bead->ThisObject().IsActive());
}

// ---- The eye ----

class AbyssEye : public testing::Test {
protected:
    AbyssEye() { Camp::Hero().IsImmotal = true; }
    bool AreHandsUp() const { return std::ranges::all_of(eye.abyssEyeHands, [](auto& hand) { return hand->IsActiveAndEnabled() && hand->HP() == hand->MaxHP; }); }
    static const NodeRef& Cell(int x, int y) { return *std::ranges::find_if(Camp::Room().nodes, [&](auto& cell) { return cell->x == x && cell->y == y; }); }
    Duel duel{"AbyssEye"};
    Boss_AbyssEye& eye = BossHere<Boss_AbyssEye>();
};

TEST_F(AbyssEye, LosesAFifthToItsTwinAndGetsItsHandsBack) {
    struct { std::size_t first; int twin, start; const char *wrong, *right; } given[] = {{0, 2, 1, "Left", "Right"}, {1, 6, 7, "Right", "Left"}};
    for (auto& [first, twin, start, wrong, right] : given) {
        SCOPED_TRACE(right);
        EXPECT_TRUE(AreHandsUp());
        EXPECT_TRUE(Cell(2, 4)->tile->IsCharacter() && Cell(7, 4)->tile->IsCharacter()) << "each holds two cells";
        eye.abyssEyeHands[first]->FinishOff();
        duel.play->Wait(1);
        Camp::Stand(twin, 4);                  // he is pushed out of its place
        eye.abyssEyeHands[1 - first]->FinishOff();
        duel.play->Until([&] { return Cell(twin, 4)->tile->IsBlockedTile(); });
        EXPECT_EQ(Camp::Hero().ThisNode, Cell(twin, 3));

        duel.play->Wait(0.5);
        const int before = eye.HP();
        Camp::Stand(twin == 2 ? 3 : 5, 4);     // from the middle nobody moves it
        duel.play->Key(wrong).Wait(0.5);
        EXPECT_GT(eye.HP(), before - 50);
        Camp::Stand(start, 4);
        duel.play->Key(right).Wait(0.4);
        EXPECT_LE(eye.HP(), before - eye.MaxHP / 5);
        duel.play->Until([&] { return AreHandsUp(); });
        duel.play->Wait(1.5);
        EXPECT_FALSE(Objects::First<TwinAttack>()->ThisObject().IsActive());
    }
}

TEST_F(AbyssEye, LooksOnlyAtWhoRestsBelowIt) {
    Camp::Stand(4, 3);
    duel.play->Wait(2);
    for (int i = 0; i < 200; ++i, duel.play->Wait(0.1)) ASSERT_FALSE(Danger::IsAt({4, 3}));
    Camp::Stand(4, 2);
    duel.play->Until([&] { return Danger::IsAt({4, 3}); }, 8);
    for (int x = 3; x <= 5; ++x)
        for (int y = 1; y <= 4; ++y) EXPECT_TRUE(Danger::IsAt(Cell(x, y)->position));
}

// Also of the one that follows when all but the middle was lost, and he still rests there.
TEST_F(AbyssEye, WarnsOfItsRayUntilThatHasPassed) {
    Camp::Stand(4, 2);
    bool wasAllLost = false;
    for (int i = 0; i < 400; ++i, duel.play->Wait(0.1)) {
        wasAllLost |= eye.thisAnimator->IsState("VoidAttack");
        if (eye.thisAnimator->IsState("ChargeAttack") && eye.thisAnimator->NormalizedTime() < 0.9) ASSERT_TRUE(Danger::IsAt({4, 3})) << i;
    }
    EXPECT_TRUE(wasAllLost);
}

TEST_F(AbyssEye, FallsToOneStrikeOfItsTwinInRage) {
    services.Arcade->played = ArcadeMode::RageModeAbyss;
    for (auto& hand : eye.abyssEyeHands) hand->FinishOff();
    duel.play->Until([&] { return !eye.WeakCells().empty(); });
    const NodeRef twin = eye.WeakCells()[0];
    Camp::Stand(twin->x == 2 ? 1 : 7, 4);
    duel.play->Wait(0.5).Key(twin->x == 2 ? "Right" : "Left").Wait(0.4);
    EXPECT_FALSE(eye.ExistHP());
    duel.play->Until([&] { return Camp::IsPaperOpen(*duel.play); }, 30);
    EXPECT_EQ(duel.play->State()["ending"]["lines"]["Boss"], "Eye of the Abyss");
}

TEST_F(AbyssEye, FadesButNotAway) {
    eye.SetHP(1015);
    duel.play->Until([&] { return eye.HP() == 1005; }, 1.5);
    duel.play->Wait(3);
    EXPECT_EQ(eye.HP(), 1000);
}

}  // namespace
