#pragma once

#include <deque>
#include <map>
#include <set>

#include "../Camp.h"
#include "../Robot.h"
#include "engine/Random.h"
#include "meta/Infomation.h"

// Fights in the real halls, of a program that knows no more than a person sees. It answers what it sees 0.3 s later.
//
//     Duel duel("SlimeKing");
//     const Duel::Outcome end = duel.Play(Duel::Fights, 120);
class Duel {
public:
    enum Player { Stands, Dodges, Fights };
    struct Outcome {
        bool isWon = false;
        double seconds = 0;                    // of the fight
        int lost = 0;
        std::map<std::string, int> hits;       // by whom
    };

    virtual ~Duel() = default;
    explicit Duel(const std::string& boss, std::uint64_t seed = 1) {
        BeginBeyondTheGuides();
        play.emplace("Bootstrap");
        play->Until(&Camp::IsPlaying);
        EXPECT_EQ(Script::Do("enter BossMap/BossMap_" + boss), "ok");
        stage = Camp::Grid().selectedStage;    // his own: behind his door begins the next one
        play->Until([&] { return Camp::IsPlaying() && play->State().contains("boss"); }, 30);
        Camp::Grow(stage);
        Random::Seed(seed);
    }

    // Until one side has fallen. An answer to a new danger takes 0.3 s, as it takes a person.
    Outcome Play(Player player, double most, int health = 14) {
        ::Player& hero = Camp::Hero();
        hero.MaxHP = health;
        hero.SetHP(health);
        Outcome end;
        const double start = Clock::time;
        double safe = start;                   // when he last saw nothing to fear
        for (int before = health; Clock::time < start + most && hero.ExistHP(); before = hero.HP()) {
            const nlohmann::json state = play->State();
            if (state["monsters"].empty() && !state.contains("boss")) {
                end.isWon = true;
                break;
            }
            const char* key = nullptr;
            if (player != Stands && hero.isMoveable) key = Answer(state, player, safe);
            if (key) play->Key(key);
            play->Wait(key ? 0.1 : 0.06);
            if (hero.HP() < before) ++end.hits[services.Progression->BeHit];
        }
        end.lost = health - std::max(hero.HP(), 0);
        end.seconds = Clock::time - start;
        return end;
    }

    std::optional<::Play> play;
    int stage = 0;

protected:
    Duel() = default;                          // a fight elsewhere
    using Cell = std::pair<int, int>;
    using Cells = std::set<Cell>;
    struct Way { const char* key; int x, y; };
    static constexpr Way ways[] = {{"Up", 0, 1}, {"Down", 0, -1}, {"Left", -1, 0}, {"Right", 1, 0}};
    static Cell At(const nlohmann::json& thing) { return {thing["x"], thing["y"]}; }

    virtual const char* Answer(const nlohmann::json& state, Player player, double& safe) {
        const Cell own = At(state["hero"]);
        Cells red, foes, weak, floor = FloorOf(state);
        for (auto& danger : state.value("danger", nlohmann::json::array())) red.insert(At(danger));
        for (auto& monster : state["monsters"]) foes.insert(At(monster));
        for (const Cell& foe : foes) floor.erase(foe);
        const nlohmann::json boss = state.value("boss", nlohmann::json());
        const bool looksAway = !boss.is_null() && boss["demand"] == "LookAway";
        Cells free = floor;
        for (const Cell& cell : red) free.erase(cell);
        if (red.contains(own)) return Clock::time < safe + 0.3 ? nullptr : KeyTowards(own, floor, free);
        if (looksAway && !IsAway(At(state["monsters"][0]), own, state["hero"]["facing"])) return Clock::time < safe + 0.3 ? nullptr : KeyAway(At(state["monsters"][0]), own, red);
        safe = Clock::time;
        if (player != Fights || looksAway) return nullptr;
        floor = free;
        Cells others;
        for (auto& monster : state["monsters"])
            if (boss.is_null() || monster["type"] != boss["type"]) others.insert(At(monster));
        if (!boss.is_null())
            for (auto& cell : boss["weak"]) weak.insert(At(cell));
        if (!boss.is_null() && boss["type"] == "AbyssEye" && others.empty() && !weak.empty()) return PushTwin(own, floor, *weak.begin());
        if (boss.is_null() || boss["type"] != "DarkKnightGeneral") others.merge(weak);
        else if (others.empty()) return BesideHim(boss, own, floor, weak);
        return Camp::Hero().isAttackable || !IsBeside(own, others) ? KeyTowards(own, floor, others) : nullptr;
    }

