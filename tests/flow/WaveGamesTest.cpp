#include <fmt/format.h>

#include "bosses/Viewer.h"
#include "characters/PlayerMapChange.h"
#include "data/ArcadeTypes.h"
#include "data/PlayerTypes.h"
#include "flow/ArcadeManager.h"

namespace {

// Plays waves by what it sees: takes the best card, buys blessings, presses the button, fights, and goes to the boss. A hasty
// one sees no red cells.
class WaveGame : public Viewer {
public:
    WaveGame(std::uint64_t seed, Duel::Player player, bool isHasty = false, int level = 0) : player(player), isHasty(isHasty) {
        BeginBeyondTheGuides();
        play.emplace("Bootstrap");
        play->Until(&Camp::IsPlaying);
        ArcadeManager::arcadeClear[ArcadeMode::EnemyWave] = 0;  // the game before may have won it
        services.Progression->playerLevel[PlayerType::SwordMan] = level;
        Camp::Hero().Init();
        Random::Seed(seed);
        Camp::Hero().Beside<PlayerMapChange>()->Leave(10, 0, [] { return services.Arcade->played = ArcadeMode::EnemyWave, services.Arcade->ArcadeStoneArtifactStatRate = 0, true; });
        play->Until([] { return Camp::Room().mapIndex == 10 && Camp::IsPlaying(); });
    }

    // Where it fell, or that wave; "won" behind all of them.
    std::string PlayTo(const std::string& wave) {
        const auto& isWon = ArcadeManager::arcadeClear[ArcadeMode::EnemyWave];
        while (Camp::Hero().ExistHP() && services.Arcade->GetWaveName() != "Wave " + wave && isWon == 0 && !testing::Test::HasFailure()) Act();
        return isWon == 1 ? "won" : services.Arcade->GetWaveName().substr(5);
    }

private:
    void Act() {
        const json state = play->State();
        if (!state["arcade"]["offers"].empty()) return Choose(state["arcade"]["offers"]);
        const char* key = Camp::Hero().isMoveable && state["playing"] ? Answer(state, player, safe) : nullptr;
        if (key) play->Key(state["hero"]["reversed"] ? Opposite(key) : key);
        play->Wait(key ? 0.1 : 0.06);
    }

    void Choose(const json& offers) {
        play->Until([&] { return play->Shows("Buff_2"); }).Wait(1);
        static const std::string liked = "HPUp AttackUp SpeedUp ShardUp RandomAlter NormalDamageUp BossDamageUp StoneStat BuffAttackUp QuickSweep ShardDropRate AlterChange";
        auto worth = [](const std::string& offer) { return 30 * (offer.back() - '0') - static_cast<int>(liked.find(offer.substr(0, offer.find(' ')))); };
        play->Press(fmt::format("Buff_{}", std::ranges::max_element(offers, {}, worth) - offers.begin())).Wait(0.6);
    }

    const char* Answer(const json& state, Duel::Player how, double& calm) override {
        if (Boss_Arc::Here() && state.contains("boss")) return Viewer::Answer(state, how, calm);
        json seen = state;
        if (isHasty) seen.erase("danger");
        if (!seen["monsters"].empty() || seen.contains("boss") || seen["arcade"]["time"] > 0) return Duel::Answer(seen, how, calm);
        Cells loot, altars, exits, button;
        for (auto& thing : seen["things"]) {
            const std::string kind = thing["kind"];
            if (kind == "WaveShard") loot.insert(At(thing));
            if (kind == "Alter" && thing["usable"] && seen["arcade"]["shards"] >= 80) altars.insert(At(thing));
            if (kind == "Arcade") button.insert(At(thing));
        }
        for (auto& exit : seen["exits"])
            if (exit["open"]) exits.insert(At(exit));
        for (auto& goals : {loot, altars, exits, button})
            if (const char* key = goals.empty() ? nullptr : KeyTowards(At(seen["hero"]), FloorOf(seen), goals)) return key;
        return nullptr;
    }

    static const char* Opposite(std::string_view key) {
        const Way& way = *std::ranges::find(ways, key, &Way::key);
        return std::ranges::find_if(ways, [&](const Way& other) { return other.x == -way.x && other.y == -way.y; })->key;
    }

    Duel::Player player;
    bool isHasty;
    double safe = 0;                           // when it last saw nothing to fear
};

}  // namespace

// At least one of four times.
TEST(WaveGames, AreForWhoFightsWell) {
    auto gets = [](const std::string& wave, int level) {
        for (std::uint64_t seed = 1; seed <= 4; ++seed)
            if (WaveGame(seed, Duel::Fights, false, level).PlayTo(wave) == wave) return true;
        return false;
    };
    EXPECT_TRUE(gets("1-2", 0));
    EXPECT_TRUE(gets("2-1", 5));
}

// Who changes waves asks where they end: build/tests --gtest_also_run_disabled_tests --gtest_filter='WaveGames.*Table'
// plays 20 games of each. It takes some minutes.
TEST(WaveGames, DISABLED_Table) {
    for (auto [isHasty, level] : {std::pair{false, 0}, {false, 3}, {false, 5}, {true, 3}}) {
        std::map<std::string, int> ends;
        for (std::uint64_t seed = 1; seed <= 20; ++seed) ++ends[WaveGame(seed, Duel::Fights, isHasty, level).PlayTo("won")];
        fmt::print("{} player, hero of level {}:", isHasty ? "hasty" : "good", level);
        for (auto& [wave, count] : ends) fmt::print("  {} {}%", wave, 5 * count);
        fmt::print("\n"), std::fflush(stdout);
    }
}
