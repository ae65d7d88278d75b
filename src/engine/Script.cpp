#include "engine/Script.h"

#include <SDL_keyboard.h>

#include <iostream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Sound.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

namespace {

constexpr double frame = 1 / 60.0;  // s
constexpr double patience = 10;     // s, with what comes too early

std::vector<std::string> wrongCommands;

std::vector<std::pair<const char*, ScriptCommand::Run>>& Commands() {  // by their forms
    static std::vector<std::pair<const char*, ScriptCommand::Run>> commands;
    return commands;
}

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

std::string Finger(float number, Input::Phase phase, Vec2 pixel) {
    Input::Finger(static_cast<int>(number), phase, {pixel.x, static_cast<float>(Screen::Height()) - pixel.y});
    Pass(frame);
    return "ok";
}

std::string Lift(float number) {
    for (auto& touch : Input::Touches())
        if (touch.finger == static_cast<int>(number) && touch.IsHeld()) return Finger(number, Input::Phase::Ended, {touch.position.x, static_cast<float>(Screen::Height()) - touch.position.y});
    throw InvalidOperationError("this finger is not down");
}

std::string Drag(Vec2 from, Vec2 to, double seconds) {
    Finger(0, Input::Phase::Began, from);
    for (double passed = frame; passed < seconds; passed += frame)
        Finger(0, Input::Phase::Moved, Lerp(from, to, static_cast<float>(passed / seconds)));
    if (from != to) Finger(0, Input::Phase::Moved, to);
    return Finger(0, Input::Phase::Ended, to);
}

std::string State() {
    nlohmann::json state{{"scene", Scenes::Current().name}, {"time", Clock::time}, {"buttons", nlohmann::json::array()}};
    for (auto& [name, at, control] : Interface::Buttons())  // what can be touched now, and where
        state["buttons"].push_back({{"name", name}, {"x", std::round(at.x)}, {"y", std::round(static_cast<float>(Screen::Height()) - at.y)}});
    for (auto add : States()) add(state);
    return state.dump();
}

const ScriptCommand commands[] = {
    {"key NAME", [](auto& name, auto) { return Hold(name, 0), std::string("ok"); }},
    {"hold NAME SECONDS", [](auto& name, auto n) { return Hold(name, n[0]), std::string("ok"); }},
    {"press NAME", [](auto& name, auto) { return Press(name, true), std::string("ok"); }},
    {"release NAME", [](auto& name, auto) { return Press(name, false), std::string("ok"); }},
    {"touch X Y", [](auto&, auto n) { return Drag({n[0], n[1]}, {n[0], n[1]}, 0); }},
    {"drag X1 Y1 X2 Y2 SECONDS", [](auto&, auto n) { return Drag({n[0], n[1]}, {n[2], n[3]}, n[4]); }},
    {"finger N down X Y", [](auto&, auto n) { return Finger(n[0], Input::Phase::Began, {n[1], n[2]}); }},
    {"finger N move X Y", [](auto&, auto n) { return Finger(n[0], Input::Phase::Moved, {n[1], n[2]}); }},
    {"finger N up", [](auto&, auto n) { return Lift(n[0]); }},
    {"type TEXT", [](auto& text, auto) {
         if (!InputField::HasFocus()) throw InvalidOperationError("no field has the focus");
         return Input::Text(text), Pass(frame), std::string("ok");
     }},
    {"wait SECONDS", [](auto&, auto n) { return Pass(n[0]), std::string("ok"); }},
    {"shot FILE", [](auto& file, auto) {
         if (!Screen::Save(file)) throw Error("can't write " + file);
         return std::string("ok");
     }},
    {"state", [](auto&, auto) { return State(); }},
    {"heard", [](auto&, auto) { return nlohmann::json(SoundDevice::TakeHeard()).dump(); }},
    {"quit", [](auto&, auto) { return Engine::Quit(), std::string("ok"); }},
};

std::vector<std::string> Words(const std::string& line) {
    std::istringstream text(line);
    return {std::istream_iterator<std::string>(text), {}};
}

bool IsTaken(const std::string& word) { return std::isupper(static_cast<unsigned char>(word[0])); }

std::string Perform(const std::string& line) {
    const auto words = Words(line);
    if (words.empty()) throw FormatError("no command");
    if (Engine::IsQuitting()) throw InvalidOperationError("the game has ended");
    std::string expected;
    for (auto& [formText, run] : Commands()) {
        const auto form = Words(formText);
        if (form[0] != words[0]) continue;
        std::string text;
        std::vector<float> numbers;
        const bool takesRest = form.back() == "TEXT";
        bool fits = words.size() == form.size() || (takesRest && words.size() > form.size());
        for (std::size_t i = 1; i < form.size() && fits; ++i) {
            if (!IsTaken(form[i])) {
                fits = words[i] == form[i];
            } else if (form[i] == "TEXT") {
                text = line.substr(line.find(words[i], line.find(words[0]) + words[0].size()));
            } else if (form[i] == "NAME" || form[i] == "FILE") {
                text = words[i];
            } else {
                float& number = numbers.emplace_back();
                const char* end = words[i].data() + words[i].size();
                fits = std::from_chars(words[i].data(), end, number).ptr == end && number >= 0 && std::isfinite(number);
            }
        }
        if (fits) return run(text, numbers);
        expected += (expected.empty() ? "expected " : " or ") + std::string(formText);
    }
    throw FormatError(expected.empty() ? "no such command: " + words[0] : expected);
}

}  // namespace

ScriptCommand::ScriptCommand(const char* form, Run run) { Commands().push_back({form, run}); }

ScriptState::ScriptState(void (*add)(nlohmann::json& state)) { States().push_back(add); }

std::string Script::Do(const std::string& command) { return Do(command, 0); }

bool Script::Knows(const std::string& word) {
    return std::ranges::any_of(Commands(), [&](auto& command) { return Words(command.first)[0] == word; });
}

std::string Script::Do(const std::string& command, double patienceLeft) {
    for (const double end = Clock::unscaledTime + patienceLeft;; Pass(frame)) {
        try {
            return Perform(command);
        } catch (const std::exception& error) {
            if (dynamic_cast<const TooEarlyError*>(&error) && Clock::unscaledTime < end) continue;
            wrongCommands.push_back(command + ": " + error.what());
            return std::string("error: ") + error.what();
        }
    }
}

void Script::Run(std::istream& lines, std::ostream& answers) {
    for (std::string line; !Engine::IsQuitting() && std::getline(lines, line);)
        if (!Words(line).empty() && line[0] != '#') answers << Do(line, patience) << std::endl;
}

bool Script::WentWell() {
    for (auto& exception : Log::exceptions) Log::Error(exception);
    for (auto& command : wrongCommands) Log::Error(command);
    return Log::exceptions.empty() && wrongCommands.empty();
}
