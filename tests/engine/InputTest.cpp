#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Input.h"

using enum Input::Phase;

static void Frame() { Engine::Frame(0.02); }

// A slow frame brings a whole swipe at once. It must keep its start, and a tap must not vanish.
TEST(Input, WhatBeginsAndEndsInOneFrameTakesTwo) {
    Input::Key("W", true), Input::Key("W", false);
    Input::Finger(7, Began, {10, 20}), Input::Finger(7, Moved, {10, 90}), Input::Finger(7, Ended, {10, 120});
    Frame();
    EXPECT_TRUE(Input::IsHeld("W") && Input::WasPressed("W") && !Input::WasReleased("W"));
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].position, (Vec2{10, 20}));
    EXPECT_TRUE(Input::WasPointerPressed() && Input::IsPointerHeld() && Input::AnyPressed());
    Frame();
    EXPECT_TRUE(!Input::IsHeld("W") && !Input::WasPressed("W") && Input::WasReleased("W"));
    ASSERT_EQ(Input::Touches().size(), 1u) << "a touch released in this frame is still listed";
    EXPECT_EQ(Input::Touches()[0].phase, Ended);
    EXPECT_EQ(Input::Touches()[0].position, (Vec2{10, 120}));
    EXPECT_EQ(Input::Touches()[0].start, (Vec2{10, 20}));
    EXPECT_TRUE(Input::WasPointerReleased() && !Input::IsPointerHeld());
    Frame();
    EXPECT_TRUE(Input::Touches().empty() && !Input::WasReleased("W") && !Input::AnyHeld());
}

TEST(Input, TwoQuickTapsOfOneFingerAreTwo) {
    for (int i = 0; i < 2; ++i) Input::Finger(0, Began, {1, 1}), Input::Finger(0, Ended, {1, 1});
    int pressed = 0, released = 0;
    for (int i = 0; i < 6; ++i) Frame(), pressed += Input::WasPointerPressed(), released += Input::WasPointerReleased();
    EXPECT_EQ(pressed, 2);
    EXPECT_EQ(released, 2);
}

// While the device halts, the hand goes back, or the other thumb comes down.
TEST(Input, WhereItWasLetGoCountsBeforeWhatFollows) {
    Input::Mouse(0, true, {10, 10});
    Frame();
    Input::Mouse(0, false, {90, 10}), Input::Mouse(-1, false, {10, 10});
    Frame();
    EXPECT_TRUE(Input::WasPointerReleased());
    EXPECT_EQ(Input::PointerPosition(), (Vec2{90, 10}));

    Input::Finger(0, Began, {10, 10});
    Frame();
    Input::Finger(0, Ended, {90, 10});
    Input::Finger(1, Began, {50, 50}), Input::Finger(1, Moved, {50, 99}), Input::Finger(1, Ended, {50, 99});
    for (Vec2 place : {Vec2{90, 10}, {50, 50}, {50, 99}}) {
        Frame();
        EXPECT_EQ(Input::PointerPosition(), place);
        EXPECT_EQ(Input::WasPointerReleased(), place.x == 90 || place.y == 99);
    }
}

// A thumb that rests on the glass keeps the other from nothing.
TEST(Input, TheFingerPutDownLastIsThePointer) {
    Input::Finger(3, Began, {1, 1});
    Frame();
    Input::Finger(5, Began, {50, 50});
    Frame();
    EXPECT_TRUE(Input::WasPointerPressed());
    EXPECT_EQ(Input::PointerPosition(), (Vec2{50, 50}));
    Input::Finger(3, Ended, {1, 1});
    Frame();
    EXPECT_TRUE(!Input::WasPointerReleased() && Input::IsPointerHeld());
    Input::Finger(5, Ended, {50, 50});
    Frame();
    EXPECT_TRUE(Input::WasPointerReleased() && !Input::IsPointerHeld());
    Input::Mouse(0, true, {9, 9});
    Frame();
    EXPECT_TRUE(Input::WasPointerPressed() && Input::IsMouseHeld());
    EXPECT_EQ(Input::PointerPosition(), (Vec2{9, 9}));
}

TEST(Input, LosingTheFocusLetsGoOfAll) {
    Input::Key("Up", true), Input::Pad("dpup", true), Input::Finger(0, Began, {1, 1});
    Frame();
    Input::Key("Down", true);
    Input::CancelAll();
    Frame();
    EXPECT_TRUE(Input::WasReleased("Up") && Input::WasPadReleased("dpup") && !Input::IsHeld("Down"));
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, Cancelled);
    Frame();
    EXPECT_FALSE(Input::AnyHeld() || Input::AnyPressed());
}

// Who leaves for another window with Alt and Tab finds the page that he was reading.
TEST(Input, KeysThatOnlyChangeOthersAreNoAnswer) {
    for (const char* key : {"Left Alt", "Right Alt", "Left Ctrl", "Right Shift", "Left GUI"}) {
        Input::Key(key, true);
        Frame();
        EXPECT_TRUE(Input::IsHeld(key) && !Input::AnyPressed() && !Input::AnyHeld()) << key;
    }
    Input::Key("Left", true);
    Frame();
    EXPECT_TRUE(Input::AnyPressed() && Input::AnyHeld());
}

TEST(Input, KeysWriteWhileATextFieldHasThem) {
    Input::Text("lost");
    Frame();
    EXPECT_EQ(Input::TakeTyped(), "");
    Input::Typing(true);
    Input::Key("W", true), Input::Text("w"), Input::Key("W", false), Input::Key("Backspace", true);
    Frame();
    EXPECT_FALSE(Input::AnyPressed());
    EXPECT_EQ(Input::TakeTyped(), "w\b");
    EXPECT_EQ(Input::TakeTyped(), "");
}

TEST(Input, WhatWasCopiedIsPastedOnAnyKeyboard) {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Device::Clipboard("\nGIFT24\n");  // with the ends of its line
    Input::Typing(true);
    for (const char32_t letter : {U'v', U'м'}) {  // the same key
        SDL_Event paste{};
        paste.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {SDL_SCANCODE_V, static_cast<SDL_Keycode>(letter), KMOD_LCTRL, 0}};
        SDL_PushEvent(&paste);
        Frame();
        EXPECT_EQ(Input::TakeTyped(), " GIFT24 ");
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
