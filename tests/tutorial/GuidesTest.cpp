#include "tutorial/Guides.h"

#include "Camp.h"
#include "Robot.h"
#include "characters/Player.h"
#include "data/ArcadeTypes.h"
#include "data/InterfaceTypes.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "ui/InfoPopup.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"
#include "world/CampFire.h"
#include "world/ObjectPoolManager.h"

// First-time players of the game's own scene.
namespace {

class Newcomer {
    struct Turned {
        explicit Turned(int tutorial) { Guides::areOn = true, Store::SetInt("Tutorial", tutorial); }
        ~Turned() { Guides::areOn = false; }
    } turned;

public:
    explicit Newcomer(int tutorial) : turned(tutorial) { Begin(); }

    // As after a start of the program
    void Begin() {
        robot.reset(), play.reset();
        play.emplace("Bootstrap");
        play->Until([&] { return State().value("playing", false) || Scenes::Current().name == "1.Tutorial"; });
        robot.emplace(*play);
        robot->isSocial = true;                // takes a blessing where he finds one
    }

    json State() const { return play->State(); }
    json Guide() const { return State().value("guide", json{{"name", ""}, {"step", 0}, {"text", ""}, {"waits", ""}}); }
    int Step(const char* name) const {
        const json guide = Guide();
        return guide["name"] == name ? guide["step"].get<int>() : -1;
    }
    static int Stage() { return Store::GetInt("Tutorial"); }
    bool IsFighting() const {
        const json state = State();
        return state.value("playing", false) && !state["monsters"].empty();
    }

    // Does what he is told, as soon as he can.
    template <class Condition>
    bool FollowUntil(const Condition& isDone, int most = 400) {
        for (int i = 0; i < most; ++i) {
            if (isDone()) return true;
            const json guide = Guide();
            const std::string name = guide["name"], waits = guide["waits"], text = guide["text"];
            if (std::exchange(lastText, text) != text) since = Clock::time;
            if (play->Shows("Continue")) play->Press("Continue").Wait(0.5);  // out of a pause
            else if (Clock::time < since + secondsToRead * WordsOf(lastText)) play->Wait(0.05);
            else if (State().contains("ending")) play->Shows("Next") ? play->Press("Next") : play->Wait(0.5);
            else if (waits == "press") play->Touch(270, 300).Wait(0.1);
            else if (waits == "answer") Answer();
            else if (waits == "" && guide["text"] != "") play->Wait(0.3);
            else if (name == "Tutorial2") guide["step"] == 5 ? play->Press("Fold").Wait(1) : play->Key("Up").Wait(0.4);
            else if (name == "TutorialDie" && guide["step"] == 4) robot->WalkTo("CampFire");
            else if (Scenes::Current().name == "1.Tutorial") play->Shows("Skip") && secondsToRead == 0 ? play->Press("Skip") : play->Wait(0.3);
            else robot->Act();
        }
        return isDone();
    }

    void Answer() {
        for (const char* button : {"Next", "Confirm", "Hero_Archer", "Master_Princess"})
            if (play->Shows(button)) return void(play->Press(button).Wait(0.5));
        play->Wait(0.1);
    }

