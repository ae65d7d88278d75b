#include "Duel.h"
#include "bosses/HandedBoss.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "engine/Animator.h"

namespace {

class HandedBosses : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(, HandedBosses, testing::Values("Gaurdian", "MightyGaurdian", "Python"),
                         [](const auto& boss) { return std::string(boss.param); });

HandedBoss& Body() { return *Camp::Room().Beside<MapBossStage>()->boss.As<HandedBoss>(); }

// Three times a minute at most, behind all hands and without. MINUTES=20 tells more.
TEST_P(HandedBosses, SpareWhoLeavesTheRedCells) {
    const char* asked = std::getenv("MINUTES");
    const int minutes = asked ? std::atoi(asked) : 3;
    for (bool isBare : {false, true}) {
        int hits = 0;
        for (int i = 0; i < minutes; ++i) {
            Duel duel(GetParam(), i);
            for (auto& hand : Body().hands)
                if (isBare) hand->FinishOff();
            for (auto& [by, count] : duel.Play(Duel::Dodges, 60, 1000).hits) hits += count;
        }
        EXPECT_LE(hits, 3 * minutes) << isBare;
        if (asked) printf("%d in %d minutes\n", hits, minutes);
    }
    EXPECT_EQ(Duel(GetParam()).Play(Duel::Stands, 60).lost, 14);
}

TEST_P(HandedBosses, CanBeWonWithWhatARunHas) {
    const char* duels = std::getenv("DUELS");
    for (int i = 0; i < (duels ? std::atoi(duels) : 1); ++i) {
        Duel duel(GetParam(), i);
        const Duel::Outcome end = duel.Play(Duel::Fights, 300, 30);
        EXPECT_TRUE(end.isWon) << i;
        if (duels) printf("%s in %.0f s, lost %d\n", end.isWon ? "won" : "fell", end.seconds, end.lost);
    }
}

// Blows find them by their layer, and so does what shines in the dark.
TEST_P(HandedBosses, CanBeWonByWhoSeesRedEyes) {
    Duel duel("FrogKing");
    EXPECT_EQ(Script::Do("bless RedEye"), "ok");
    EXPECT_EQ(Script::Do(std::string("enter BossMap/BossMap_") + GetParam()), "ok");
    duel.play->Wait(6);                        // until he has seen the card
    Camp::Grow(8);
    EXPECT_TRUE(duel.Play(Duel::Fights, 200, 1000).isWon);
}

TEST(Hands, ProtectTheBodyUntilAllHaveFallen) {
    Duel duel("Gaurdian");
    HandedBoss& body = Body();
    const NodeRef beside = body.ThisNode->GetNode(1, 0);
    for (std::size_t fallen = 0;; ++fallen) {
        const bool isBare = fallen == body.hands.size();
        EXPECT_EQ(body.IsAttackAble(), isBare);
        EXPECT_EQ(beside->tile->IsEmptyTile(), isBare);
        if (isBare) break;
        body.hands[fallen]->FinishOff();
        duel.play->Wait(2);
    }
}

TEST(Hands, OfThePythonRiseAgainAtTwoMarksOfItsHealth) {
    Duel duel("Python");
    HandedBoss& body = Body();
    const auto strikeDownTo = [&](float part, int x = -1, int y = 0) {  // by a hero who stands there, from its cell
        for (auto& hand : body.hands) hand->FinishOff();
        duel.play->Until([&] { return !body.IsDefence(); });
        Camp::Stand(body.ThisNode->x + x, body.ThisNode->y + y);
        body.SetHP(static_cast<int>(part * static_cast<float>(body.MaxHP)));
        duel.play->Wait(0.1);
    };
    strikeDownTo(0.71f);
    EXPECT_FALSE(body.IsDefence());
    strikeDownTo(0.7f);
    EXPECT_TRUE(body.IsDefence());
    EXPECT_EQ(Camp::Hero().ThisNode, body.ThisNode->GetNode(-1, -1)) << "there was no room for him beside it";
    EXPECT_TRUE(body.hands[0]->IsImmotal);     // until it stands
    duel.play->Wait(2);
    EXPECT_FALSE(body.hands[0]->IsImmotal);
    strikeDownTo(0.3f, -2, -3);
    EXPECT_TRUE(body.IsDefence());
    EXPECT_EQ(body.Phase(), 2);
    EXPECT_NE(body.hands[0]->ThisNode, Camp::Hero().ThisNode) << "where it began";
    strikeDownTo(0.1f);
    EXPECT_FALSE(body.IsDefence());
}

// Else nobody could strike it.
TEST(Hands, LandBesideWhoHasTakenTheirPlace) {
    Duel duel("Gaurdian");
    Camp::Hero().IsImmotal = true;
    Enemy& fist = *Body().hands[0];
    const auto flies = [&] { return fist.thisAnimator->GetBool("Dash"); };
    duel.play->Until([&] {
        if (const NodeRef ahead = fist.ThisNode->GetNode(1, 0); !flies() && ahead->tile->IsFloorTileEnemy()) Camp::Stand(ahead->x, ahead->y);
        return flies();
    }, 60);
    Camp::Stand(fist.ThisNode->x, fist.ThisNode->y);  // from where it flies
    duel.play->Until([&] { return !flies(); });
    EXPECT_NE(fist.ThisNode, Camp::Hero().ThisNode);
    EXPECT_EQ(fist.ThisNode->tile->ActiveCharacter(), Ref<Character>(&fist));
}

}  // namespace
