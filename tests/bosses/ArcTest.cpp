#include <cmath>

#include "Duel.h"
#include "bosses/Boss_Arc.h"
#include "dungeon/Tile.h"
#include "flow/ArcadeManager.h"
#include "world/Danger.h"
#include "world/VideoTape.h"

namespace {

// Plays Arc's games, too: it sees the screen, and remembers.
class Viewer : public Duel {
public:
    explicit Viewer(std::uint64_t seed) : Duel("Arc", seed) {}
    int circuits = 0, tapes = 0;

private:
    enum Game { None, RedLight, Colours, Sides };

    const char* Answer(const nlohmann::json& state, Player player, double& safe) override {
        const Cell own = At(state["hero"]);
        const Boss_Arc& arc = *Boss_Arc::Here();
        const int game = state["boss"]["phase"], before = std::exchange(health, state["boss"]["hp"].get<int>());
        if (before > health + 1000) ++(state["boss"]["open"] ? tapes : circuits);
        if (std::exchange(played, game) != game) shown.clear(), round = -1, last = 0, isLit = false;
        const int sign = static_cast<int>(std::lround(arc.thisAnimator->GetFloat(game == Colours ? "ColorType" : game == Sides ? "LightType" : "GreenRedType")));
        if (game > RedLight && std::exchange(last, sign) != sign && sign != 0) shown.push_back(sign);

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

// With some blessings by then. DUELS=10 tells more.
TEST(Arc, CanBeBeatenByWhoRemembers) {
    const char* duels = std::getenv("DUELS");
    for (int i = 0; i < (duels ? std::atoi(duels) : 1); ++i) {
        Viewer viewer(static_cast<std::uint64_t>(i));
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
    EXPECT_FALSE(arc.IsAttackAble());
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
