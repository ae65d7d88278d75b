#include "../Camp.h"
#include "data/AlterTypes.h"
#include "engine/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/BookPanel.h"
#include "ui/InfoPopup.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"

// What he got on the way out he can read where he arrives, unless he is attacked there.
TEST(Notes, WaitBehindTheCurtainButNotForAFight) {
    for (const auto& [room, isSafe] : {std::pair{"Alter_Two", true}, {"Crossing", false}}) {
        Camp camp;
        InfoPopup& note = services.Ui->Get<InfoPopup>();
        for (int notes = isSafe ? 1 : 2; notes > 0; --notes) note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour."});
        camp.play.Wait(2.5);
        ASSERT_EQ(Script::Do(std::string("enter ") + room), "ok");
        camp.play.Wait(0.2).Until(&Camp::IsPlaying);
        EXPECT_EQ(IsShown(&note.ThisObject()), isSafe) << room;
        camp.play.Wait(1);
        EXPECT_FALSE(IsShown(&note.ThisObject()));
    }
}

// A boss may leave a blessing while others of his hall still fight.
TEST(Notes, TellAsideOfWhatHeGetsInAFight) {
    Camp camp;
    ASSERT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Wait(0.2).Until(&Camp::IsPlaying);
    TellGained(AlterType::Fork);
    camp.play.Wait(1);
    EXPECT_TRUE(services.Ui->Get<Banner>().strip->ThisObject().IsActive());
    EXPECT_FALSE(IsShown(&services.Ui->Get<InfoPopup>().ThisObject()));
}

// He walks on while he reads.
TEST(Notes, GiveWayToTheHero) {
    Camp camp;
    InfoPopup& note = services.Ui->Get<InfoPopup>();
    for (int y = 1; y <= 8; ++y) {
        camp.Stand(3, y);
        if (!IsShown(&note.ThisObject())) note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour, and only once, so think before you use it."});
        camp.play.Wait(0.5);
        const Vec2 body = Canvas::Of(note.ThisObject())->ToCanvas(services.Game->mainCamera->ToScreen(camp.Hero().ThisObject().Position() + Vec2{0, 0.4f}));
        EXPECT_TRUE(IsShown(&note.ThisObject()));
        EXPECT_FALSE(note.Beside<RectTransform>()->WorldRect().Contains(body)) << y;
    }
}

TEST(Notes, DontStayOverWhatAltarsOffer) {
    Camp camp;
    InfoPopup& note = services.Ui->Get<InfoPopup>();
    note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour, and only once, so think before you use it. There is no other one."});
    camp.play.Wait(4);
    EXPECT_TRUE(IsShown(&note.ThisObject())) << "he is still reading";
    services.Ui->Get<OfferPlate>().Tell({{{"UI_Key", "Key", "Opens locks."}, ""}}, {5, 8});
    camp.play.Wait(0.5);
    EXPECT_FALSE(IsShown(&note.ThisObject()));
}

// In the waves' arena he goes from altar to altar, and each tells of three.
TEST(Notes, LeaveNewsForLaterWhileAltarsOfferSomethingThere) {
    Camp camp;
    OfferPlate& offers = services.Ui->Get<OfferPlate>();
    const Object& strip = services.Ui->Get<Banner>().strip->ThisObject();
    auto offer = [&] { offers.Tell({3, {{"UI_Key", "Key", "Opens locks of its colour, and only once, so think before you use it."}, ""}}, {4, 9}); };
    offer();
    services.Ui->Get<Banner>().Tell({"FoundRelic", {"UI_Key", "Sponge", "Soaks."}});
    camp.play.Wait(1);
    EXPECT_FALSE(strip.IsActive()) << "it hides the last offer";
    for (int times = 0; times < 2; ++times) {
        offers.Close();
        camp.play.Wait(1);
        EXPECT_TRUE(strip.IsActive()) << "not read yet";
        offer();
        camp.play.Wait(1);
        EXPECT_FALSE(strip.IsActive());
    }
}

// The dark shaman's cards complete synergies while he still talks to her.
TEST(Notes, LeaveNewsForLaterWhileAWindowLiesOverThem) {
    Camp camp;
    const Object& strip = services.Ui->Get<Banner>().strip->ThisObject();
    for (double seen : {0.0, 1.0}) {
        services.Ui->Get<Banner>().Tell({"FoundRelic", {"UI_Key", "Sponge", "Soaks."}});
        camp.play.Wait(seen);
        services.Ui->Get<BookPanel>().Open();
        camp.play.Wait(8).Key("Escape").Wait(1);
        EXPECT_TRUE(strip.IsActive()) << "not read yet";
        camp.play.Wait(4);
        EXPECT_FALSE(strip.IsActive());
    }
}

// The last one still tells what an altar gave him, and he touches what he holds.
TEST(Notes, LieOverTheWindowInWhichHeAsksForThem) {
    Camp camp;
    InfoPopup& note = services.Ui->Get<InfoPopup>();
    note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour."});
    BookPanel& window = services.Ui->Get<BookPanel>();
    window.Open();
    camp.play.Wait(0.5);
    EXPECT_LT(note.ThisObject().SiblingIndex(), window.ThisObject().SiblingIndex());
    note.Show("UI_Star", "Star", "Shines.");
    EXPECT_GT(note.ThisObject().SiblingIndex(), window.ThisObject().SiblingIndex());
}

// The row of blessings lies where his thumb is.
TEST(Notes, OfWhatHeHasGotComeBackAfterASwipeThatBeganOnAnIcon) {
    Camp camp;
    ASSERT_EQ(Script::Do("bless Fork"), "ok");
    camp.play.Wait(5);
    InfoPopup& note = services.Ui->Get<InfoPopup>();
    note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour."});
    camp.play.Wait(0.5);
    const Object& icon = services.Ui->Get<BlessingRow>().icons->Child(0);
    Interface::Topmost({});                    // puts it in its place
    const Vec2 place = Canvas::Of(icon)->ToScreen(RectTransform::Of(icon)->WorldRect().Centre());
    Input::Finger(0, Input::Phase::Began, place), camp.play.Wait(0.1);
    EXPECT_NE(note.title->Get(), "Key");
    Input::Finger(1, Input::Phase::Began, {300, 300}), camp.play.Wait(0.2);  // the other thumb's next step
    Input::Finger(0, Input::Phase::Moved, place + Vec2{0, 90}), camp.play.Wait(0.1);
    for (int finger : {0, 1}) Input::Finger(finger, Input::Phase::Ended, place + Vec2{0, 90});
    camp.play.Wait(0.5);
    EXPECT_TRUE(IsShown(&note.ThisObject()) && note.title->Get() == "Key") << note.title->Get();
}

// Thumbs that play in turn overlap.
TEST(Notes, OfWhatHeHasGotStayForWhoPlaysWithTwoThumbs) {
    Camp camp;
    InfoPopup& note = services.Ui->Get<InfoPopup>();
    note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour."});
    camp.play.Wait(0.5);
    for (Input::Phase phase : {Input::Phase::Began, Input::Phase::Ended}) {
        for (int finger : {0, 1}) Input::Finger(finger, phase, {200.0f + 100 * static_cast<float>(finger), 500});
        camp.play.Wait(0.3);
    }
    EXPECT_TRUE(IsShown(&note.ThisObject()));
}