    double secondsToRead = 0;                  // a word; who reads sees the opening, too
    std::optional<Play> play;
    std::optional<Robot> robot;

private:
    static double WordsOf(const std::string& text) { return text.empty() ? 0 : 1 + static_cast<double>(std::ranges::count_if(text, [](char letter) { return letter == ' ' || letter == '\n'; })); }
    std::string lastText;
    double since = 0;
};

// By touches and keys alone, as fast as one can who touches on
TEST(Guides, LeadFromTheFirstPictureToTheSecondRun) {
    Newcomer player(0);
    const double start = Clock::time;
    auto within = [start](double seconds) { return Clock::time - start < seconds; };
    EXPECT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial2") == 3; }) && within(60)) << player.State();
    EXPECT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial2") == 20; }) && within(90)) << player.State();
    EXPECT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial4") == 5; }) && within(180)) << player.State();
    EXPECT_EQ(player.State()["blessings"].size(), 1);
    ASSERT_TRUE(player.FollowUntil([&] { return player.IsFighting(); })) << player.State();
    EXPECT_EQ(player.Stage(), 4);
    Camp::Hero().SetHP(1), Camp::Hero().SetShield(0);  // else his blessing may win while he stands there
    Camp::Return(*player.play, 300);           // he is struck down
    ASSERT_TRUE(player.FollowUntil([&] { return player.IsFighting(); })) << player.State();
    EXPECT_EQ(Store::GetInt("TutorialDie"), 2);
}

TEST(Guides, LeaveWhoReadsThemAllTwoMinutesFromTheFirstFight) {
    Newcomer player(0);
    player.secondsToRead = 0.25;
    const double start = Clock::time;
    EXPECT_TRUE(player.FollowUntil([&] { return player.Stage() == 4 && player.IsFighting() && player.Guide()["name"] == ""; }, 6000)) << player.State();
    EXPECT_LT(Clock::time - start, 120);
}

struct Way { const char* name; void (*act)(Newcomer& player); };  // to behave at each step
const Way ways[] = {{"does as he is told", [](Newcomer&) {}},
                    {"is hasty", [](Newcomer& player) { for (const char* key : {"Up", "Escape", "Escape", "Left", "Up", "Return"}) player.play->Key(key).Wait(0.1); player.play->Wait(0.3); }},
                    {"is slow", [](Newcomer& player) { player.play->Wait(10); }},
                    {"starts again", [](Newcomer& player) { if (player.Guide()["step"] == 3 || player.Guide()["step"] == 6) player.Begin(); }}};

// He gets there all the same.
TEST(Guides, NeverLockWhoDoesOtherwise) {
    for (auto& [name, act] : ways) {
        SCOPED_TRACE(name);
        Store::Close(), Engine::ResetStatics();
        Newcomer player(2);
        std::set<std::string> seen;
        const bool isThere = player.FollowUntil([&] {
            const json guide = player.Guide();
            if (seen.insert(guide["name"].get<std::string>() + guide["step"].dump()).second) act(player);
            return player.IsFighting();
        }, 1500);
        EXPECT_TRUE(isThere) << player.State();
        EXPECT_GE(player.Stage(), 4);
    }
}

TEST(Guides, TheClosingTalkEndsWithTheCamp) {
    for (bool walksOut : {false, true}) {
        SCOPED_TRACE(walksOut);
        Store::Close(), Engine::ResetStatics();
        Store::SetInt("TutorialDie", 2), Store::SetInt("TutorialSkip", 1), Store::SetInt("SelectedStage", 1);
        Newcomer player(4);
        player.play->Until([&] { return player.Step("Tutorial5") == 2; });
        if (walksOut) EXPECT_TRUE(player.robot->ActUntil([](const json& state) { return IsIn(state, "Start"); }, 60));
        EXPECT_TRUE(player.FollowUntil([&] { return player.Stage() == 5; }));
        player.play->Wait(2);
        EXPECT_EQ(player.Guide()["name"], "");
        EXPECT_EQ(IsIn(player.State(), "Start"), walksOut);
    }
}

TEST(Guides, TheClosingTalkWaitsForWhoPlaysAgainAtOnce) {
    Store::SetInt("TutorialDie", 2), Store::SetInt("SelectedStage", 1);
    GameManager::QueueResultAction(false);
    Newcomer player(4);
    player.play->Until([&] { return IsIn(player.State(), "Start"); }).Wait(1);
    EXPECT_EQ(player.Stage(), 4);
    player.Begin();
    EXPECT_TRUE(player.FollowUntil([&] { return player.Stage() == 5; }));
}

// The gate opened while the closing talk went on, and he walks through it while he is told of the fire.
TEST(Guides, WhoWalksOutLearnsOfTheFireWhenHeIsBack) {
    Newcomer player(4);
    for (const char* key : {"Left", "Up", "Up", "Up", "Up", "Up", "Right"}) player.play->Key(key).Wait(0.35);
    for (int i = 0; i < 20 && !IsIn(player.State(), "Start"); ++i) player.play->Key("Up").Wait(0.35);
    player.play->Wait(1);
    EXPECT_TRUE(IsIn(player.State(), "Start"));
    EXPECT_EQ(player.Guide()["name"], "") << "or its hand would point at nothing in all rooms";
    for (const int toldOf : {1, 0}) {          // or he was gone before that began
        Store::SetInt("TutorialDie", toldOf);
        player.Begin();
        EXPECT_TRUE(player.FollowUntil([&] { return player.State()["panels"] == json{"RosterPanel"}; })) << player.State();
    }
}

// He comes home and goes straight to the fire. Words over its page would wait for a touch that they don't get.
TEST(Guides, SpeakWhenHisWindowsAreClosed) {
    Store::SetInt("TutorialDie", 2), Store::SetInt("SelectedStage", 1);
    Newcomer player(4);
    for (int i = 0; i < 3; ++i) player.play->Key("Up").Wait(0.3);
    player.play->Wait(3);
    EXPECT_EQ(player.State()["panels"], json{"RosterPanel"});
    EXPECT_EQ(player.Guide()["text"], "");
    player.play->Key("Escape").Until([&] { return player.Step("Tutorial5") == 2; });
    const json told = player.Guide();
    player.play->Key("Escape").Wait(0.5).Key("Escape").Wait(0.5);
    EXPECT_EQ(player.Guide(), told) << "a pause turns no page";
    EXPECT_TRUE(player.FollowUntil([&] { return player.Stage() == 5; }));
}

// Who has left his first run hears it before he is shown the fire, and may skip either.
TEST(Guides, TheClosingTalkIsHeardOnce) {
    for (const char* skipped : {"Tutorial5", "TutorialDie"}) {
        SCOPED_TRACE(skipped);
        Store::Close(), Engine::ResetStatics();
        Newcomer player(4);
        ASSERT_TRUE(player.FollowUntil([&] { return player.Step(skipped) == 2; }));
        player.play->Press("Skip").Wait(0.5).Press("Confirm").Wait(4);
        EXPECT_TRUE(IsIn(player.State(), "Camp"));
        EXPECT_EQ(player.Guide()["name"], "");
    }
}

TEST(Guides, AfterTheFirstRunHeFindsTheFireAndThenTheGate) {
    for (auto& [name, act] : ways) {
        SCOPED_TRACE(name);
        Store::Close(), Engine::ResetStatics();
        Store::SetInt("TutorialDie", 1);
        Newcomer player(4);
        std::set<std::string> seen;
        const bool isOut = player.FollowUntil([&] {
            const json guide = player.Guide();
            if (seen.insert(guide["name"].get<std::string>() + guide["step"].dump()).second) act(player);
            json state = player.State();
            for (auto& exit : state["exits"])
                if (exit["kind"] == "Gate" && IsIn(state, "Camp")) EXPECT_EQ(exit["open"], Store::GetInt("TutorialDie") == 2) << "programs walk where it is open";
            return IsIn(state, "Start");
        }, 600);
        EXPECT_TRUE(isOut) << player.State();
        EXPECT_EQ(Store::GetInt("TutorialDie"), 2);
        player.play->Wait(0.5);
        EXPECT_EQ(Store::GetInt("CampExitGuideState"), 2);
    }
}

// The first camp is the first place where he can choose his language, and somebody speaks there.
TEST(Guides, SpeakOnInTheLanguageThatHeChooses) {
    Newcomer player(2);
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial3") == 7; })) << player.State();
    services.Progression->SelectedLanguage(LanguageCode::Korea);
    player.play->Wait(0.1);
    const std::string master(Name(services.Progression->DungeonMasterType()));
    EXPECT_EQ(player.Guide()["text"], services.Strings->GetString("Tutorial3_Text6", services.Strings->GetString(master)));
    services.Progression->SelectedLanguage(LanguageCode::USA);
    for (const int stage : {2, 3}) {           // or he has closed the game on his first way
        if (stage == 3) Store::SetInt("Tutorial", stage), player.Begin();
        for (int i = 0; i < 4; ++i) player.play->Key("Up").Wait(0.4);
        EXPECT_TRUE(Camp::Hero().words->ThisObject().IsActive()) << "the fire stands in his way, and he doesn't want to rest";
    }
}

// Below the last words lies what costs most of his gold.
TEST(Guides, ATouchOfTheirWordsBuysNothing) {
    Store::SetInt("TutorialDie", 1);
    Newcomer player(4);
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("TutorialDie") == 8 && player.Guide()["waits"] == "press"; })) << player.State();
    const int gold = services.Progression->Gold();
    for (int touch = 0; touch < 4; ++touch) {
        Script::Do("finger 1 down 270 780"), player.play->Wait(0.15);
        Script::Do("finger 1 up"), player.play->Wait(0.05);
    }
    EXPECT_EQ(player.Guide()["text"], "");
    EXPECT_EQ(services.Progression->Gold(), gold);
}

