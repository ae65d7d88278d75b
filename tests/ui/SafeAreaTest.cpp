#include "ui/SafeArea.h"

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/draw/Screen.h"
#include "ui/PetSelectButtonPresenter.h"

namespace {

TEST(SafeArea, KeepsTheChosenEdgesFree) {
    struct Case {
        bool upper, under;
        Vec2 min, max;
    };
    Screen::Resize(1080, 2400);
    Screen::SafeArea({{40, 96}, {1000, 2208}});
    const float left = 40 / 1080.0f, right = 1040 / 1080.0f;
    for (const Case& test : {Case{true, true, {left, 0.04f}, {right, 0.96f}}, {true, false, {left, 0}, {right, 0.96f}},
                             {false, true, {left, 0.04f}, {right, 1}}, {false, false, {0, 0}, {1, 1}}}) {
        Object& object = Object::Make("Panel");
        auto& panel = object.Add<RectTransform>();
        auto& area = object.Add<SafeArea>();
        area.upper = test.upper, area.under = test.under;
        Engine::Frame(0.02);
        EXPECT_LT((panel.anchorMin - test.min).Length(), 1e-5f) << test.upper << test.under;
        EXPECT_LT((panel.anchorMax - test.max).Length(), 1e-5f) << test.upper << test.under;
        Screen::Resize(2400, 1080);  // turned, with the same numbers
        Engine::Frame(0.02);
        if (test.upper) EXPECT_GT(panel.anchorMax.y, 1);
        Screen::Resize(1080, 2400);
    }
}

TEST(PetSelectButtonPresenter, HasAPlaceForEachLook) {
    auto rect = [](const char* name, Object* parent, Vec2 at) -> RectTransform& {
        auto& made = Object::Make(name, parent).Add<RectTransform>();
        made.at = at;
        return made;
    };
    RectTransform& root = rect("Root", nullptr, {5, 5});
    Object& object = root.ThisObject();
    RectTransform &text = rect("PetSelectBtnText", &object, {}), &button = rect("PetSelectBtn", &object, {1, 1});
    RectTransform &embedded = rect("BtnLock", &object, {}), &lock = rect("Lock", nullptr, {7, 8});
    auto &shown = object.Add<CanvasGroup>(), &locked = lock.ThisObject().Add<CanvasGroup>();

    PetSelectButtonPresenter presenter(&object, &root, &shown, &locked);
    presenter.CacheLockedLayout();
    presenter.SetUnlocked(true, &lock, &object, nullptr);
    EXPECT_EQ(button.at, Vec2(7, 8));
    EXPECT_EQ(text.at, Vec2());
    EXPECT_FALSE(embedded.ThisObject().ActiveSelf());
    EXPECT_FALSE(lock.ThisObject().ActiveSelf());
    EXPECT_TRUE(shown.alpha == 1 && shown.blocksTouches && locked.alpha == 0 && !locked.blocksTouches);

    root.at = {9, 9};
    presenter.SetUnlocked(false, nullptr, &object, &lock.ThisObject());
    EXPECT_EQ(root.at, Vec2(5, 5));
    EXPECT_TRUE(lock.ThisObject().ActiveSelf());
    EXPECT_TRUE(shown.alpha == 0 && !shown.blocksTouches && locked.alpha == 1 && locked.blocksTouches);
}

}  // namespace
