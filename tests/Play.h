#pragma once

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "Places.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Scene.h"
#include "engine/Script.h"
#include "engine/Task.h"
#include "engine/draw/Screen.h"

// Plays the game as a person does, from the start of a scene, on a clock driven by hand:
//
//     Play play("Game");
//     play.Key("Up").Wait(0.5);
//     EXPECT_EQ(play.State()["hero"]["y"], 3);
//
// A wrong command fails the test, and so does an exception that the game logs, unless the test takes it out of
// Log::exceptions. There is a window only for who wants pictures.
class Play {
public:
    enum Pictures { Without, With };

    explicit Play(const std::string& scene, Pictures pictures = Without, std::uint64_t seed = 1) {
        Log::exceptions.clear();
        Random::Seed(seed);
        Clock::DriveByHand();
        Tasks::useThreads = false;
        if (pictures == With) Screen::Open(540, 960, true);
        Scenes::Load(scene);
        Scenes::Swap();
        Wait(0);  // first frames
    }
    Play(const Play&) = delete;
    ~Play() {
        for (auto& exception : Log::exceptions) ADD_FAILURE() << exception;
        Scenes::Close();
        Screen::Close();
        Tasks::useThreads = true;
        Clock::DriveByHand(false);
    }

    // Keys by their SDL names; pixels count from the window's top left.
    Play& Key(const std::string& name) { return Do("key " + name); }
    Play& Hold(const std::string& name, double seconds) { return Do("hold " + name + " " + std::to_string(seconds)); }
    Play& Touch(int x, int y) { return Do("touch " + std::to_string(x) + " " + std::to_string(y)); }
    Play& Drag(int x1, int y1, int x2, int y2, double seconds) {
        return Do("drag " + std::to_string(x1) + " " + std::to_string(y1) + " " + std::to_string(x2) + " " + std::to_string(y2) + " " +
                  std::to_string(seconds));
    }
    Play& Wait(double seconds) { return Do("wait " + std::to_string(seconds)); }
    Play& Shot(const std::string& file) { return Do("shot " + file); }

    // Waits for something that must come within so many seconds.
    Play& Until(const std::function<bool()>& condition, double seconds = 10) {
        for (const double end = Clock::unscaledTime + seconds; !condition() && Clock::unscaledTime < end;) Wait(0);
        EXPECT_TRUE(condition()) << "not within " << seconds << " s";
        return *this;
    }

    // Touches a button that can be pressed now. The second touch of a pair finds whatever is there by then.
    Play& PressTwice(const std::string& button) { return Press(button, 2); }
    Play& Press(const std::string& button, int times = 1) {
        const nlohmann::json buttons = State()["buttons"];
        for (auto& known : buttons) {
            if (known["name"] != button) continue;
            while (times-- > 0) Touch(known["x"], known["y"]);
            return *this;
        }
        ADD_FAILURE() << "no button " << button << " among " << buttons;
        return *this;
    }

    bool Shows(std::string_view button) const {
        return std::ranges::any_of(State()["buttons"], [&](auto& known) { return known["name"] == button; });
    }

    nlohmann::json State() const { return nlohmann::json::parse(Script::Do("state")); }

private:
    Play& Do(const std::string& command) {
        EXPECT_EQ(Script::Do(command), "ok") << command;
        Places::Look();
        return *this;
    }
};