TEST(Guides, TheFirstBossLeavesAFireAndHeroes) {
    for (auto& [name, act] : ways) {
        if (std::string_view(name) == "starts again") continue;  // then the next boss does
        SCOPED_TRACE(name);
        Store::Close(), Engine::ResetStatics();
        for (auto& [key, value] : {std::pair{"TutorialDie", 2}, {"SelectedStage", 0}, {"CampExitGuideState", 2}}) Store::SetInt(key, value);
        Newcomer player(5);
        ASSERT_EQ(Script::Do("enter BossMap/BossMap_DarkKnightGeneral"), "ok");
        player.play->Until([&] { return player.IsFighting(); });
        auto saysAtDoor = [&](const char* what) {
            Camp::Stand(4, 8), player.play->Key("Up").Wait(0.1);
            EXPECT_EQ(Camp::Hero().words->text, services.Strings->GetString(what));
        };
        for (auto& guard : Camp::Room().enemyList) guard->Frozen = true;
        for (auto& foe : std::vector(Camp::Room().enemyList))
            if (foe->isBoss) saysAtDoor("DoorOfBoss"), foe->FinishOff(), player.play->Wait(1);
        saysAtDoor("NotInFight");              // his guards are left
        for (int i = 0; i < 9 && player.IsFighting(); ++i) Script::Do("fell"), player.play->Wait(1);
        player.play->Until([&] { return player.Step("TutorialClear") == 1; });
        saysAtDoor("TutorialClear_Text2");
        std::set<std::string> seen;
        std::string place;
        const bool isOver = player.FollowUntil([&] {
            const json guide = player.Guide(), state = player.State();
            if (seen.insert(guide["name"].get<std::string>() + guide["step"].dump()).second) act(player);
            EXPECT_FALSE(state.contains("cards")) << "what the fire gave would be gone at home";
            if (state.contains("ending")) place = state["ending"]["lines"].value("Place", place);
            return state["room"]["index"] == 0;
        }, 600);
        EXPECT_TRUE(isOver) << player.State();
        EXPECT_EQ(place, "Old Gatehouse - Boss") << "his first victory has its paper";
        EXPECT_EQ(Store::GetInt("TutorialClear"), 1);
        EXPECT_EQ(Store::GetInt("SelectedStage"), 1) << "the next run begins behind that hall";
        EXPECT_EQ(Store::GetInt("NPCEscape_DungeonMaster"), 1);
    }
}

