#include <fmt/format.h>

#include <fstream>
#include <set>

#include "Camp.h"
#include "Robot.h"
#include "characters/PlayerMapChange.h"
#include "dungeon/RoomClass.h"
#include "dungeon/RoomExits.h"
#include "world/ObjectPoolManager.h"

// Robots fight in each floor room, and go to its exit. They know nothing of cover, or of traps that lie still: a careful one
// only leaves what is about to be struck, a hasty one not even that. Somebody who looks loses less.
namespace {

constexpr double patience = 90;  // s

struct Outcome {
    int lost;
    double seconds;
};

class Fights : public Camp {
public:
    Outcome In(int room, std::uint64_t seed, bool isHasty) {
        constexpr int life = 1000;
        const int stage = Grid().selectedStage;
        const Ref<Map> before = &Room();
        Player& hero = Hero();
        EnterStage(Grid(), stage);
        Random::Seed(seed);
        hero.MaxHP = life, hero.SetHP(life), hero.SetShield(0);
        Grow(stage);
        hero.Beside<PlayerMapChange>()->Leave(room, 1);
        play.Until([&] { return IsPlaying() && Ref(&Room()) != before; });

        const double start = Clock::time;
        Robot robot(play);
        robot.isHasty = isHasty;
        while (!IsOver() && Clock::time < start + patience) robot.Act();
        return {life - hero.HP(), Clock::time - start};
    }

    // Calls take(name of its list, name, index) for each, in the first stage that has it.
    void ForEachRoom(const auto& take) {
        constexpr const char* lists[] = {"hunt", "crossing", "siege", "nest", "treasure"};
        std::set<std::string> known;
        for (int stage = 1; stage < 16; ++stage) {
            EnterStage(Grid(), stage);
            for (std::size_t list = 0; list < std::size(lists); ++list) {
                const MapData rooms = Grid().CurStageData().mapLevelDatas.at(list);
                for (std::size_t i = 0; i < rooms.mapName.size(); ++i)
                    if (known.insert(rooms.mapName[i]).second) take(lists[list], rooms.mapName[i], rooms.mapIndex[i]);
            }
        }
        EnterStage(Grid(), 9);
        for (const Ref<Map>& trial : Grid().abyssSpecialEnemyMaps) take("on time", trial->ThisObject().name, trial->mapIndex);
    }

private:
    static bool IsOver() {
        if (!Room().enemyList.empty() || services.ObjectPools->HasPendingSummonEnemyMarkers()) return false;
        return std::ranges::any_of(Room().DoorList, [](auto& door) {
            return door.Id() != Room().entranceDoor.Id() && Distance(door->ThisObject().Position(), Hero().ThisNode->position) < 1.1f;
        });
    }
};

}  // namespace

TEST(RoomFights, AreWonAndLeadOn) {
    Fights fights;
    fights.ForEachRoom([&](const char*, const std::string& name, int room) {
        Outcome fight = fights.In(room, 1, true);
        EXPECT_LT(fight.seconds, patience) << name << ": he is stuck";
        const int stage = Camp::Grid().selectedStage, most = 7 * std::min(stage, stage < 9 ? 3 : 4);  // about what he has by then
        if (fight.lost > most) fight = fights.In(room, 2, true);  // once is bad luck
        EXPECT_LE(fight.lost, most) << name;
    });
}

// Who draws rooms asks for what they cost: build/tests --gtest_also_run_disabled_tests --gtest_filter='RoomFights.*Table'
// writes build/rooms/table.txt. ONLY="Crypt Fen" in the environment takes those.
TEST(RoomFights, DISABLED_Table) {
    Fights fights;
    std::ofstream table("build/rooms/table.txt");
    const char* only = std::getenv("ONLY");
    table << "               HP lost by a careful robot, and by a hasty one: middle of nine (least to most), and seconds\n";
    fights.ForEachRoom([&](const char* list, const std::string& name, int room) {
        if (only && std::string(only).find(name) == std::string::npos) return;
        table << fmt::format("{:2} {:8} {:14}", Camp::Grid().selectedStage, list, name);
        for (bool isHasty : {false, true}) {
            std::vector<int> lost;
            std::vector<double> seconds;
            for (std::uint64_t seed = 1; seed <= 9; ++seed) {
                const Outcome fight = fights.In(room, seed, isHasty);
                lost.push_back(fight.lost), seconds.push_back(fight.seconds);
            }
            std::ranges::sort(lost), std::ranges::sort(seconds);
            table << fmt::format(" | {:2} ({} to {:2}) {:3.0f} s", lost[4], lost[0], lost[8], seconds[4]);
            if (seconds[8] >= patience) table << " STUCK";
            // One who never looks pays in the first stage, but gets through.
            if (isHasty && Camp::Grid().selectedStage == 1) EXPECT_TRUE(1 <= lost[4] && lost[4] <= 3) << name << " costs " << lost[4];
        }
        table << std::endl;
    });
}
