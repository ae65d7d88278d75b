/*
 * Checks how touches, keys and axes are read through PelkorInput. A test queues device events on
 * Input, and Update turns them into the state of one frame, so facts such as "pressed this frame"
 * last until the next Update.
 */
#include <gtest/gtest.h>

#include "framework/PelkorInput.h"

namespace {

using Phase = Input::Phase;

TEST(PelkorInput, ATouchCountsUntilTheFrameAfterItsEnd) {
    PelkorTouchSnapshot touch;
    Input::Finger(7, Phase::Began, {10, 20});
    Input::Update();
    ASSERT_TRUE(PelkorInput::TryGetTouch(0, touch));
    EXPECT_TRUE(touch.WasPressedThisFrame && touch.IsPressed && !touch.WasReleasedThisFrame);
    Input::Finger(7, Phase::Ended, {30, 20});
    Input::Update();
    // The finger has been lifted, but its touch is still listed for this one frame so that the
    // release can be seen. Index 0 is its place in the list, while 7 is the finger's own id.
    EXPECT_EQ(PelkorInput::TouchCount(), 1);
    ASSERT_TRUE(PelkorInput::TryGetTouch(0, touch));
    EXPECT_TRUE(!touch.WasPressedThisFrame && !touch.IsPressed && touch.WasReleasedThisFrame);
    EXPECT_EQ(touch.TouchId, 7);
    EXPECT_EQ(PelkorInput::PointerPosition(), Vec2(30, 20));
    EXPECT_TRUE(PelkorInput::IsPrimaryPointerReleasedThisFrame());
    Input::Update();
    EXPECT_EQ(PelkorInput::TouchCount(), 0);
    for (int index : {-1, 0}) EXPECT_FALSE(PelkorInput::TryGetTouch(index, touch));
    // A failed lookup also resets the snapshot, so the 7 from the earlier call does not linger.
    EXPECT_EQ(touch.TouchId, 0);
}

TEST(PelkorInput, KeysHaveTheNamesOfTheirDevice) {
    struct Case {
        KeyCode keyCode;
        const char* key;
    };
    // The digit above the letters and the one on the keypad are different keys with different
    // names, so neither may answer for the other.
    for (Case test : {Case{KeyCode::W, "W"}, {KeyCode::Alpha7, "7"}, {KeyCode::Keypad7, "Keypad 7"}, {KeyCode::UpArrow, "Up"},
                      {KeyCode::LeftWindows, "Left GUI"}, {KeyCode::Escape, "Escape"}}) {
        Input::Key(test.key, true);
        Input::Update();
        EXPECT_TRUE(PelkorInput::IsKeyPressedThisFrame(test.keyCode)) << test.key;
        Input::Key(test.key, false);
        Input::Update();
        EXPECT_TRUE(PelkorInput::IsKeyReleasedThisFrame(test.keyCode)) << test.key;
        EXPECT_FALSE(PelkorInput::IsKeyPressed(test.keyCode)) << test.key;
    }
    EXPECT_FALSE(PelkorInput::IsKeyPressed(KeyCode::None));
}

TEST(PelkorInput, OppositeKeysCancelEachOther) {
    Input::Key("D", true);
    Input::Update();
    EXPECT_EQ(PelkorInput::GetAxis("Horizontal"), 1);
    // Axis names are case-sensitive, and an unknown one reads as 0.
    EXPECT_EQ(PelkorInput::GetAxis("horizontal"), 0);
    // D is still held, so its 1 and the -1 of the arrow add up to 0.
    Input::Key("Left", true);
    Input::Update();
    EXPECT_EQ(PelkorInput::GetAxis("Horizontal"), 0);
    Input::Key("W", true);
    Input::Update();
    EXPECT_EQ(PelkorInput::GetAxis("Vertical"), 1);
}

}  // namespace
