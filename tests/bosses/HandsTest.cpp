#include "Duel.h"
#include "bosses/HandedBoss.h"
#include "dungeon/MapBossStage.h"

namespace {

struct Handed {
    const char* name;
    int stage;
};
class HandedBosses : public testing::TestWithParam<Handed> {};
INSTANTIATE_TEST_SUITE_P(, HandedBosses, testing::Values(Handed{"Gaurdian", 5}, Handed{"Python", 12}),
                         [](const auto& boss) { return std::string(boss.param.name); });

HandedBoss& Body() { return *Camp::Room().Beside<MapBossStage>()->boss.As<HandedBoss>(); }

// Three times a minute at most, behind all hands and without. MINUTES=20 tells more.
TEST_P(HandedBosses, SpareWhoLeavesTheRedCells) {
    const char* asked = std::getenv("MINUTES");
    const int minutes = asked ? std::atoi(asked) : 3;
    for (bool isBare : {false, true}) {
        int hits = 0;
        for (int i = 0; i < minutes; ++i) {
            Duel duel(GetParam().name, i);
            for (auto& hand : Body().hands)
                if (isBare) hand->FinishOff();
            for (auto& [by, count] : duel.Play(Duel::Dodges, 60, 1000).hits) hits += count;
        }
        EXPECT_LE(hits, 3 * minutes) << isBare;
        if (asked) printf("%d in %d minutes\n", hits, minutes);
    }
    EXPECT_EQ(Duel(GetParam().name).Play(Duel::Stands, 60).lost, 14);
}

TEST_P(HandedBosses, CanBeWonWithWhatARunHas) {
    const char* duels = std::getenv("DUELS");
    for (int i = 0; i < (duels ? std::atoi(duels) : 1); ++i) {
        Duel duel(GetParam().name, i);
        Camp::Hero().AttackDamagePlus = 3 * GetParam().stage;  // by what a run has gathered until then
        const Duel::Outcome end = duel.Play(Duel::Fights, 300, 30);
        EXPECT_TRUE(end.isWon) << i;
        if (duels) printf("%s in %.0f s, lost %d\n", end.isWon ? "won" : "fell", end.seconds, end.lost);
    }
}

}  // namespace
