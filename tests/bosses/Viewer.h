#pragma once

#include <cmath>

#include "Duel.h"
#include "bosses/Boss_Arc.h"
#include "dungeon/Tile.h"
#include "world/VideoTape.h"

// Plays Arc's games, too: it sees the screen, and remembers.
class Viewer : public Duel {
public:
    explicit Viewer(std::uint64_t seed) : Duel("Arc", seed) {}
    int circuits = 0, tapes = 0;
    float forgets = 0;                         // so many of the signs it remembers wrongly

protected:
    Viewer() = default;                        // who meets Arc elsewhere
    enum Game { None, RedLight, Colours, Sides };

    const char* Answer(const nlohmann::json& state, Player player, double& safe) override {
        const Cell own = At(state["hero"]);
        const Boss_Arc& arc = *Boss_Arc::Here();
        const int game = state["boss"]["phase"], before = std::exchange(health, state["boss"]["hp"].get<int>());
        if (before > health + 1000) ++(state["boss"]["open"] ? tapes : circuits);
        if (std::exchange(played, game) != game) shown.clear(), round = -1, last = 0, isLit = false;
        const int sign = static_cast<int>(std::lround(arc.thisAnimator->GetFloat(game == Colours ? "ColorType" : game == Sides ? "LightType" : "GreenRedType")));
        if (game > RedLight && std::exchange(last, sign) != sign && sign != 0) shown.push_back(forgets > 0 && Random::Range(0.0f, 1.0f) < forgets ? Random::Range(1, game == Colours ? 4 : 3) : sign);

        Cells red, floor = FloorOf(state), goals;
        for (auto& danger : state.value("danger", nlohmann::json::array())) red.insert(At(danger));
        if (game == RedLight) return sign == 0 && !arc.thisAnimator->GetBool("Change") ? Push(own, floor) : nullptr;

        if (game > RedLight) {
            static constexpr const char* lights[] = {"ColorExplosionRed", "ColorExplosionGreen", "ColorExplosionBlue"};
            const bool isNow = bool(Objects::Named(game == Colours ? lights[0] : "ArcLightWave"));
            if (!std::exchange(isLit, isNow) && isNow) ++round;
            const auto next = static_cast<std::size_t>(game == Colours || isNow ? round : round + 1);
            if (next < shown.size() && (game == Sides || isNow)) {
                const float place = game == Colours ? Objects::Named(lights[shown[next] - 1])->Position().x : shown[next] == 1 ? 8.5f : 3.5f;
                for (const Cell& cell : floor)
                    if (std::abs(static_cast<float>(cell.first) - place) < (game == Colours ? 1.5f : 2) && cell.second <= 3) goals.insert(cell);
            }
        } else if (player == Fights && state["boss"]["open"]) {
            if (own == Cell(6, 4)) return "Up";
            goals = {{6, 4}};
        } else if (player == Fights) {  // as soon as a plug falls into one socket, on to the other
            const Ref<Object> plug = Objects::Named("ArcPlug");
            goals = {Camp::At(2, 4).IsBlockedTile() || (plug && Distance(plug->Position(), {2, 4}) < 0.5f) ? Cell(10, 4) : Cell(2, 4)};
        }
        for (const Cell& cell : red) goals.erase(cell);
        if (red.contains(own)) {
            if (goals.empty()) return Duel::Answer(state, Dodges, safe);
            return Clock::time < safe + 0.3 ? nullptr : KeyTowards(own, floor, goals);
        }
        safe = Clock::time;
        for (const Cell& cell : red) floor.erase(cell);
        return goals.contains(own) ? nullptr : KeyTowards(own, floor, goals);
    }

private:
    // Sideways until it stands before Arc, then up.
    static const char* Push(Cell own, Cells floor) {
        const Ref<VideoTape> tape = Objects::First<VideoTape>();
        const NodeRef cell = tape && tape->ThisObject().IsActive() ? tape->footprint->Cell() : nullptr;
        if (!cell) return nullptr;
        floor.erase({cell->x, cell->y});
        const int way = cell->x < 6 ? 1 : cell->x > 6 ? -1 : 0;
        const Cell behind{cell->x - way, cell->y - (way == 0)};
        return own != behind ? KeyTowards(own, floor, {behind}) : way == 1 ? "Right" : way == -1 ? "Left" : "Up";
    }

    std::vector<int> shown;
    int played = 0, round = -1, last = 0, health = 0;
    bool isLit = false;
};
