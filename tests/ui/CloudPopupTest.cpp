#include "ui/CloudPopup.h"

#include "../Camp.h"
#include "../TemporaryFolder.h"
#include "data/StringManager.h"
#include "engine/platform/Platform.h"
#include "meta/ArtifactManager.h"
#include "ui/Banner.h"
#include "ui/BottomMenu.h"
#include "ui/NotePopup.h"
#include "ui/UIManager.h"

namespace {

// A player at home with a backup, who does all by the buttons of the windows.
class CloudWindow {
public:
    CloudWindow() {
        Engine::ResetStatics();
        Platform::UseEmbedded(folder.path, "");
        camp.emplace();
        play = &camp->play;
        Open("SaveBackup").Press("Save").Wait(0.5).Press("Confirm").Wait(0.3);
    }
    ~CloudWindow() {
        camp.reset();
        Platform::Close();
    }

    Play& Open(const std::string& way) {
        return play->Key("Escape").Wait(0.4).Press("Tab_Account").Wait(0.1).Press(way).Wait(0.5);
    }
    void Do(const std::string& command) const {
        if (!command.empty()) EXPECT_EQ(Script::Do(command), "ok") << command;
    }
    // On the window that lies on top
    std::string Reads() const {
        auto& note = services.Ui->Get<NotePopup>();
        auto& cloud = services.Ui->Get<CloudPopup>();
        return IsShown(&note.ThisObject()) ? note.text->Get() : IsShown(&cloud.ThisObject()) ? cloud.cloud->status->Get() : "";
    }
    void CloseAll() const {
        for (const char* answer : {"Confirm", "Leave"})
            if (play->Shows(answer)) play->Press(answer).Wait(0.3);
        EXPECT_TRUE(play->State()["panels"].empty()) << play->State()["panels"];
    }

    TemporaryFolder folder;
    std::optional<Camp> camp;
    Play* play;
};

struct BadDay {
    const char *press, *bad, *then;  // what he presses while a service behaves badly, and what happens before it has answered
    const char* read;                // what he reads in the end, by its id
};
constexpr BadDay badDays[] = {
    {"", "delay Read", "", "CloudLoadFail"},
    {"", "fail Read", "", "CloudLoadFail"},
    {"", "delay Read", "online 0", "NoInternet"},
    {"", "lose Read", "signout", "GamesServiceRequire"},
    {"", "delay CloudService.SignIn", "player Anna", "CloudLoadFail"},
    {"Save", "delay Read", "", "CloudSaveFail"},
    {"Save", "fail Transaction", "", "CloudSaveFail"},
    {"Save", "lose Transaction", "", "CloudSaveComplete"},
    {"Save", "delay Transaction", "online 0", "NoInternet"},
    {"Save", "delay Transaction", "player Anna", "CloudLoadEmpty"},
    {"Load", "fail Read", "", "CloudLoadFail"},
    {"Load", "lose Read", "", "CloudLoadFail"},
    {"Load", "delay Read", "player Anna", "CloudLoadFail"},
    {"Load", "delay Read", "signout", "GamesServiceRequire"},
};
constexpr double patience = 45;  // s; two questions may go unanswered

}  // namespace

TEST(CloudPopup, SaysWhatWentWrongAndAllCanBeDoneAgain) {
    for (const auto& [press, bad, then, read] : badDays) {
        SCOPED_TRACE(std::string(press) + ", " + bad + ", " + then);
        CloudWindow window;
        Play& play = *window.play;
        const std::string name = press;
        if (!name.empty()) window.Open(name + "Backup");
        window.Do(bad);
        name.empty() ? window.Open("SaveBackup") : play.Press(name).Wait(0.1);
        window.Do(then);
        play.Wait(patience);
        EXPECT_EQ(window.Reads(), services.Strings->GetString(read));

        for (const char* better : {"free Read", "free Transaction", "free CloudService.SignIn", "online 1", "player Player"}) window.Do(better);
        play.Wait(1.5);
        window.CloseAll();
        const nlohmann::json before = play.State();
        EXPECT_EQ(play.Key("Up").Wait(0.4).State()["hero"]["y"], before["hero"]["y"].get<int>() + 1);
        window.Open("SaveBackup").Press("Save").Wait(0.5);
        EXPECT_EQ(window.Reads(), services.Strings->GetString("CloudSaveComplete"));
        window.CloseAll();
        window.Open("LoadBackup").Press("Load").Until([] { return Scenes::Current().name != "Game"; }).Until(&Camp::IsPlaying);
    }
}

TEST(CloudPopup, LetsHimGoWhileItSavesButNotWhileItLoads) {
    CloudWindow window;
    Play& play = *window.play;
    window.Open("SaveBackup");
    window.Do("delay Transaction");
    play.Press("Save").Wait(0.2).Press("Leave").Wait(0.3);
    window.Do("free Transaction");
    play.Wait(0.5);
    EXPECT_TRUE(play.State()["panels"].empty());
    const Banner& banner = services.Ui->Get<Banner>();
    EXPECT_TRUE(banner.strip->ThisObject().IsActive());
    EXPECT_EQ(banner.title->Get(), services.Strings->GetString("CloudSaved"));

    window.Open("LoadBackup");
    window.Do("delay Read");
    play.Press("Load").Wait(0.2).Key("Escape").Wait(0.3);
    EXPECT_FALSE(play.Shows("Leave"));
    EXPECT_EQ(play.State()["panels"], nlohmann::json{"CloudPopup"});
}

TEST(CloudPopup, ShowsWhatAPlayerKnowsOfHisSave) {
    CloudWindow window;
    SavedGame& game = *services.Ui->Get<CloudPopup>().device;
    using enum PlayerType;
    game.Show({.heroes = {SwordMan, Theif, DarkStalker}, .played = {3, 125}, .gold = 1500}, true);
    for (PlayerType hero : Kinds<PlayerType>())
        EXPECT_EQ(game.heroes->Child(Int(hero)).Child("Head")->ActiveSelf(), hero == SwordMan || hero == Theif || hero == DarkStalker) << Name(hero);
    EXPECT_EQ(game.playTime->Get(), services.Strings->GetString("PlayTime") + " 3:02:05");
    EXPECT_EQ(game.gold->Get(), "1500 G");
}

// He hasn't got it any more.
TEST(CloudPopup, ALoadedBackupMarksNothingAsNew) {
    CloudWindow window;
    services.Artifacts->AddStone(0, 1);
    const auto isMarked = [] { return services.Ui->Get<BottomMenu>().tabButtons[Int(UnderPanel::Artifact)]->Child("New")->ActiveSelf(); };
    EXPECT_TRUE(isMarked());
    window.Open("LoadBackup").Press("Load").Until([] { return Scenes::Current().name != "Game"; }).Until(&Camp::IsPlaying);
    EXPECT_FALSE(isMarked());
    EXPECT_FALSE(ArtifactManager::IsNew(ArtifactManager::artifacts));
}
