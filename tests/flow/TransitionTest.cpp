#include "Play.h"
#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "engine/Asset.h"
#include "engine/Store.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/PelkorBootstrap.h"
#include "meta/Infomation.h"
#include "ui/Alram.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

namespace {

// In the camp, where nothing else happens.
class FlowTest : public testing::Test {
protected:
    FlowTest() {
        Store::SetInt("Tutorial", 4);
        Store::SetInt("TutorialDie", 2);
        Store::SetInt("SelectedStage", 1);
        play.emplace("Bootstrap");
        play->Until([&] { return play->State().value("playing", false); });
    }
    bool IsPanelShown() const { return transitions().floorTransition->IsActive(); }
    static TransitionManager& transitions() { return *services.Transitions; }
    static GameManager& game() { return *services.Game; }
    std::optional<Play> play;
};

TEST_F(FlowTest, OneRoomChangeAtATime) {
    const Object &hero = game().ThisObject(), &other = transitions().ThisObject();
    Object& camera = services.FollowCamera->ThisObject();
    const Vec2 rest = camera.Position();
    auto& floors = transitions();

    ASSERT_TRUE(floors.TryReserveFloorTransition(&hero));
    EXPECT_FALSE(floors.TryReserveFloorTransition(&other));
    EXPECT_FALSE(floors.FloorTransitionOut());
    EXPECT_FALSE(floors.BeginReservedFloorTransitionOut(&other));
    EXPECT_FALSE(floors.CancelFloorTransitionReservation(&other));
    EXPECT_FALSE(floors.HandOffFloorTransitionToSceneLoad(&hero)) << "it hasn't begun";
    EXPECT_TRUE(floors.CancelFloorTransitionReservation(&hero));
    EXPECT_FALSE(floors.isTransition);

    // Cancelled on the way out: all is as before.
    floors.TryReserveFloorTransition(&hero);
    ASSERT_TRUE(floors.BeginReservedFloorTransitionOut(&hero));
    EXPECT_FALSE(game().FloorStart());
    play->Wait(0.3);
    EXPECT_TRUE(IsPanelShown());
    EXPECT_TRUE(floors.CancelFloorTransitionReservation(&hero));
    EXPECT_TRUE(game().FloorStart() && !floors.isTransition && !IsPanelShown());
    EXPECT_LT(Distance(camera.Position(), rest), 0.01f);

    // Out and in again, over the loading of a scene.
    floors.TryReserveFloorTransition(&hero);
    floors.BeginReservedFloorTransitionOut(&hero);
    EXPECT_TRUE(floors.HandOffFloorTransitionToSceneLoad(&hero));
    EXPECT_FALSE(floors.CancelFloorTransitionReservation(&hero)) << "it is out of his hands";
    play->Wait(0.6);
    EXPECT_TRUE(IsPanelShown() && floors.isTransition);
    EXPECT_TRUE(floors.TryCompleteFloorTransitionSceneLoadHandoff());
    EXPECT_FALSE(floors.TryCompleteFloorTransitionSceneLoadHandoff());
    play->Wait(0.6);
    EXPECT_TRUE(game().FloorStart() && !floors.isTransition && !IsPanelShown());

    // Somebody kills the panel's way in: the game goes on all the same.
    floors.FloorTransitionOut();
    play->Wait(0.6);
    floors.FloorTransitionIn();
    Tweens::Kill(*floors.floorTransition);
    EXPECT_TRUE(game().FloorStart() && !floors.isTransition && !IsPanelShown());
}

// The hero has left through a door to another scene, but no session can be had for that. He goes on where he was.
TEST_F(FlowTest, ASceneThatCannotBeHadGivesTheRoomBack) {
    const Object& owner = game().ThisObject();
    const Ref<Player> hero = game().CurPlayer();
    transitions().TryReserveFloorTransition(&owner);
    transitions().BeginReservedFloorTransitionOut(&owner);
    ASSERT_TRUE(transitions().HandOffFloorTransitionToSceneLoad(&owner));
    hero->thisPlayerMove->Enabled(false);
    play->Wait(1);
    PelkorBootstrap::CompatibilityCurrent()->ShutdownAsync().Forget();
    game().LoadScene("Game", true);
    play->Wait(2);
    EXPECT_EQ(hero, game().CurPlayer()) << "the same scene";
    EXPECT_TRUE(play->State()["playing"]);
    EXPECT_FALSE(IsPanelShown());
    const int y = play->State()["hero"]["y"];
    EXPECT_EQ(play->Key("Down").Wait(0.5).State()["hero"]["y"], y - 1);
}

TEST_F(FlowTest, AreaTextsTakeTheirTime) {
    auto& floors = transitions();
    auto shown = [&] { return floors.floorTransitionTextObejct->ThisObject().IsActive(); };
    floors.ShowNextAreaText("Cellar", 0.5f);
    play->Wait(0.5);
    floors.ResetFloorText();
    EXPECT_TRUE(shown()) << "only force ends it early";
    floors.ShowNextAreaText("Vault", 1.1f);
    play->Wait(2.3);
    EXPECT_TRUE(shown()) << "the new one runs its whole course";
    play->Wait(0.2);
    EXPECT_FALSE(shown());
}

TEST_F(FlowTest, Pauses) {
    auto& ui = *services.Ui;
    if (!ui.pausePanel) {
        ui.pausePanel = &Object::Make("Pause");
        ui.pausePanel->SetActive(false);
    }
    transitions().isTransition = true;
    game().GamePause();
    EXPECT_EQ(Clock::timeScale, 1) << "not during a transition";
    transitions().isTransition = false;
    game().GamePause();
    play->Wait(0.5);
    EXPECT_EQ(Clock::timeScale, 0);
    EXPECT_TRUE(ui.pausePanel->IsActive());
    game().GamePause();
    play->Wait(0.5);
    EXPECT_EQ(Clock::timeScale, 1);
    EXPECT_FALSE(ui.pausePanel->IsActive());
}

// Between two rooms many look at another window, and monsters wait behind the curtain.
TEST_F(FlowTest, PausesForWhoLooksAwayBetweenTwoRooms) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    play->Wait(1).Until([] { return game().FloorStart() && !transitions().isTransition; });
    ASSERT_EQ(Script::Do("enter Wheel"), "ok");
    play->Wait(0.3);
    game().OnApplicationFocus(false);
    EXPECT_EQ(Clock::timeScale, 1) << "the curtain still closes";
    play->Wait(3);
    EXPECT_EQ(play->State()["room"]["name"], "Wheel");
    EXPECT_EQ(Clock::timeScale, 0);
    play->Press("Continue").Wait(1);
    EXPECT_EQ(Clock::timeScale, 1) << "once";

