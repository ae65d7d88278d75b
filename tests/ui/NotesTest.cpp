#include "../Camp.h"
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
