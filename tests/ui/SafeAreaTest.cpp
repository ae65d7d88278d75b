#include "ui/SafeArea.h"

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/draw/Screen.h"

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

}  // namespace