    services.Alert->Open({}, "?", 2);
    game().OnApplicationFocus(false);
    play->Wait(0.5).Press("Cancel").Wait(0.5);
    EXPECT_EQ(Clock::timeScale, 0) << "the answer to a question doesn't end the pause";
    play->Press("Continue").Wait(0.5);
    EXPECT_EQ(Clock::timeScale, 1);
}

TEST_F(FlowTest, TheBackKeyAnswersAQuestionFirst) {
    bool isConfirmed = false;
    for (int buttons : {2, 1}) {
        services.Alert->Open([&] { isConfirmed = true; }, "?", buttons);
        play->Key("Escape").Wait(0.1);
        EXPECT_FALSE(services.Alert->IsOpend());
        EXPECT_EQ(Clock::timeScale, 1);
        EXPECT_EQ(isConfirmed, buttons == 1);
    }
}

TEST_F(FlowTest, ReturnGivesTheGoldenAnswer) {
    int confirmed = 0;
    for (int buttons : {2, 1}) {
        services.Alert->Open([&] { ++confirmed; }, "?", buttons);
        EXPECT_TRUE(play->Wait(0.4).Shows("Confirm"));
        play->Key("Return").Wait(0.4);
    }
    EXPECT_EQ(confirmed, 2);
    play->Key("Escape").Wait(0.4).Key("Return").Wait(0.4);
    EXPECT_FALSE(IsShown(services.Ui->pausePanel)) << "and goes on";
}

TEST_F(FlowTest, ANewSceneRunsAtItsNormalPace) {
    game().LoadScene("Game", true);
    play->Key("Escape").Until([] { return services.Game && services.Game->FloorStart(); });
    EXPECT_EQ(Clock::timeScale, 1);
}

TEST_F(FlowTest, OneSwipeLeadsThroughTheGate) {
    const NodeRef below = services.Grid->GetNode(4, 8);
    Player& hero = *game().CurPlayer();
    hero.TryTransferNodeOccupancy(below);
    hero.ThisObject().Position(below->position);
    play->Key("Up").Until([] { return services.Grid->curMap->mapType != MapType::MapLobby && services.Game->FloorStart(); });
}

TEST_F(FlowTest, ABossTakesHisBarAlong) {
    const Object& bar = *services.Ui->Hud().bossHPGaugeObject;
    for (const char* room : {"BossMap_FrogKing", "Crypt", "BossMap_SlimeKing"}) {
        ASSERT_EQ(Script::Do(std::string("enter ") + room), "ok");
        play->Wait(1).Until([] { return game().FloorStart() && !transitions().isTransition; });
        EXPECT_EQ(bar.IsActive(), std::string_view(room) != "Crypt") << room;
    }
}

