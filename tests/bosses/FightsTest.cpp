#include "Duel.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"

namespace {

constexpr const char* beginners[] = {"DarkKnightGeneral", "SlimeKing", "FrogKing"};

// Nobody is struck out of nowhere, and who only stands there has fallen within a minute.
TEST(BossFights, SpareWhoLeavesTheRedCells) {
    for (const std::string boss : beginners) {
        Duel duel(boss);
        for (auto& guard : std::vector(Camp::Room().enemyList))
            if (!guard->isBoss) guard->FinishOff();
        EXPECT_LE(duel.Play(Duel::Dodges, 60, 1000).hits, 3) << boss;
        EXPECT_EQ(duel.Play(Duel::Stands, 60).lost, 14) << boss;
    }
}

// By a swordsman without a single blessing. DUELS=10 tells more of each.
TEST(BossFights, CanBeWon) {
    const char* duels = std::getenv("DUELS");
    for (const std::string boss : beginners)
        for (int i = 0; i < (duels ? std::atoi(duels) : 1); ++i) {
            const Duel::Outcome end = Duel(boss, i).Play(Duel::Fights, 150);
            EXPECT_TRUE(end.isWon) << boss << " " << i;
            if (duels) printf("%s: %s in %.0f s, lost %d\n", boss.c_str(), end.isWon ? "won" : "fell", end.seconds, end.lost);
        }
}

TEST(BossFights, TheSlimeKingFallsApartIntoFour) {
    Duel duel("SlimeKing");
    Camp::Room().enemyList[0]->FinishOff();
    std::size_t young = 0;
    duel.play->Until([&] { return (young = std::max(young, Camp::Room().enemyList.size())) == 4; });
    EXPECT_TRUE(services.Game->bossClear);
    duel.play->Wait(1);
    EXPECT_FALSE(duel.play->State()["exits"][0]["open"]);
    for (auto& slime : std::vector(Camp::Room().enemyList)) slime->FinishOff();
    duel.play->Until([&] { return duel.play->State()["exits"][0]["open"].get<bool>(); });
}

int Swamps() {
    return static_cast<int>(std::ranges::count_if(Camp::Room().nodes, [](auto& cell) { return cell->tile->TileType == TileType::Swamp; }));
}

TEST(BossFights, TheFrogKingFloodsHisHall) {
    for (bool isWave : {false, true}) {
        Duel duel("FrogKing");
        const int before = Swamps();
        duel.Play(Duel::Stands, 12, 1000);
        const int more = Swamps() - before;
        EXPECT_GE(more, 2);
        services.Arcade->IsWaveMode = isWave;  // there the hall serves again
        duel.Play(Duel::Stands, 6, 1000);
        const int stay = Swamps();
        Camp::Room().enemyList[0]->FinishOff();
        EXPECT_EQ(Swamps() < stay, isWave);
        services.Arcade->IsWaveMode = false;
    }
}

}  // namespace
