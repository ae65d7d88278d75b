#include <gtest/gtest.h>

#include "composition/Managers.h"
#include "ui/ScreenShot.h"


namespace {

struct PanelRuntimeServices {
    MANAGER(ScreenShot, Screen);
    MANAGER(GameManager, Game);
};

ScreenShot& Make() { return Object::Make("manager").Add<ScreenShot>(); }

TEST(Singletons, TheFirstLiveManagerIsKept) {
    ScreenShot &first = Make(), &second = Make();
    EXPECT_EQ(Singletons::screenShot, Ref(&first));
    EXPECT_EQ(ScreenShot::Instance(), Ref(&first));
    EXPECT_FALSE(second.IsKept());

    first.ThisObject().Destroy();
    EXPECT_FALSE(Singletons::screenShot);
    EXPECT_EQ(ScreenShot::Instance(), Ref(&second)) << "found in the scene";
    ScreenShot& third = Make();
    EXPECT_EQ(Singletons::screenShot, Ref(&second));
    for (ScreenShot* manager : {&second, &third}) manager->ThisObject().Destroy();
    EXPECT_FALSE(ScreenShot::Instance());
}

TEST(Singletons, ServicesPreferWhatWasHandedOver) {
    PanelRuntimeServices services;
    EXPECT_FALSE(services.Screen);
    ScreenShot &registered = Make(), &handed = Make();
    EXPECT_EQ(services.Screen.Get(), Ref(&registered));
    services.Screen = &handed;
    EXPECT_EQ(services.Screen.Get(), Ref(&handed));
    handed.ThisObject().Destroy();
    EXPECT_EQ(services.Screen.Get(), Ref(&registered));
    registered.ThisObject().Destroy();
    EXPECT_FALSE(services.Screen);

    PanelRuntimeServices closed{.Screen = nullptr, .Game = nullptr};
    ScreenShot& later = Make();
    EXPECT_FALSE(closed.Screen) << "only what it was given";
    EXPECT_THROW(Required(closed), ArgumentNullError);
    later.ThisObject().Destroy();
}

}  // namespace
