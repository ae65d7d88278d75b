#include "engine/AnimatorController.h"

#include <filesystem>

#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Log.h"

namespace {

using Controller = AnimatorController;

struct Source {
    std::string file;
    Value value;
};
std::map<std::string, Source, std::less<>> sources;
std::map<std::string, std::unique_ptr<Controller>, std::less<>> built;
std::vector<std::string> problems;
bool isRead = false;

void ReadAll() {
    if (isRead) return;
    std::vector<std::string> files;
    for (auto& file : std::filesystem::directory_iterator(ContentPath("animators")))
        if (file.path().extension() == ".xml") files.push_back(file.path().filename());
    std::ranges::sort(files);
    for (const std::string& file : files) Controller::Read("animators/" + file, ReadContent("animators/" + file));
    isRead = true;
}

std::string TextOf(const Value& value, std::string_view attribute) {
    const Value* part = value.Part(attribute);
    return part ? part->text : "";
}

int ParameterNamed(Controller& controller, const std::string& name, Controller::Parameter::Kind kind, float initial = 0) {
    if (name.empty()) return -1;
    if (int known = controller.ParameterOf(name); known >= 0) return known;
    controller.parameters.push_back({name, kind, initial});
    return static_cast<int>(controller.parameters.size()) - 1;
}

// One with a number to begin with is a number, else it is a bool.
void ReadParameter(Loading& loading, const Value& value, Controller& controller) {
    using enum Controller::Parameter::Kind;
    const Value* given = value.Part("initial");
    float initial = given && given->text == "true";
    const bool isBool = !given || given->text == "true" || given->text == "false";
    if (!isBool) Read(loading, *given, initial);
    ParameterNamed(controller, TextOf(value, "name"), isBool ? Bool : Number, initial);
}

Controller::Key ReadPose(Loading& loading, const Value& value, const Controller& controller) {
    using enum Controller::Channel;
    static const std::map<std::string_view, Controller::Channel> channels{
        {"x", X}, {"y", Y}, {"width", Width}, {"height", Height}, {"lean", Lean}, {"lunge", Lunge}, {"flash", Flash}, {"shake", Shake},
        {"spin", Spin}, {"smear", Smear}, {"ghosts", Ghosts}};
    Controller::Key key;
    key.values.resize(Controller::PartChannel(controller.parts.size()));
    auto& values = key.values;
    for (const Value& part : value.parts) {
        float number = 0;
        if (part.name == "at") Read(loading, part, key.at);
        else if (part.name == "ease") Read(loading, part, key.ease);
        else if (part.name == "sprite") key.sprite = part.text;
        else if (part.name == "tint") {
            Color tint;
            Read(loading, part, tint);
            values[Red] = tint.r - 1, values[Green] = tint.g - 1, values[Blue] = tint.b - 1;
        } else {
            auto own = std::ranges::find(controller.parts, part.name);
            if (own != controller.parts.end()) {  // its turn, and how far it is moved and grown
                auto first = values.begin() + static_cast<std::ptrdiff_t>(Controller::PartChannel(own - controller.parts.begin()));
                const auto words = Words(part);
                if (words.size() > Controller::Movements) loading.Problem(part, part.name + " has a turn, x, y and a size");
                else for (const Value& word : words) Read(loading, word, *first++);
                continue;
            }
            Read(loading, part, number);
            if (auto channel = channels.find(part.name); channel != channels.end()) values[channel->second] += number;
            else if (part.name == "squash") values[Width] += number, values[Height] -= number;
            else if (part.name == "alpha") values[Alpha] = number - 1;
            else if (part.name == "look" && !controller.look.empty()) values[Look] = number;
            else loading.Problem(part, "a pose knows no " + part.name + ", and the animator names no such part");
        }
    }
    if (!key.sprite.empty() && key.sprite[0] != '*' && !Sprite::Exists(key.sprite)) loading.Problem(value, "no sprite " + key.sprite);
    return key;
}

Controller::Cue ReadCue(Loading& loading, const Value& value) {
    Controller::Cue cue;
    for (const Value& part : value.parts) {
        if (part.name == "at") Read(loading, part, cue.at);
        else if (part.name == "call") cue.call = part.text;
        else if (part.name == "with") cue.argument = part;
        else loading.Problem(part, value.name + " has no field " + part.name);
    }
    if (cue.call.empty()) loading.Problem(value, value.name + " calls nothing");
    return cue;
}

// What is written comes in place of what the base says; so do poses and events, each as a whole.
void ReadState(Loading& loading, const Value& value, Controller& controller, Controller::State& state) {
    using enum Controller::Parameter::Kind;
    bool hasPoses = false, hasEvents = false, hasExits = false;
    float weight = 1;
    std::string when = state.when < 0 ? state.name : controller.parameters[state.when].name;
    auto kind = Bool;
    for (const Value& part : value.parts) {
        if (part.name == "name") continue;
        else if (part.name == "weight") Read(loading, part, weight);
        else if (part.name == "seconds") Read(loading, part, state.seconds);
        else if (part.name == "blend") Read(loading, part, state.blend);
        else if (part.name == "loop") Read(loading, part, state.loop), state.hold &= !state.loop;  // one or the other, whatever the base does
        else if (part.name == "hold") Read(loading, part, state.hold), state.loop &= !state.hold;
        else if (part.name == "next") state.next = part.text;
        else if (part.name == "when") when = part.text;
        else if (part.name == "trigger") when = part.text, kind = Trigger;
        else if (part.name == "speed") state.speed = ParameterNamed(controller, part.text, Number, 1);
        else if (part.name == "pose") {
            if (!std::exchange(hasPoses, true)) state.keys.clear();
            state.keys.push_back(ReadPose(loading, part, controller));
        } else if (part.name == "event") {
            if (!std::exchange(hasEvents, true)) state.events.clear();
            state.events.push_back(ReadCue(loading, part));
        } else if (part.name == "exit") {
            if (!std::exchange(hasExits, true)) state.exits.clear();
            state.exits.push_back(ReadCue(loading, part));
        } else if (part.name == "pick") {
            state.pickBy = ParameterNamed(controller, TextOf(part, "by"), Number);
            if (auto sprites = part.Part("sprites")) ::Read(loading, *sprites, state.pickSprites);
            if (auto tints = part.Part("tints")) ::Read(loading, *tints, state.pickTints);
        } else {
            loading.Problem(part, "a state has no field " + part.name);
        }
    }
    state.when = ParameterNamed(controller, when, kind);
    for (auto& key : state.keys)  // how far it moves, not how it is coloured
        for (std::size_t i = 0; i < key.values.size(); ++i)
            if (i < Controller::Flash || i == Controller::Shake || i >= Controller::FirstPart) key.values[i] *= weight;
    auto isLater = [](auto& a, auto& b) { return a.at < b.at; };
    if (!std::ranges::is_sorted(state.keys, isLater) || !std::ranges::is_sorted(state.events, isLater))
        loading.Problem(value, "poses and events stand in the order of their times");
    if (state.seconds <= 0 && state.loop) loading.Problem(value, "a loop needs its seconds");
}

const Controller* Build(std::string_view name, std::vector<std::string_view>& heirs) {
    if (auto known = built.find(name); known != built.end()) return known->second.get();
    auto source = sources.find(name);
    if (source == sources.end()) return nullptr;
    const auto& [file, value] = source->second;
    Loading loading{.file = "content/" + file, .objects = {}, .problems = {}};

    auto controller = std::make_unique<Controller>();
    std::vector<Value> written;  // of further bases only what they write themselves
    auto write = [&](const Value& source) { written.insert(written.end(), source.parts.begin(), source.parts.end()); };
    if (const Value* bases = value.Part("base")) {
        heirs.push_back(name);
        const auto names = Words(*bases);
        for (const Value& base : names) {
            const bool isOwnHeir = std::ranges::find(heirs, base.text) != heirs.end();
            auto found = isOwnHeir ? nullptr : Build(base.text, heirs);
            if (!found) loading.Problem(value, "no animator " + base.text + " to be based on");
            else if (&base == &names.front()) *controller = *found;
            else write(sources.find(base.text)->second.value);
        }
        heirs.pop_back();
    }
    controller->name = name;
    std::size_t rank = 0;
    auto& parts = controller->parts;
    write(value);
    for (const Value& part : written) {
        if (part.name == "name") rank = std::min<std::size_t>(controller->states.size(), 1);  // a further base begins, or what it writes itself
        else if (part.name == "base") continue;
        else if (part.name == "sprite") controller->sprite = part.text;
        else if (part.name == "look") controller->look = part.text;
        else if (part.name == "trace") ::Read(loading, part, controller->trace);
        else if (part.name == "parts") {
            for (const Value& word : Words(part))
                if (std::ranges::find(parts, word.text) == parts.end()) parts.push_back(word.text);
            for (auto& state : controller->states)
                for (auto& key : state.keys) key.values.resize(Controller::PartChannel(parts.size()));
        } else if (part.name == "facing") {
            controller->facing = ParameterNamed(*controller, TextOf(part, "by"), Controller::Parameter::Number);
            controller->ways.clear();
            if (const Value* ways = part.Part("ways")) for (const Value& way : Names(*ways)) ::Read(loading, way, controller->ways.emplace_back());
            else loading.Problem(part, "facing needs its ways");
        } else if (part.name == "parameter") {
            ReadParameter(loading, part, *controller);
        } else if (part.name == "state" || part.name == "reaction") {
            auto& states = part.name == "state" ? controller->states : controller->reactions;
            const std::string stateName = TextOf(part, "name");
            auto known = std::ranges::find(states, stateName, &Controller::State::name);
            if (known == states.end()) {
                known = states.emplace(part.name == "state" ? states.begin() + static_cast<std::ptrdiff_t>(rank) : states.end());
                known->name = stateName;
            }
            if (part.name == "state") rank = static_cast<std::size_t>(known - states.begin()) + 1;
            ReadState(loading, part, *controller, *known);
        } else {
            loading.Problem(part, "an animator has no field " + part.name);
        }
    }
    for (auto& state : controller->states)
        for (auto& key : state.keys)
            if (key.values[Controller::Smear] > 0 || key.values[Controller::Ghosts] > 0) controller->leavesTraces = true;
    for (auto& state : controller->states)
        if (!state.next.empty() && controller->StateOf(state.next) < 0) loading.Problem(value, state.name + " leads to no state: " + state.next);
    if (controller->states.empty()) {
        loading.Problem(value, "an animator without states");
        controller->states.emplace_back().hold = true;
    }
    if (!controller->sprite.empty() && !Sprite::Exists(controller->sprite)) loading.Problem(value, "no sprite " + controller->sprite);
    for (const std::string& problem : loading.problems) Log::Error(problem);
    problems.insert(problems.end(), loading.problems.begin(), loading.problems.end());
    return (built[std::string(name)] = std::move(controller)).get();
}

template <class List>
int IndexOf(const List& list, std::string_view name) {
    auto found = std::ranges::find(list, name, &List::value_type::name);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}  // namespace

const AnimatorController* AnimatorController::Find(std::string_view name) {
    ReadAll();
    std::vector<std::string_view> heirs;
    return Build(name, heirs);
}

int AnimatorController::StateOf(std::string_view state) const { return IndexOf(states, state); }
int AnimatorController::ReactionOf(std::string_view reaction) const { return IndexOf(reactions, reaction); }
int AnimatorController::ParameterOf(std::string_view parameter) const { return IndexOf(parameters, parameter); }

void AnimatorController::Read(const std::string& file, const std::string& text) {
    Loading loading{.file = "content/" + file, .objects = {}, .problems = {}};
    for (Value& value : ReadXml(loading, text).parts) {
        const std::string name = TextOf(value, "name");
        if (value.name != "animator" || name.empty()) loading.Problem(value, "expected <animator name=\"...\">");
        else if (!isRead && sources.contains(name)) loading.Problem(value, "another animator " + name + " stands in " + sources[name].file);
        else sources[name] = {file, std::move(value)};
    }
    for (const std::string& problem : loading.problems) Log::Error(problem);  // else only those who use it complain
    problems.insert(problems.end(), loading.problems.begin(), loading.problems.end());
}

std::vector<std::string> AnimatorController::Problems() {
    ReadAll();
    for (auto& [name, source] : sources) Find(name);
    std::vector<std::string> all = problems;
    for (auto& [name, controller] : built)
        for (auto& state : controller->states)
            for (auto* cues : {&state.events, &state.exits})
                for (auto& cue : *cues)
                    if (!ComponentClass::IsOperation(cue.call))
                        all.push_back("content/" + sources[name].file + ": " + name + ", " + state.name + ": no class has an operation " + cue.call);
    return all;
}

const AnimatorController::Key& AnimatorController::State::Sample(float time, Values& shown) const {
    static const Key drawn;
    auto after = std::ranges::upper_bound(keys, time, {}, &Key::at);
    const Key& from = after == keys.begin() ? drawn : after[-1];
    const Key& to = after == keys.end() ? from : *after;
    const float part = &from == &to ? 1 : Eased(to.ease, (time - from.at) / (to.at - from.at));
    for (std::size_t i = 0; i < shown.size(); ++i)
        shown[i] = Lerp(i < from.values.size() ? from.values[i] : 0, i < to.values.size() ? to.values[i] : 0, part);
    return from;
}