// His guards strike the hero down, and he goes on at the fire half-way.
TEST(Guides, PraiseNobodyForAHallThatHeHasLost) {
    for (auto& [key, value] : {std::pair{"TutorialDie", 2}, {"SelectedStage", 0}, {"CampExitGuideState", 2}, {"TutorialBattle", 1}}) Store::SetInt(key, value);
    Newcomer player(5);
    auto enter = [&](const char* hall) {
        ASSERT_EQ(Script::Do(std::string("enter BossMap/BossMap_") + hall), "ok");
        player.play->Until([&] { return player.IsFighting(); });
    };
    enter("DarkKnightGeneral");
    for (auto& foe : std::vector(Camp::Room().enemyList))
        if (foe->isBoss) foe->FinishOff();
    player.play->Wait(1);
    enter("EnemyBox_Middle");
    for (int i = 0; i < 9 && player.IsFighting(); ++i) Script::Do("fell"), player.play->Wait(1);
    player.play->Wait(3);
    EXPECT_EQ(player.Guide()["name"], "");
    enter("DarkKnightGeneral");
    for (int i = 0; i < 9 && player.IsFighting(); ++i) Script::Do("fell"), player.play->Wait(1);
    player.play->Until([&] { return player.Step("TutorialClear") == 1; });
}

