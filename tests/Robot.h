#pragma once

#include <deque>
#include <map>
#include <set>

#include "Play.h"
#include "engine/Store.h"

// Programs that play whole runs. They know no more than a person sees: `state`, keys, touches and time.
using nlohmann::json;
using Cell = std::pair<int, int>;

inline Cell CellOf(const json& thing) { return {thing["x"], thing["y"]}; }

class Robot {
public:
    explicit Robot(Play& play) : play(play) {}
    bool isHasty = false;                      // strikes on, whatever is about to hit him
    bool isSkilled = false;                    // casts at each fourth blow, and takes the hearts that lie about

    // One decision: leave a cell that will be struck, else strike the nearest monster, else go on through the upper half of the room.
    void Act() {
        const json state = play.State();
        if (!state.value("playing", false)) return void(play.Wait(0.2));
        if (state.contains("talk")) return void(play.Press(play.Shows("Answer_0") ? "Answer_0" : "Leave").Wait(0.3));
        std::set<Cell> dangers, monsters, goals;
        if (!isHasty)
            for (auto& danger : state.value("danger", json::array())) dangers.insert(CellOf(danger));
        ice = FloorOf(state, "*"), holes = FloorOf(state, " ");
        shields.clear();
        for (auto& monster : state["monsters"]) {
            monsters.insert(CellOf(monster));
            if (monster.contains("shield")) shields.insert({CellOf(monster["shield"]), CellOf(monster)});
        }
        const bool flees = dangers.contains(CellOf(state["hero"]));
        std::set<Cell> floor = FloorOf(state);
        for (auto& cell : monsters) floor.erase(cell);
        if (flees) goals = floor;
        else if (!monsters.empty()) goals = monsters;
        if (goals.empty() && isSkilled)
            for (auto& thing : state["things"])
                if (thing["kind"] == "Heart") goals.insert(CellOf(thing));
        if (goals.empty())
            for (auto& thing : state["things"])
                if (thing["kind"] == "Cage" || thing["kind"] == "PetBox") goals.insert(CellOf(thing));  // the doors wait for it
        if (goals.empty())
            for (auto& exit : state["exits"])
                if (exit["open"] && exit["leads"] != "Back") goals.insert(CellOf(exit));
        for (auto& cell : dangers) (flees ? goals : floor).erase(cell);
        const char* key = KeyTowards(CellOf(state["hero"]), floor, goals);
        if (!key) key = KeyTowards(CellOf(state["hero"]), FloorOf(state, ".~*p"), goals);  // he cuts his way
        if (!key && !monsters.empty()) key = KeyTowards(CellOf(state["hero"]), floor, floor);  // he lures them to where he can strike
        if (++decisions % (monsters.empty() ? 9 : 40) == 0) key = ways[decisions / 9 % 4].key;  // ice may carry him to and fro for ever
        if (key && isSkilled && !flees && !monsters.empty()) Fight(state["hero"], key, floor, monsters);
        else if (key) play.Key(Meant(state["hero"], key));
        play.Wait(flees ? 0.1 : 0.3);
    }

    template <class Condition>
    bool ActUntil(const Condition& isDone, int most) {
        for (int i = 0; i < most; ++i) {
            if (isDone(play.State())) return true;
            Act();
        }
        return false;
    }

private:
    struct Way { const char* key; int x, y; };
    static constexpr Way ways[] = {{"Up", 0, 1}, {"Down", 0, -1}, {"Left", -1, 0}, {"Right", 1, 0}};

    // A key held charges the skill; who shoots goes on shooting instead, also from afar.
    void Fight(const json& hero, const char* towards, const std::set<Cell>& floor, const std::set<Cell>& foes) {
        const int reach = hero["type"] == "Archer" || hero["type"] == "Gunner" ? 4 : 1;
        const bool isStrong = 2 * hero["hp"].get<int>() >= hero["maxHp"].get<int>();  // some pay with their HP
        for (auto& [key, x, y] : ways) {
            Cell next = CellOf(hero);
            for (int cells = 1; cells <= reach; ++cells) {
                next = {next.first + x, next.second + y};
                const bool isAimed = foes.contains(next) && (reach > 1 || key == towards);
                if (isAimed && reach > 1) return void(play.Hold(Meant(hero, key), 0.45));
                if (isAimed && isStrong && ++blows % 4 == 0) return void(play.Hold(Meant(hero, key), hero["skillTime"].get<double>() + 0.1));
                if (!floor.contains(next)) break;
            }
        }
        play.Key(Meant(hero, towards));
    }

    // What he has to press: a curse turns his controls round.
    static const char* Meant(const json& hero, const char* key) {
        if (hero["reversed"])
            for (std::size_t i = 0; i < std::size(ways); ++i)
                if (ways[i].key == std::string_view(key)) return ways[i ^ 1].key;
        return key;
    }

    static std::set<Cell> FloorOf(const json& state, std::string_view kinds = ".~*") {
        std::set<Cell> floor;
        const json& cells = state["room"]["cells"];
        for (int y = 0; y < static_cast<int>(cells.size()); ++y) {
            const std::string row = cells[cells.size() - 1 - static_cast<std::size_t>(y)];
            for (int x = 0; x < static_cast<int>(row.size()); ++x)
                if (kinds.find(row[static_cast<std::size_t>(x)]) != kinds.npos) floor.insert({x, y});
        }
        return floor;
    }

    // The first key of a shortest way to one of the cells, past raised shields and over ice; none when there is no way now.
    const char* KeyTowards(Cell start, const std::set<Cell>& floor, const std::set<Cell>& goals) const {
        std::map<Cell, const char*> first{{start, nullptr}};
        std::deque<Cell> open{start};
        for (; !open.empty(); open.pop_front()) {
            const Cell at = open.front();
            if (at != start && goals.contains(at)) return first[at];
            for (auto& way : ways) {
                Cell next{at.first + way.x, at.second + way.y};
                if ((!floor.contains(next) && !goals.contains(next)) || shields.contains({at, next})) continue;
                while (ice.contains(next) && floor.contains(next) && floor.contains({next.first + way.x, next.second + way.y})) next = {next.first + way.x, next.second + way.y};
                if (first.contains(next) || (ice.contains(next) && holes.contains({next.first + way.x, next.second + way.y}))) continue;
                first[next] = first[at] ? first[at] : way.key;
                open.push_back(next);
            }
        }
        return nullptr;
    }

    Play& play;
    std::set<Cell> ice, holes;
    std::set<std::pair<Cell, Cell>> shields;   // from where whom no blow reaches
    int decisions = 0, blows = 0;
};

inline bool IsIn(const json& state, const char* room) { return state.contains("room") && state["room"]["name"].get<std::string>().find(room) != std::string::npos; }

// As one who has been through the guides.
inline void BeginBeyondTheGuides() {
    Store::SetInt("Tutorial", 4);
    Store::SetInt("TutorialDie", 2);
    Store::SetInt("SelectedStage", 1);
}
