#include "Camp.h"
#include "TemporaryFolder.h"
#include "data/StringManager.h"
#include "engine/Device.h"
#include "engine/draw/Window.h"
#include "engine/platform/Platform.h"
#include "meta/Infomation.h"
#include "platform/Manager.h"
#include "platform/NotificationManager.h"
#include "platform/PlatformSocial.h"
#include "ui/Alram.h"
#include "ui/PausePanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

namespace {

class SettingsTest : public testing::Test {
protected:
    SettingsTest() { Platform::UseEmbedded(folder.path, ""); }
    ~SettingsTest() override { Platform::Close(); }
    TemporaryFolder folder;
};

DateTime At(int day, double hour) { return DateTime(2025, 3, day, 0, 0, 0, DateTime::Kind::Local) + hour * 3600; }

}  // namespace

TEST_F(SettingsTest, TakeEffectAtOnceAndAreKept) {
    Camp camp;
    Play& play = camp.play;
    SoundManager& sound = *services.Sound;
    play.Press("Pause").Wait(0.4).Press("Music").Press("MusicVolume");
    EXPECT_TRUE(sound.musicAudio->Mute() && Store::GetBool("MusicMute"));
    EXPECT_FLOAT_EQ(sound.musicAudio->Volume(), Store::GetFloat("BGMVolume"));
    EXPECT_NEAR(sound.BGMVolume(), 0.5f, 0.011f);
    sound.BGMVolume(0.456f);  // whoever changes it, the control follows
    play.Wait(0.1).Press("ResetMusicVolume");
    EXPECT_EQ(sound.BGMVolume(), 0.5f);
    play.Press("Effects").Wait(0.2);
    SoundDevice::TakeHeard();
    play.Press("Effects");
    EXPECT_EQ(SoundDevice::TakeHeard(), std::vector<std::string>{"Button"}) << "they are back";

    play.Press("Tab_Play").Press("InputBuffer").Press("ResetInputBuffer");
    EXPECT_EQ(Store::GetFloat("IsInputBufferRate"), 0.8f);
    play.Press("Tab_Account").Press("Link_Microblog");
    const std::string usual = Device::openedLink;
    play.Press("Tab_Language").Press("Language_Japan").Press("Tab_Account").Press("Link_Microblog");
    EXPECT_NE(usual, "");
    EXPECT_EQ(Device::openedLink, usual + "/jp");

    play.Press("Tab_Language").Press("Language_USA").Press("Tab_Account").Press("ReportProblem");
    EXPECT_TRUE(Device::openedLink.starts_with("mailto:") && Device::openedLink.find("?subject=A%20problem") != std::string::npos) << Device::openedLink;
    EXPECT_EQ(Device::openedLink.find_first_of(" +\n{"), std::string::npos);
}

// In a fight he may not know that the run ends with the game.
TEST_F(SettingsTest, WhoClosesTheWindowInARunIsAskedFirst) {
    Camp camp;
    Play& play = camp.play;
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    play.Until([] { return Camp::Room().mapIndex != 0; });
    EXPECT_FALSE(Camp::IsPlaying()) << "the curtain is still closed";
    Window::Close();
    play.Until([] { return IsShown(services.Ui->pausePanel); }).Wait(0.5).Press("Cancel").Wait(0.5);
    EXPECT_EQ(Clock::timeScale, 0) << "he goes on when he is ready";
    Window::Close();
    play.Wait(0.5);
    EXPECT_TRUE(play.Shows("Quit") && !Engine::IsQuitting());
    Window::Close();
    EXPECT_TRUE(Engine::IsQuitting()) << "he means it";
}

