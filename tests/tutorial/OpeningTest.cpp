#include "Play.h"
#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "tutorial/Guides.h"

// A new player looks at the story and chooses, by touches and what `state` says.
namespace {

class Opening : public testing::Test {
protected:
    Opening() { Guides::areOn = true; }
    ~Opening() override { Guides::areOn = false; }

    // As after a start of the program, with what is stored
    void Begin() {
        play.reset();
        play.emplace("Bootstrap");
        play->Until([&] { return play->Shows("Skip"); }, 5);
    }
    nlohmann::json Guide() const { return play->State().value("guide", nlohmann::json{{"step", 0}, {"waits", ""}}); }
    bool IsHere() const { return Scenes::Current().name == "1.Tutorial"; }

    // Touches on until a step waits for him, and answers what he is asked.
    void ReadTo(int step, const std::string& hero, const std::string& master, double thinks = 0) {
        for (int i = 0; i < 3000 && IsHere(); ++i) {
            const nlohmann::json guide = Guide();
            if (guide["waits"] != "" && guide["step"] >= step) return;
            if (guide["waits"] != "") play->Wait(thinks);
            if (guide["waits"] != "answer") play->Touch(270, 500).Wait(0.05);
            else for (const std::string& button : {"Hero_" + hero, "Master_" + master, std::string("Confirm")})
                if (play->Shows(button)) { play->Press(button).Wait(0.05); break; } else play->Wait(0.05);
        }
    }
    static std::vector<PlayerType> Won() {
        std::vector<PlayerType> won;
        for (PlayerType hero : Kinds<PlayerType>())
            if (Infomation::playerUnlock[hero] == 1) won.push_back(hero);
        return won;
    }
    std::optional<Play> play;
};

TEST_F(Opening, TellsItsStoryToWhoOnlyLooksOn) {
    Begin();
    const double start = Clock::time;                      // the curtain took a second
    play->Until([&] { return !play->Shows("Skip"); }, 30);
    EXPECT_NEAR(Clock::time - start, 28, 0.2);
    play->Until([&] { return Guide()["waits"] == "press"; }, 5).Wait(60);
    EXPECT_EQ(Guide()["step"], 2) << "it waits for him";
}

TEST_F(Opening, IsOverInLessThanHalfAMinuteForWhoTouchesOn) {
    Begin();
    const double start = Clock::time;
    play->Press("Skip");
    ReadTo(4, "", "");
    play->Touch(270, 940).Wait(1);
    EXPECT_EQ(Guide()["step"], 4) << "only a choice leads on";
    for (int times = 0; times < 2; ++times) {              // he looks at another one first
        play->Until([&] { return play->Shows("Hero_SwordMan"); }).Press("Hero_SwordMan");
        play->Until([&] { return play->Shows("Cancel"); }, 5).Press("Cancel");
    }
    EXPECT_TRUE(Won().empty());
    ReadTo(99, "Archer", "Princess");
    EXPECT_EQ(Won(), std::vector{PlayerType::Archer});
    EXPECT_EQ(Store::GetInt("Tutorial"), 1);
    play->Until([&] { return !IsHere(); }, 3);
    EXPECT_LT(Clock::time - start, 35);
    play->Until([] { return services.Game && services.Game->CurPlayer(); }, 3);
    EXPECT_EQ(services.Game->selectedPlayerType, PlayerType::Archer);
    EXPECT_EQ(services.Progression->DungeonMasterType(), DungeonMaster::Princess);
}

TEST_F(Opening, CanBeLedByKeysAlone) {
    Begin();
    play->Key("Escape");
    for (int i = 0; i < 200 && IsHere(); ++i) {
        if (play->Shows("Hero_Archer")) play->Key("Down").Key("Down");  // to the first, and on
        play->Key("Return").Wait(0.3);
    }
    play->Until([] { return services.Game && services.Game->CurPlayer(); }, 3);
    EXPECT_EQ(services.Game->selectedPlayerType, PlayerType::Archer);
    EXPECT_EQ(services.Progression->DungeonMasterType(), DungeonMaster::Prince);
}

TEST_F(Opening, LeftEarlyBeginsAnewAndGivesOneHero) {
    for (int step : {2, 4, 5, 7, 8, 9}) {
        SCOPED_TRACE(step);
        Begin();
        play->Press("Skip");
        ReadTo(step, step % 2 ? "SwordMan" : "Archer", "Prince");
        EXPECT_EQ(Guide()["step"], step);
        EXPECT_LE(Won().size(), 1u);
    }
    Begin();
    play->Press("Skip");
    ReadTo(99, "Magician", "Princess");
    EXPECT_EQ(Won(), std::vector{PlayerType::Magician});
}

}  // namespace
