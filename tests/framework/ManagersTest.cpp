/*
 * Checks which of several managers of one type the shared services entry hands out as they are
 * destroyed one by one.
 */
#include "framework/Managers.h"

#include <gtest/gtest.h>

#include "ui/ScreenShot.h"

namespace {

ScreenShot& Make(bool isShown = true) {
    Object& object = Object::Make("manager");
    object.SetActive(isShown);
    return object.Add<ScreenShot>();
}

TEST(Managers, TheFirstLiveOneIsKept) {
    // The hidden one is made first, so its place at the end of the line comes from its inactive
    // object and not from its age.
    ScreenShot &hidden = Make(false), &first = Make(), &second = Make();
    EXPECT_EQ(services.ScreenCapture.Get(), Ref(&first)) << "before one that nobody has seen yet";
    EXPECT_FALSE(second.IsKept());

    first.ThisObject().Destroy();
    EXPECT_EQ(services.ScreenCapture.Get(), Ref(&second));
    second.ThisObject().Destroy();
    EXPECT_EQ(services.ScreenCapture.Get(), Ref(&hidden)) << "it is there, though its object is off";
    hidden.ThisObject().Destroy();
    EXPECT_FALSE(services.ScreenCapture);
}

}  // namespace
