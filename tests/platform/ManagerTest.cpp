#include "platform/Manager.h"

#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Http.h"
#include "engine/draw/Screen.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"

namespace {

class ManagerTest : public testing::Test {
protected:
    ManagerTest() {
        Clock::DriveByHand();
        Platform::UseEmbedded(folder.path, "");
        DateTime::SetUtcNow(DateTime(2025, 1, 1));
    }
    ~ManagerTest() override { Clock::DriveByHand(false); }

    Manager& Make() {
        Manager& manager = Object::Make("Manager").Add<Manager>();
        manager.TrustedServerTimeReady.Add(&listener, &Listener::Hear);
        return manager;
    }
    static void Pass(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 10); ++i) Engine::Frame(0.1);
    }

    struct Listener : Mortal {
        void Hear() { ++heard; }
        int heard = 0;
    } listener;
    TemporaryFolder folder;
};

TEST_F(ManagerTest, TimeIsTrustedOnceTheServerAnswered) {
    TaskSource<> answer = Replies::Hold(NAME_OF(TimeService, Ask));
    Manager& manager = Make();
    DateTime time;
    Pass(5);
    DateTime::SetUtcNow(DateTime(2026, 6, 6));  // the player turns the clock
    EXPECT_FALSE(manager.TryGetTrustedUtcTime(time));
    EXPECT_NEAR(time - DateTime(2025, 1, 1), 5, 0.01);

    answer.Fail(OfflineError("no network"));
    Pass(1);
    EXPECT_TRUE(manager.IsOffline() && !manager.IsServerTimeTrusted());
    Replies::Free(NAME_OF(TimeService, Ask));
    DateTime::SetUtcNow(DateTime(2025, 2, 2));  // as the server has it
    Pass(10);
    EXPECT_TRUE(manager.TryGetTrustedUtcTime(time) && !manager.IsOffline());
    EXPECT_NEAR(time - DateTime(2025, 2, 2), 10, 1.01);

    EXPECT_EQ(manager.TimeTo(time + 0.5), "0:00:01") << "not yet";
    EXPECT_EQ(manager.TimeTo(time), "");

    manager.RequestTrustedServerTime();
    Pass(1);
    EXPECT_EQ(listener.heard, 1);
}

TEST_F(ManagerTest, TimeGoesOnWhileTheDeviceSleeps) {
    Manager& manager = Make();
    Pass(1);
    const DateTime evening = manager.ServerTimeUtcNow();
    DateTime::SetUtcNow(DateTime::UtcNow() + 8 * 3600);  // the game's own clock stood still
    Pass(11);
    EXPECT_NEAR(manager.ServerTimeUtcNow() - evening, 8 * 3600 + 11, 1.01);
}

TEST_F(ManagerTest, AQueryEndsAlsoWhileItsObjectIsHidden) {
    TaskSource<> answer = Replies::Hold(NAME_OF(TimeService, Ask));
    Manager& manager = Make();
    Pass(1);
    manager.ThisObject().SetActive(false);
    answer.Complete();
    Pass(1);
    EXPECT_TRUE(manager.IsServerTimeTrusted());
}

TEST_F(ManagerTest, KnowsTheDeviceByItsScreen) {
    struct Case {
        int width, height;
        float inches;
        ENUM_Device_Type type;
    };
    for (Case test : {Case{1600, 2560, 10, ENUM_Device_Type::Tablet}, {1080, 2400, 7, ENUM_Device_Type::Phone},
                      {1600, 2560, 6.4f, ENUM_Device_Type::Phone}}) {
        Screen::Resize(test.width, test.height);
        Device::facts.dotsPerInch = Vec2{float(test.width), float(test.height)}.Length() / test.inches;
        EXPECT_EQ(Manager::DeviceTypeChecker::GetDeviceType(), test.type) << test.inches;
    }
}

TEST_F(ManagerTest, FindsTheElementUnderATouch) {
    Screen::Resize(540, 960);
    Manager& manager = Make();
    EXPECT_FALSE(manager.IsPointerOverUIObject({270, 480}));

    Object& canvas = Object::Make("Canvas");
    canvas.Add<Canvas>();
    Object& button = Object::Make("Button", &canvas);
    button.Add<RectTransform>().size = {20, 20};
    button.Add<Image>().takesTouches = true;
    Pass(0.2);
    EXPECT_EQ(manager.GetPointerOverUIObject({270, 480}), Ref<Object>(&button));
}

}  // namespace