// Half-way he wins a fire, too, and in the arcade. No guide speaks of it yet, and it burns for who comes.
TEST(Guides, LeaveOtherFiresAlone) {
    for (auto [hall, mode] : {std::pair{"EnemyBox_Middle", ArcadeMode::Total}, {"DarkKnightGeneral", ArcadeMode::RandomAlterPalace}}) {
        SCOPED_TRACE(hall);
        Store::Close(), Engine::ResetStatics();
        for (auto& [key, value] : {std::pair{"TutorialDie", 2}, {"SelectedStage", 0}, {"CampExitGuideState", 2}, {"TutorialBattle", 1}}) Store::SetInt(key, value);
        Newcomer player(5);
        ASSERT_EQ(Script::Do(std::string("enter BossMap/BossMap_") + hall), "ok");
        player.play->Until([&] { return player.IsFighting(); });
        services.Arcade->played = mode;
        for (int i = 0; i < 9 && player.IsFighting(); ++i) Script::Do("fell"), player.play->Wait(1);
        player.play->Wait(2);
        for (int i = 0; i < 4; ++i) player.play->Key("Up").Wait(0.5);  // it lies before him
        EXPECT_TRUE(services.Grid->curMap->CampFireList.at(0)->IsOn());
        EXPECT_EQ(player.Guide()["name"], "");
        EXPECT_EQ(IsShown(&services.Ui->Get<InfoPopup>().ThisObject()), mode == ArcadeMode::Total) << "he reads what it is for";
    }
}

// Who went away before he had read how to fight reads it before his next one. Two pages on stones come when that is over.
TEST(Guides, PagesComeBeforeAndAfterTheFight) {
    for (auto& [key, value] : {std::pair{"TutorialDie", 2}, {"TutorialClear", 1}, {"SelectedStage", 1}, {"CampExitGuideState", 2}}) Store::SetInt(key, value);
    Newcomer player(5);
    ASSERT_EQ(Script::Do("enter Crossing"), "ok");
    player.play->Until([&] { return player.Step("TutorialBattle") == 0; });
    EXPECT_TRUE(player.FollowUntil([&] { return player.IsFighting(); }));
    EXPECT_EQ(Store::GetInt("TutorialBattle"), 1);
    const Vec2 hero = services.Game->CurPlayer()->ThisObject().Position();
    for (int i = 0; i < 2; ++i) services.ObjectPools->SpawnItem(hero, &services.Grid->curMap->ThisObject(), ItemType::StoneA, 1);
    player.play->Wait(2);
    EXPECT_EQ(services.Artifacts->Stone()[0], 2);
    EXPECT_EQ(player.Guide()["name"], "") << "he fights";
    Script::Do("fell");
    player.play->Until([&] { return player.Step("TutorialStone") == 0; });
    player.play->Press("Next").Wait(0.5).Press("Previous").Wait(0.5).Press("Next").Wait(0.5);
    EXPECT_EQ(player.Step("TutorialStone"), 1);
    player.play->Key("Escape").Wait(2);
    EXPECT_TRUE(player.State()["panels"].empty());
    EXPECT_EQ(Store::GetInt("TutorialStone"), 1);
}

