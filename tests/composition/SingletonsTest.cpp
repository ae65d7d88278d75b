#include <gtest/gtest.h>

#include "composition/Managers.h"
#include "ui/ScreenShot.h"


namespace {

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

}  // namespace
