#include "devtools/BlessingCheatConsole.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "data/AlterTypes.h"
#include "engine/Device.h"
#include "engine/Script.h"
#include "ui/BlessingText.h"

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
    constexpr std::array passTime{"key", "hold", "press", "release", "touch", "drag", "finger", "type", "wait"};
    return Script::Knows(word) && std::ranges::count(passTime, word) == 0;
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

// What scripts get as JSON: the lines of a dump, and of a report what it found.
static std::string InWords(const std::string& answer) {
    const nlohmann::json said = nlohmann::json::parse(answer, nullptr, false);
    std::vector<std::string> parts;
    if (said.is_array()) {
        parts = said;
        std::erase_if(parts, [](auto& line) { return line.find_first_not_of("= ") == line.npos; });
    } else if (said.is_object() && said.contains("BudgetViolations")) {
        parts = said["BudgetViolations"];
        for (const char* name : {"FrameP95Milliseconds", "MeanFrameP95Milliseconds"})
            if (said.contains(name)) parts.insert(parts.begin(), fmt::format("{} {:.1f}", name, said[name].get<double>()));
    }
    if (!parts.empty()) return fmt::format("{}", fmt::join(parts, "  "));
    if (answer.size() <= longestAnswer) return answer;
    Device::Clipboard(answer);
    return answer.substr(0, longestAnswer) + " ... (all of it is on the clipboard)";
}

void BlessingCheatConsole::Do(const std::string& typed) {
    const auto found = Blessings(typed);
    line->Focus(true);
    if (typed.empty() || (!IsCommand(typed) && found.empty())) return answer->Set(typed.empty() ? "" : "nothing here is called so");
    const std::string command = IsCommand(typed) ? typed : "offer " + found.front();
    line->Set("");
    answer->Set(command + ": " + InWords(Script::Do(command)));
}