TEST_F(SettingsTest, TheLastFireOfTheAbyssKeepsARun) {
    Camp camp;
    ASSERT_EQ(Script::Do("enter AbyssStart"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    const PausePanel& pause = services.Ui->Get<PausePanel>();
    auto asked = [](const Ref<Popup>& popup) { return popup->ThisObject().Child("Window/Question")->Find<Text>()->Get(); };
    for (auto [quit, giveUp] : {std::pair{"QuitRunQuestion", "GiveUpQuestion"}, {"QuitAbyssQuestion", "GiveUpAbyssQuestion"}}) {
        Window::Close();
        camp.play.Wait(0.5);
        EXPECT_EQ(asked(pause.quitPopup), services.Strings->GetString(quit));
        EXPECT_EQ(asked(pause.giveUpPopup), services.Strings->GetString(giveUp));
        camp.play.Press("Cancel").Wait(0.5).Press("Continue").Wait(0.5);
        services.Grid->AbyssMiddleSave();
    }
}

TEST_F(SettingsTest, WhoClosesTheWindowInTheCampHasNothingToLose) {
    Camp camp;
    Window::Close();
    EXPECT_TRUE(Engine::IsQuitting());
}

TEST_F(SettingsTest, WhoLeavesWhileNothingCanBeSavedIsTold) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    {
        Camp camp;
        const std::string inTheWay = folder.path + "/store.new";  // as a full disk
        std::filesystem::create_directories(inTheWay + "/in the way");
        services.Progression->AddGold(100);
        Store::TrySave();
        camp.play.Wait(1).Press("Confirm").Wait(0.5);
        Window::Close();
        camp.play.Wait(1);
        EXPECT_FALSE(Engine::IsQuitting());
        const Text& question = *services.Ui->Get<PausePanel>().quitPopup->ThisObject().Child("Window/Question")->Find<Text>();
        EXPECT_EQ(question.Get(), services.Strings->GetString("NothingIsSaved"));
        std::filesystem::remove_all(inTheWay);
    }
    Store::Close();
}

TEST_F(SettingsTest, AReminderComesWhenTheOfferIsReadyButNotAtNight) {
    struct Case { double now, hours; int day; double expected; } cases[] = {
        {12, 1.5, 5, 13.5}, {20.5, 2, 6, 8}, {3, 1, 5, 8}, {6.5, 2, 5, 8.5}, {23, 4, 6, 8}, {12, 0, 0, 0}};
    auto& scheduled = Platform::notifications->Scheduled();
    Camp camp;
    Play& play = camp.play;
    play.Press("Pause").Wait(0.4).Press("Tab_Reminders");
    for (auto& [now, hours, day, expected] : cases) {
        DateTime::SetUtcNow(At(5, now).ToUtc());
        services.ServerTime->RequestTrustedServerTime();
        play.Wait(0.1);
        GameManager::purchaseGoldADTime = services.ServerTime->ServerTimeNow() + hours * 3600;
        services.Notifications->SetNotification(PushDataID::Gold, 1);
        EXPECT_TRUE(scheduled.empty()) << "nobody asked for it";
        play.Press("RemindGold");
        EXPECT_EQ(scheduled.size(), day ? 1u : 0u) << now;
        if (scheduled.contains(0)) EXPECT_NEAR(scheduled.at(0).time.ToLocal() - At(day, expected), 0, 2) << now;
        play.Press("RemindGold");
        EXPECT_TRUE(scheduled.empty());
    }
}

TEST_F(SettingsTest, WhoIsSignedOutCanSignIn) {
    TaskSource<> answer = Replies::Hold(NAME_OF(GamesService, SignInSilently));
    Camp camp;
    Play& play = camp.play;
    play.Press("Pause").Wait(0.4).Press("Tab_Account").Press("SignIn").Wait(0.4);
    answer.Fail(Error("nobody is known here"));
    TaskSource<> refusal = Replies::Hold(NAME_OF(GamesService, SignIn));
    play.Press("Connect").Wait(0.2);
    refusal.Fail(Error("no network"));
    play.Wait(0.3);
    EXPECT_TRUE(services.Alert->IsOpend());
    services.Alert->Confirm();
    play.Wait(0.3);
    EXPECT_TRUE(play.Shows("Connect"));
    Replies::Free(NAME_OF(GamesService, SignIn));
    play.Press("Connect").Wait(0.3);
    EXPECT_FALSE(play.Shows("Connect") || play.Shows("SignIn"));

    for (int i = 0; i < 9; ++i) play.Press("Account");
    play.Wait(4).Press("Account");
    EXPECT_EQ(Device::Clipboard(), "");
    for (int i = 0; i < 9; ++i) play.Press("Account");
    EXPECT_EQ(Device::Clipboard(), PlatformSocial::UserId());
    Replies::Free(NAME_OF(GamesService, SignInSilently));
}

TEST_F(SettingsTest, AnAddressThatNothingOpensIsTold) {
    Camp camp;
    camp.play.Press("Pause").Wait(0.5);
    for (auto [address, told] : {std::pair{"https://example.com/?a=1", "https://example.com/?a=1"}, {"mailto:us@example.com?subject=a", "us@example.com"}}) {
        Device::TellLink(address);
        EXPECT_EQ(services.Alert->text->Get(), told);
        EXPECT_EQ(Device::Clipboard(), told);
        services.Alert->Confirm();
        EXPECT_EQ(Clock::timeScale, 0) << "the pause goes on";
    }
}

// Drawn for once: a size that is no number led out of the picture.
TEST_F(SettingsTest, ANameIsNoMarkup) {
    Camp camp;
    Screen::Open(540, 960, true);
    EXPECT_EQ(Script::Do("player <size=nan>x"), "ok");
    camp.play.Wait(1.1).Press("Pause").Wait(0.5).Press("Tab_Account").Wait(0.5);
    EXPECT_TRUE(camp.play.Shows("Tab_Account"));
}
