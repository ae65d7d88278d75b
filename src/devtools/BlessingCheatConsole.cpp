#include "devtools/BlessingCheatConsole.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "data/BlessingText.h"
#include "engine/Script.h"

COMPONENT(BlessingCheatConsole);

constexpr std::size_t longestAnswer = 280;  // letters, what the panel has room for

void BlessingCheatConsole::OnCreated() {
    line->Changed.Add(this, &BlessingCheatConsole::Find);
    line->Submitted.Add(this, &BlessingCheatConsole::Do);
}

void BlessingCheatConsole::OnEnabled() {
    line->Set("");
    Find("");
    line->Focus(true);
}

static bool IsCommand(const std::string& typed) {
    const std::string word = typed.substr(0, typed.find(' '));
    return std::ranges::count(std::array{"bless", "offer", "enter", "fell", "record", "repeat", "report", "checkpoint", "state"}, word) > 0;
}

static std::string Lower(std::string text) {
    for (char& letter : text) letter = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
    return text;
}

static std::vector<std::string> Blessings(const std::string& typed) {
    std::vector<std::string> found;
    for (AlterType kind : Kinds<AlterType>()) {
        const std::string name(Name(kind));
        if (Lower(name + "\n" + BlessingName(kind)).find(Lower(typed)) != std::string::npos) found.push_back(name);
    }
    std::ranges::sort(found, {}, [](auto& name) { return std::pair(name.size(), name); });  // the one that is typed whole comes first
    return found;
}

void BlessingCheatConsole::Find(const std::string& typed) {
    if (!IsCommand(typed)) answer->Set(fmt::format("{}", fmt::join(Blessings(typed), "  ")).substr(0, longestAnswer));
}

void BlessingCheatConsole::Do(const std::string& typed) {
    std::string command = typed;
    if (!IsCommand(typed)) {
        const auto found = Blessings(typed);
        if (typed.empty() || found.empty()) return;
        command = "offer " + found.front();
    }
    answer->Set((command + ": " + Script::Do(command)).substr(0, longestAnswer));
    line->Focus(true);
}
