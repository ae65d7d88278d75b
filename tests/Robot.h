#pragma once

#include <deque>
#include <map>
#include <random>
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
    bool isSocial = false;                     // talks once in each room to everybody there, and tries what they offer
    std::mt19937 random{1};

    // One decision: leave a cell that will be struck, else strike the nearest monster, else go on through the upper half of the room.
    void Act() {
        const json state = play.State();
        if (!state.value("playing", false)) return void(play.Wait(0.2));
        if (std::exchange(wasAtHome, IsAtHome(state)) < IsAtHome(state)) met.clear(), knocks.clear();
        if (isSocial && !state["panels"].empty()) return Visit(state);
        if (state.contains("talk")) return void(play.Press(play.Shows("Answer_0") ? "Answer_0" : play.Shows("Like") ? "Like" : "Leave").Wait(0.3));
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
        if (goals.empty() && isSocial)
            for (auto& thing : state["things"])
                if (thing.value("usable", false) || IsWorthAVisit(state, thing)) goals.insert(CellOf(thing));
        if (monsters.empty() && !KeyTowards(CellOf(state["hero"]), FloorOf(state, ".~*p"), goals)) goals.clear();  // a heart on the ice
        if (goals.empty())
            for (auto& exit : state["exits"])
                if (exit["open"] && exit["leads"] != "Back") goals.insert(CellOf(exit));
        if (isSocial && monsters.empty())      // who waits behind a door with a lock is worth a key
            for (auto& exit : state["exits"])
                if (exit["leads"] == "Special" && (exit["open"] || ++knocks[RoomOf(state)] < 40)) goals = {CellOf(exit)};
        if (goals.empty() && monsters.empty() && !state["exits"].empty()) {  // some gates open at a touch, others never
            const json& gate = state["exits"][static_cast<std::size_t>(decisions / 20) % state["exits"].size()];
            if (gate["kind"] == "Gate" && gate["leads"] != "Back") goals.insert(CellOf(gate));
        }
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

    // Touches whatever can be touched, then goes.
    void Visit(const json& meeting) {
        met.insert(Meeting(meeting, meeting.contains("talk") ? meeting["talk"]["npc"] : json("CampFire")));
        for (int touches = 0; touches < 40; ++touches) {
            const json state = play.State();
            if (state["panels"].empty()) return;
            std::vector<std::string> names;
            for (auto& button : state["buttons"])
                if (touches > 12 || button["name"] != "Leave") names.push_back(button["name"]);
            if (names.empty()) play.Key("Escape");
            else play.Press(names[random() % names.size()]);
            play.Wait(0.5);
        }
        for (int i = 0; i < 9 && !play.State()["panels"].empty(); ++i) play.Key("Escape").Wait(1);
    }

    // Walks up to somebody or something, and into it, until a window opens.
    void WalkTo(std::string_view what) {
        for (int steps = 0; steps < 40; ++steps) {
            const json state = play.State();
            if (!state["panels"].empty()) return;
            std::set<Cell> goals;
            for (auto& thing : state["things"])
                if (thing["kind"] == what || thing.value("who", "") == what) goals.insert(CellOf(thing));
            const char* key = KeyTowards(CellOf(state["hero"]), FloorOf(state), goals);
            if (!key) break;
            play.Press(std::string("SwipeButton_") + key).Wait(0.5);
        }
        ADD_FAILURE() << "no way to " << what;
    }

private:
    static bool IsAtHome(const json& state) { return state["room"]["index"] == 0; }
    static std::string RoomOf(const json& state) { return state["room"]["name"].get<std::string>() + state["room"]["index"].dump(); }
    static std::string Meeting(const json& state, const json& who) { return RoomOf(state) + who.get<std::string>(); }
    bool IsWorthAVisit(const json& state, const json& thing) {
        if (thing["kind"] == "Box") return ++knocks[RoomOf(state) + "Box"] < 40;  // some want a key
        if (thing["kind"] == "CampFire") return !IsAtHome(state) && !met.contains(Meeting(state, thing["kind"])) && ++knocks[RoomOf(state) + "Fire"] < 40;  // one offers no cards
        return thing["kind"] == "NPC" && !met.contains(Meeting(state, thing["who"]));
    }
    bool wasAtHome = false;
    std::set<std::string> met;                 // in this run: where, and whom
    std::map<std::string, int> knocks;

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
