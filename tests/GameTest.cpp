#include <deque>
#include <map>
#include <random>
#include <set>

#include "Play.h"
#include "TemporaryFolder.h"
#include "enemies/Enemy.h"
#include "engine/Database.h"
#include "engine/Object.h"
#include "engine/Saved.h"

// Whole runs, played by programs that know no more than a person sees: `state`, keys, touches and time.
namespace {

using nlohmann::json;
using Cell = std::pair<int, int>;

Cell CellOf(const json& thing) { return {thing["x"], thing["y"]}; }

class Robot {
public:
    explicit Robot(Play& play) : play(play) {}

    // One decision: leave a cell that will be struck, else strike the nearest monster, else go on through the upper half of the room.
    void Act() {
        const json state = play.State();
        if (!state.value("playing", false)) return void(play.Wait(0.2));
        std::set<Cell> dangers, monsters, goals;
        for (auto& danger : state.value("danger", json::array())) dangers.insert(CellOf(danger));
        for (auto& monster : state["monsters"]) monsters.insert(CellOf(monster));
        const bool flees = dangers.contains(CellOf(state["hero"]));
        std::set<Cell> floor = FloorOf(state);
        for (auto& cell : monsters) floor.erase(cell);
        if (flees) goals = floor;
        else if (!monsters.empty()) goals = monsters;
        else
            for (auto& exit : state["exits"])
                if (exit["open"] && exit["y"] != 0) goals.insert(CellOf(exit));
        for (auto& cell : dangers) (flees ? goals : floor).erase(cell);
        const char* key = KeyTowards(CellOf(state["hero"]), floor, goals);
        if (key) play.Key(key);
        play.Wait(flees ? 0.1 : 0.3);
    }

    template <class Condition>
    bool ActUntil(const Condition& isDone, int decisions) {
        for (int i = 0; i < decisions; ++i) {
            if (isDone(play.State())) return true;
            Act();
        }
        return false;
    }

private:
    static std::set<Cell> FloorOf(const json& state) {
        std::set<Cell> floor;
        const json& cells = state["room"]["cells"];
        for (int y = 0; y < static_cast<int>(cells.size()); ++y) {
            const std::string row = cells[cells.size() - 1 - static_cast<std::size_t>(y)];
            for (int x = 0; x < static_cast<int>(row.size()); ++x)
                if (const char kind = row[static_cast<std::size_t>(x)]; kind == '.' || kind == '~') floor.insert({x, y});
        }
        return floor;
    }

    // The first key of a shortest way to one of the cells; none when there is no way now.
    static const char* KeyTowards(Cell start, const std::set<Cell>& floor, const std::set<Cell>& goals) {
        struct Way { const char* key; int x, y; } constexpr ways[] = {{"Up", 0, 1}, {"Down", 0, -1}, {"Left", -1, 0}, {"Right", 1, 0}};
        std::map<Cell, const char*> first{{start, nullptr}};
        std::deque<Cell> open{start};
        for (; !open.empty(); open.pop_front()) {
            const Cell at = open.front();
            if (at != start && goals.contains(at)) return first[at];
            for (auto& way : ways) {
                const Cell next{at.first + way.x, at.second + way.y};
                if (first.contains(next) || (!floor.contains(next) && !goals.contains(next))) continue;
                first[next] = first[at] ? first[at] : way.key;
                open.push_back(next);
            }
        }
        return nullptr;
    }

    Play& play;
};

bool IsIn(const json& state, const char* room) { return state.contains("room") && state["room"]["name"].get<std::string>().find(room) != std::string::npos; }

// As one who has been through the guides.
void BeginBeyondTheGuides() {
    Store::SetInt("Tutorial", 4);
    Store::SetInt("TutorialDie", 2);
    Store::SetInt("SelectedStage", 1);
}

}  // namespace

TEST(Game, LeadsFromTheCampToABossAndBack) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    BeginBeyondTheGuides();
    int gold = 0;
    {
        Play play("Bootstrap");
        play.Until([&] { return play.State().value("playing", false); });
        EXPECT_TRUE(IsIn(play.State(), "Camp"));
        Robot robot(play);
        EXPECT_TRUE(robot.ActUntil([](const json& state) { return IsIn(state, "BossMap"); }, 4000)) << play.State();
        play.Until([&] { return IsIn(play.State(), "Camp") && play.State()["playing"]; }, 300);  // he stands there and is struck down
        gold = play.State()["gold"];
        EXPECT_GT(gold, 2500);
        EXPECT_EQ(play.State()["hero"]["hp"], play.State()["hero"]["maxHp"]);
    }
    Store::Close();
    {
        Database database(folder.path + "/store.db");
        for (Statement stored(database, "SELECT key FROM entries"); stored.Step();)
            EXPECT_TRUE(AnySaved::Find(stored.Text(0))) << stored.Text(0) << " would miss in a cloud save";
    }
    Engine::ResetStatics();
    Store::Open(folder.path);
    {
        Play play("Bootstrap");
        play.Until([&] { return play.State().value("playing", false); });
        EXPECT_EQ(play.State()["gold"], gold) << "it is kept";
    }
    Store::Close();
}

// The door of the boss's hall opens for who wins there, and leads on.
TEST(Game, GoesOnBehindTheBoss) {
    BeginBeyondTheGuides();
    Play play("Bootstrap");
    play.Until([&] { return play.State().value("playing", false); });
    Robot robot(play);
    auto winUntil = [&](const char* room) {
        return robot.ActUntil([&](const json& state) {
            for (auto& monster : Objects::All<Enemy>())
                if (monster->ThisObject().IsActive() && state.value("playing", false)) monster->FinishOff();
            return IsIn(state, room);
        }, 2000);
    };
    EXPECT_TRUE(winUntil("BossMap")) << play.State();
    EXPECT_TRUE(winUntil("Camp")) << play.State();
}

// Whatever fingers and keys do, the game goes on: nothing fails, the hero can always act again, and rooms that were left
// leave nothing behind.
TEST(Game, StandsRandomInput) {
    const char* keys[] = {"Up", "Down", "Left", "Right", "W", "A", "S", "D", "Space", "Return", "Escape"};
    for (std::uint64_t seed : {1, 2, 3}) {
        SCOPED_TRACE(seed);
        BeginBeyondTheGuides();
        Play play("Bootstrap", Play::Without, seed);
        play.Until([&] { return play.State().value("playing", false); });
        Robot robot(play);
        std::mt19937_64 random(seed);
        auto upTo = [&](int count) { return static_cast<int>(random() % static_cast<std::uint64_t>(count)); };
        int most = 0;
        for (int i = 0; i < 3400; ++i) {
            switch (upTo(6)) {
            case 0: case 1: case 2: play.Key(keys[upTo(std::size(keys))]); break;
            case 3: play.Hold(keys[upTo(std::size(keys))], upTo(20) * 0.1); break;
            case 4: play.Touch(upTo(540), upTo(960)); break;
            default: play.Drag(upTo(540), upTo(960), upTo(540), upTo(960), upTo(5) * 0.05);
            }
            if (upTo(3) == 0) play.Wait(upTo(10) * 0.05);
            if (upTo(3) == 0) robot.Act();  // so that it gets somewhere
            most = std::max(most, Objects::Count());
        }
        for (int i = 0; i < 9 && !play.State()["panels"].empty(); ++i) play.Key("Escape").Wait(1);  // the last one may have paused the game
        play.Until([&] { return play.State().value("playing", false) && !play.State()["hero"]["busy"]; }, 60);
        EXPECT_LT(most, 20000);
        Store::Close();  // a new player for each
    }
}
