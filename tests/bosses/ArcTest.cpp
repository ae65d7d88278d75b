#include "Viewer.h"
#include "data/ArcadeTypes.h"
#include "flow/ArcadeManager.h"
#include "world/Danger.h"

namespace {

// With some blessings by then. DUELS=10 tells more; FORGETS=0.2 is nearer to a person.
TEST(Arc, CanBeBeatenByWhoRemembers) {
    const char* duels = std::getenv("DUELS");
    for (int i = 0; i < (duels ? std::atoi(duels) : 1); ++i) {
        Viewer viewer(static_cast<std::uint64_t>(i));
        if (const char* share = std::getenv("FORGETS")) viewer.forgets = std::stof(share);
        const Duel::Outcome end = viewer.Play(Duel::Fights, 400, 60);
        EXPECT_TRUE(end.isWon) << i;
        if (duels) printf("%s in %.0f s, lost %d, %d short circuits, %d tapes\n", end.isWon ? "won" : "fell", end.seconds, end.lost, viewer.circuits, viewer.tapes);
    }
}

TEST(Arc, SparesWhoPlaysAlongAndNobodyElse) {
    Viewer viewer(2);
    EXPECT_LE(viewer.Play(Duel::Dodges, 60, 1000).hits["Arc"], 3);
    EXPECT_EQ(viewer.Play(Duel::Stands, 60).lost, 14);
}

TEST(Arc, IsHitByATapeThatIsPushedIntoIt) {
    Duel duel("Arc");
    Boss_Arc& arc = *Boss_Arc::Here();
    Camp::Hero().IsImmotal = true;
    const auto tape = [] { return Objects::First<VideoTape>(); };
    const auto cell = [&] { return std::pair(tape()->footprint->Cell()->x, tape()->footprint->Cell()->y); };
    duel.play->Until([&] { return arc.Phase() == 1 && tape() && tape()->ThisObject().IsActive(); }, 200);

    using Cell = std::pair<int, int>;
    struct Case { Cell hero, tape, end; bool isNew; } cases[] = {
        {{9, 4}, {8, 4}, {7, 4}, false},
        {{4, 2}, {5, 3}, {5, 3}, false},   // neither in its row nor in its column
        {{5, 3}, {5, 4}, {5, 4}, false},   // at the foot of the stage it waits to be pushed aside
        {{5, 2}, {5, 3}, {5, 4}, false},
        {{2, 2}, {2, 3}, {}, true},        // in a corner it would be lost
        {{8, 3}, {9, 3}, {}, true},
        {{6, 2}, {6, 3}, {6, 4}, false}};
    for (auto& [hero, from, end, isNew] : cases) {
        SCOPED_TRACE(testing::Message() << from.first << " " << from.second);
        Camp::Stand(hero.first, hero.second);
        tape()->footprint->StandOn(Camp::Grid().GetNode(from.first, from.second));
        tape()->ThisObject().Position(tape()->footprint->Cell()->position);
        tape()->PushVideoTape();
        duel.play->Wait(isNew ? 1.1 : 0.6);
        if (isNew) EXPECT_TRUE(cell() == Cell(3, 2) || cell() == Cell(9, 2));
        else EXPECT_EQ(cell(), end);
    }
    Camp::Stand(6, 3);
    const int before = arc.HP();
    EXPECT_FALSE(arc.IsAttackAble() || arc.IsAttackAbleVision());
    tape()->PushVideoTape();
    duel.play->Wait(0.8);
    EXPECT_EQ(arc.HP(), before - 2000);
    EXPECT_TRUE(arc.IsAttackAble());
    EXPECT_EQ(arc.Phase(), 0);             // the game is over
    duel.play->Wait(4);
    EXPECT_FALSE(arc.IsAttackAble());
}

// At whatever moment its hall is left, it begins anew; and with it goes all that it has left there. LIVES=100 finds more.
TEST(Arc, LeavesNothingBehind) {
    const char* lives = std::getenv("LIVES");
    for (int life = 0; life < (lives ? std::atoi(lives) : 3); ++life) {
        SCOPED_TRACE(life);
        Viewer viewer(static_cast<std::uint64_t>(life));
        Map& hall = Camp::Room();
        const auto left = [] {
            const Ref<VideoTape> tape = Objects::First<VideoTape>();
            const bool isFree = !Camp::At(2, 4).IsBlockedTile() && !Camp::At(10, 4).IsBlockedTile();
            return !Danger::All().empty() || (tape && tape->ThisObject().IsActive()) || !isFree;
        };
        viewer.Play(Duel::Fights, Random::Range(1, 60), 1000);
        hall.ThisObject().SetActive(false);
        viewer.play->Wait(0.1);
        EXPECT_FALSE(left());
        hall.ThisObject().SetActive(true);
        viewer.play->Wait(0.1);
        EXPECT_EQ(Boss_Arc::Here()->Phase(), 0);
        Boss_Arc::Here()->SetHP(Boss_Arc::Here()->MaxHP);  // or it could fall too early
        viewer.Play(Duel::Fights, Random::Range(1, 60), 1000);
        services.Arcade->played = ArcadeMode::EnemyWave;
        Boss_Arc::Here()->FinishOff();
        EXPECT_TRUE(Danger::All().empty());
        viewer.play->Wait(0);
        EXPECT_EQ(services.Arcade->arcadeClear[ArcadeMode::EnemyWave], 1);
        Camp::Return(*viewer.play);  // the run is won
    }
}

}  // namespace