TEST_F(FlowTest, AHallAdvisesOnlyWhileItsBossStands) {
    for (auto [hall, advice] : {std::pair{"BossMap_DarkKnightGeneral", "Strike from behind!"}, {"BossMap_EnemyBox_Middle", "Go for the nest!"}}) {
        ASSERT_EQ(Script::Do(std::string("enter ") + hall), "ok");
        play->Wait(1).Until([] { return game().FloorStart() && !transitions().isTransition; });
        auto advises = [advice] { return services.Ui->Hud().floorText->Get().find(advice) != std::string::npos; };
        EXPECT_TRUE(advises()) << hall;
        const Map& room = *services.Grid->curMap;
        play->Until([&room] { return room.enemyList.size() > 1 || room.ExpectsFoes(); });  // the nest has called one
        const auto foes = room.enemyList;
        (*std::ranges::find_if(foes, [](auto& foe) { return foe->isBoss; }))->FinishOff();
        EXPECT_FALSE(room.IsWon()) << hall;
        EXPECT_FALSE(advises()) << hall;
    }
}

TEST_F(FlowTest, ShowsABossBeforeHeWakes) {
    GridManager& grid = *services.Grid;
    Object& hall = *grid.InstantiateInactiveMap(Assets::Template("Map/BossMap/BossMap_DarkKnightGeneral"));
    grid.Initialize(*hall.Find<Map>());
    auto room = hall.Find<MapBossStage>();
    room->boss = hall.Child("Enemy")->Child(0).Find<Enemy>();
    transitions().FloorTransitionOut();
    play->Wait(0.6);
    transitions().FloorTransitionIn();
    play->Wait(2.5);
    EXPECT_FALSE(game().FloorStart());
    const Object& card = *services.Ui->Hud().bossEnter;
    EXPECT_TRUE(card.Child("DarkKnightGeneral")->IsActive());
    for (float scale : {0.0f, 1.0f}) {
        play->Key("Escape").Wait(0.5);
        EXPECT_EQ(Clock::timeScale, scale) << "the card can be paused, though a held key hurries it";
    }
    play->Until([] { return game().FloorStart(); }, 6);
    EXPECT_FALSE(card.IsActive());
    const Text& caption = *services.Ui->Hud().floorText;
    EXPECT_NE(caption.Get().find(">Strike from behind!<"), std::string::npos) << caption.Get();

    // He falls, last of all.
    const int before = services.Progression->bossClear;
    const Player& hero = *game().CurPlayer();
    game().bossClear = true;
    for (auto& monster : std::vector(grid.curMap->enemyList)) {
        EXPECT_EQ(Clock::timeScale, 1);
        monster->FinishOff();
    }
    EXPECT_LT(Clock::timeScale, 1);
    EXPECT_NE(caption.Get().find(">Dark Knight General<"), std::string::npos) << caption.Get();
    EXPECT_TRUE(hero.IsImmotal);
    play->Wait(6);
    EXPECT_EQ(Clock::timeScale, 1);
    EXPECT_FALSE(hero.IsImmotal);
    EXPECT_FALSE(game().bossClear);
    EXPECT_EQ(services.Progression->bossClear, before + 1);
}

// The first return from a run that was lost opens nothing yet; the next ones do.
TEST_F(FlowTest, WhoComesBackFindsTheCampRicher) {
    auto npc = [](NPCType type) { return Store::GetInt("NPCEscape_" + std::string(Name(type))); };
    for (int time = 0; time < 2; ++time) {
        if (time == 0) Store::SetInt("TutorialDie", 0);
        game().ScreenFadeOut();
        EXPECT_TRUE(game().screenTransitionMask->IsActive());
        transitions().GoToLobby(false);
        play->Until([] { return !transitions().isClick; });
        EXPECT_EQ(npc(NPCType::Shaman), time);
        EXPECT_EQ(Store::GetInt("ArcadeUnlock_RandomAlterPalace"), time);
        EXPECT_EQ(Store::GetInt("TutorialDie"), 1);
        play->Until([&] { return play->State().value("playing", false); });
        EXPECT_FALSE(game().screenTransitionMask->IsActive() || transitions().isTransition) << "the curtain has opened again";
    }
}

// Who tries again with the same hero passes through the camp by himself, but not into another scene.
TEST_F(FlowTest, ARetryLeadsThroughTheCamp) {
    auto room = [&] { return play->State()["room"].value("index", -1); };
    GameManager::QueueResultAction(false);
    transitions().GoToLobby(false);
    play->Until([&] { return room() == 1 && play->State()["playing"]; });
    EXPECT_EQ(game().CurPlayer()->HP(), game().CurPlayer()->GetMaxHP());

    GameManager::QueueResultAction(false);
    game().LoadScene("0.Splash");
    play->Until([&] { return Scenes::Current().name == "Game" && play->State()["playing"]; }).Wait(2);
    EXPECT_EQ(room(), 0);
}

}  // namespace
