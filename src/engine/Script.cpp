#include "engine/Script.h"

#include <SDL_keyboard.h>
#include <iostream>
#include <nlohmann/json.hpp>
#include <span>
#include <sstream>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

namespace {

constexpr double frame = 1 / 60.0;  // s

std::vector<std::string> wrongCommands;

std::vector<void (*)(nlohmann::json&)>& States() {
    static std::vector<void (*)(nlohmann::json&)> states;
    return states;
}

void Pass(double seconds) {
    const double end = Clock::unscaledTime + seconds - frame / 2;
    do Engine::Frame(frame);
    while (Clock::unscaledTime < end && !Engine::IsQuitting());
}

void Press(const std::string& key, bool isDown) {
    if (SDL_GetKeyFromName(key.c_str()) == SDLK_UNKNOWN) throw FormatError("no key has the name " + key);
    Input::Key(key, isDown);
}

void Hold(const std::string& key, double seconds) {
    Press(key, true);
    Pass(seconds);
    Press(key, false);
    Pass(frame);
}

void Drag(Vec2 from, Vec2 to, double seconds) {
    auto touch = [](Input::Phase phase, Vec2 pixel) {
        Input::Finger(0, phase, {pixel.x, static_cast<float>(Screen::Height()) - pixel.y});
        Pass(frame);
    };
    touch(Input::Phase::Began, from);
    for (double passed = frame; passed < seconds; passed += frame)
        touch(Input::Phase::Moved, Lerp(from, to, static_cast<float>(passed / seconds)));
    if (from != to) touch(Input::Phase::Moved, to);
    touch(Input::Phase::Ended, to);
}

std::string State() {
    nlohmann::json state{{"scene", Scenes::Current().name}, {"time", Clock::time}, {"buttons", nlohmann::json::array()}};
    for (auto& [name, at] : Interface::Buttons())  // what can be touched now, and where
        state["buttons"].push_back({{"name", name}, {"x", std::round(at.x)}, {"y", std::round(static_cast<float>(Screen::Height()) - at.y)}});
    for (auto add : States()) add(state);
    return state.dump();
}

// A command's form names what it takes: a NAME or FILE is text, all else a number.
struct Command {
    const char* form;
    std::string (*run)(const std::string& text, std::span<const float> numbers);
};
constexpr Command commands[] = {
    {"key NAME", [](auto& name, auto) { return Hold(name, 0), std::string("ok"); }},
    {"hold NAME SECONDS", [](auto& name, auto n) { return Hold(name, n[0]), std::string("ok"); }},
    {"press NAME", [](auto& name, auto) { return Press(name, true), std::string("ok"); }},
    {"release NAME", [](auto& name, auto) { return Press(name, false), std::string("ok"); }},
    {"touch X Y", [](auto&, auto n) { return Drag({n[0], n[1]}, {n[0], n[1]}, 0), std::string("ok"); }},
    {"drag X1 Y1 X2 Y2 SECONDS", [](auto&, auto n) { return Drag({n[0], n[1]}, {n[2], n[3]}, n[4]), std::string("ok"); }},
    {"wait SECONDS", [](auto&, auto n) { return Pass(n[0]), std::string("ok"); }},
    {"shot FILE", [](auto& file, auto) {
         if (!Screen::Save(file)) throw Error("can't write " + file);
         return std::string("ok");
     }},
    {"state", [](auto&, auto) { return State(); }},
    {"quit", [](auto&, auto) { return Engine::Quit(), std::string("ok"); }},
};

std::vector<std::string> Words(const std::string& line) {
    std::istringstream text(line);
    return {std::istream_iterator<std::string>(text), {}};
}

std::string Perform(const std::string& line) {
    const auto words = Words(line);
    if (words.empty()) throw FormatError("no command");
    if (Engine::IsQuitting()) throw InvalidOperationError("the game has ended");
    for (const auto& [formText, run] : commands) {
        const auto form = Words(formText);
        if (form[0] != words[0]) continue;
        std::string text;
        std::vector<float> numbers;
        bool fits = words.size() == form.size();
        for (std::size_t i = 1; i < form.size() && fits; ++i) {
            if (form[i] == "NAME" || form[i] == "FILE") {
                text = words[i];
                continue;
            }
            float& number = numbers.emplace_back();
            const char* end = words[i].data() + words[i].size();
            fits = std::from_chars(words[i].data(), end, number).ptr == end && number >= 0 && std::isfinite(number);
        }
        if (!fits) throw FormatError("expected " + std::string(formText));
        return run(text, numbers);
    }
    throw FormatError("no such command: " + words[0]);
}

}  // namespace

ScriptState::ScriptState(void (*add)(nlohmann::json& state)) { States().push_back(add); }

std::string Script::Do(const std::string& command) {
    try {
        return Perform(command);
    } catch (const std::exception& error) {
        wrongCommands.push_back(command + ": " + error.what());
        return std::string("error: ") + error.what();
    }
}

void Script::Run(std::istream& lines, std::ostream& answers) {
    for (std::string line; !Engine::IsQuitting() && std::getline(lines, line);)
        if (!Words(line).empty() && line[0] != '#') answers << Do(line) << std::endl;
}

bool Script::WentWell() {
    for (auto& exception : Log::exceptions) Log::Error(exception);
    for (auto& command : wrongCommands) Log::Error(command);
    return Log::exceptions.empty() && wrongCommands.empty();
}
