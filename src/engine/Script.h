#pragma once

#include <iosfwd>
#include <nlohmann/json_fwd.hpp>
#include <span>
#include <string>

#include "engine/Error.h"

// Plays the game by commands, on a clock driven by hand and through the devices that a person uses. Seconds are
// unscaled, and pixels count from the window's top left.
//
//     key Up                 hold W 1.5                    wait 2
//     press W                release W                     what lies between is played with the key down
//     touch 270 700          drag 270 700 270 500 0.1
//     finger 2 down 188 823  finger 2 move 188 700         finger 2 up         as many as there are thumbs
//     type GIFT24            into the field that has the focus
//     shot picture.png       state                         heard               the sounds since it was asked last
//     quit
class Script {
public:
    // Does a command and then answers "ok", the JSON of `state`, or "error: " and why.
    static std::string Do(const std::string& command);
    static bool Knows(const std::string& word);  // as the first one of a command

    // Answers each line as it comes, until `quit` or the end. Empty lines and those with # are skipped. What comes too early
    // waits some seconds for the game.
    static void Run(std::istream& commands, std::ostream& answers);

    // Whether no command was wrong and no exception was logged. The log gets to know those that were.
    static bool WentWell();

private:
    static std::string Do(const std::string& command, double patienceLeft);  // s
};

// What a command throws while the game still opens, or a door.
struct TooEarlyError : InvalidOperationError { using InvalidOperationError::InvalidOperationError; };

// A command. In its form, words in capitals are what it takes: a NAME or FILE is a word, a TEXT the rest of the line, all else a number.
//
//     static const ScriptCommand water("water NAME LITRES", [](auto& name, auto n) { return Plant(name).Water(n[0]), std::string("ok"); });
struct ScriptCommand {
    using Run = std::string (*)(const std::string& text, std::span<const float> numbers);
    ScriptCommand(const char* form, Run run);
};

// What a layer of the game tells of itself in `state`:
//
//     static const ScriptState plants([](nlohmann::json& state) { state["plants"] = Objects::All<Plant>().size(); });
struct ScriptState {
    explicit ScriptState(void (*add)(nlohmann::json& state));
};