    static bool IsAway(Cell from, Cell own, const std::string& facing) {
        return std::ranges::any_of(ways, [&](const Way& way) { return facing == way.key && way.x * (own.first - from.first) + way.y * (own.second - from.second) > 0; });
    }
    // Into a wall will do.
    static const char* KeyAway(Cell from, Cell own, const Cells& red) {
        const char* key = nullptr;
        for (auto& way : ways)
            if (IsAway(from, own, way.key) && (!key || !red.contains({own.first + way.x, own.second + way.y}))) key = way.key;
        return key;
    }

    // Some block where they look.
    static const char* BesideHim(const nlohmann::json& boss, Cell own, const Cells& floor, const Cells& weak) {
        Cells open;
        const Cell at = weak.empty() ? own : *weak.begin();
        for (auto& [key, x, y] : ways)
            if (boss["facing"] != key) open.insert({at.first + x, at.second + y});
        if (open.contains(own)) return Camp::Hero().isAttackable ? KeyTowards(own, floor, weak) : nullptr;
        for (auto it = open.begin(); it != open.end();) it = floor.contains(*it) ? std::next(it) : open.erase(it);
        return KeyTowards(own, floor, open);
    }
    // From the outer side, across the hall.
    static const char* PushTwin(Cell own, Cells floor, Cell twin) {
        constexpr int middle = 4;
        const int out = twin.first < middle ? -1 : 1;
        const Cell start{twin.first + out, twin.second};
        floor.erase(twin);
        return own == start ? (out < 0 ? "Right" : "Left") : KeyTowards(own, floor, {start});
    }
    static bool IsBeside(Cell own, const Cells& cells) {
        return std::ranges::any_of(cells, [&](const Cell& cell) { return std::abs(cell.first - own.first) + std::abs(cell.second - own.second) == 1; });
    }
    static Cells FloorOf(const nlohmann::json& state) {
        Cells floor;
        const nlohmann::json& rows = state["room"]["cells"];
        for (int y = 1; y + 1 < static_cast<int>(rows.size()); ++y) {  // a doorway is no place to stand
            const std::string row = rows[rows.size() - 1 - static_cast<std::size_t>(y)];
            for (int x = 0; x < static_cast<int>(row.size()); ++x)
                if (const char kind = row[static_cast<std::size_t>(x)]; kind == '.' || kind == '~' || kind == '*') floor.insert({x, y});
        }
        return floor;
    }
    // The first key of a shortest way to one of the cells; none when there is no way now.
    static const char* KeyTowards(Cell start, const Cells& floor, const Cells& goals) {
        std::map<Cell, const char*> first{{start, nullptr}};
        for (std::deque<Cell> open{start}; !open.empty(); open.pop_front()) {
            const Cell at = open.front();
            if (at != start && goals.contains(at)) return first[at];
            std::vector<Way> order(std::begin(ways), std::end(ways));
            Random::Shuffle(order);
            for (auto& way : order) {
                const Cell next{at.first + way.x, at.second + way.y};
                if (first.contains(next) || (!floor.contains(next) && !goals.contains(next))) continue;
                first[next] = first[at] ? first[at] : way.key;
                open.push_back(next);
            }
        }
        return nullptr;
    }
};
