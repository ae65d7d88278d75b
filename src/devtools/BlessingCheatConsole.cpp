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
    return std::ranges::count(std::array{"bless", "offer", "perfect", "enter", "fell", "record", "repeat", "report", "checkpoint", "state"}, word) > 0;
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
    const auto found = Blessings(typed);
    line->Focus(true);
    if (typed.empty() || (!IsCommand(typed) && found.empty())) return answer->Set(typed.empty() ? "" : "nothing here is called so");
    const std::string command = IsCommand(typed) ? typed : "offer " + found.front();
    line->Set("");
    answer->Set((command + ": " + Script::Do(command)).substr(0, longestAnswer));
}