// He has looked away while he read, and wants to go home. Behind his paper nobody fights.
TEST(Guides, PagesOfWhoGivesUpBeginNoFight) {
    for (auto& [key, value] : {std::pair{"TutorialDie", 2}, {"TutorialClear", 1}, {"SelectedStage", 1}}) Store::SetInt(key, value);
    Newcomer player(5);
    ASSERT_EQ(Script::Do("enter Crossing"), "ok");
    player.play->Until([&] { return player.Step("TutorialBattle") == 0; });
    services.Game->GameGiveUp();
    player.play->Until([&] { return player.State().contains("ending"); });
    EXPECT_FALSE(services.Game->FloorStart());
}

// He takes the stone on his way to the cage. Whom he frees would talk over the pages as soon as they are there.
TEST(Guides, PagesWaitForWhomHeFrees) {
    for (auto& [key, value] : {std::pair{"TutorialDie", 2}, {"TutorialClear", 1}, {"TutorialBattle", 1}, {"SelectedStage", 1}, {"CampExitGuideState", 2}}) Store::SetInt(key, value);
    Newcomer player(5);
    ASSERT_EQ(Script::Do("enter BossMap/BossMap_DarkKnightGeneral"), "ok");
    player.play->Until([&] { return player.IsFighting(); });
    for (int i = 0; i < 9 && player.IsFighting(); ++i) Script::Do("fell"), player.play->Wait(1);
    services.ObjectPools->SpawnItem(services.Game->CurPlayer()->ThisObject().Position(), &services.Grid->curMap->ThisObject(), ItemType::StoneA, 1);
    player.play->Wait(5);
    EXPECT_EQ(services.Artifacts->Stone()[0], 1);
    EXPECT_EQ(player.Guide()["name"], "");
    player.robot->WalkTo("Cage");
    EXPECT_TRUE(player.State().contains("talk"));
    EXPECT_TRUE(player.FollowUntil([&] { return player.Step("TutorialStone") == 0; })) << player.State();
    EXPECT_EQ(player.State()["panels"], json{"StonePages"});
}

// The words go with his first step, or they would lie on what the altars say.
TEST(Guides, HideNothingOfTheFirstChoice) {
    Newcomer player(3);
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial4") == 4 && player.Guide()["waits"] == "hero"; })) << player.State();
    EXPECT_NE(player.Guide()["text"], "");
    Object& told = services.Ui->Get<OfferPlate>().ThisObject();
    for (const LanguageCode language : {LanguageCode::Korea, LanguageCode::USA}) {
        services.Progression->SelectedLanguage(language), player.play->Wait(0.5);
        EXPECT_FALSE(IsShown(&told)) << "another language tells nothing before its time";
    }
    player.play->Key("Up").Wait(0.5);
    EXPECT_EQ(player.Guide()["text"], "");
    EXPECT_EQ(player.Guide()["waits"], "hero");
    EXPECT_TRUE(IsShown(&told)) << "he reads of them before he can take one";
    EXPECT_EQ(services.Ui->statInfoCanvasGroup->alpha, 1) << "and what he can do already, if he likes";
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial4") == 6; }));
    EXPECT_FALSE(IsShown(&told)) << "the altars are spent";
}

// His first run would begin without a blessing, and its guide would speak of one in the middle of a fight.
TEST(Guides, LetNobodyPassTheFirstAltars) {
    Newcomer player(3);
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial4") == 4 && player.Guide()["waits"] == "hero"; })) << player.State();
    for (int i = 0; i < 12; ++i) player.play->Key("Up").Wait(0.4);  // right to the door, and at it
    EXPECT_EQ(player.State()["room"]["name"], "Start");
    EXPECT_TRUE(Camp::Hero().words->ThisObject().IsActive()) << "he says what it waits for";
    ASSERT_TRUE(player.FollowUntil([&] { return player.IsFighting(); })) << player.State();
    EXPECT_EQ(player.State()["blessings"].size(), 1);
}

TEST(Guides, AreNotThereForPrograms) {
    Play play("Bootstrap");
    play.Until([&] { return play.State().value("playing", false); });
    EXPECT_FALSE(services.Tutorial3 || services.Tutorial4 || services.Tutorial5 || services.TutorialDie || services.TutorialClear);
}

}  // namespace
