#include "engine/platform/PlatformService.h"

#include "engine/Engine.h"
#include "engine/platform/Platform.h"

namespace {

struct Held {
    Task<> answer;  // none: it gets lost
};
std::map<std::string, Held> held;  // by service and operation
TaskSource<> never;

const AtStart reset(AtStart::ResetStatics, [] { held.clear(), never = {}; });

std::string KeyOf(CheckedName operation) { return std::string(operation.type) + "." + operation.text; }

const Held* Find(CheckedName operation) {
    auto found = held.find(KeyOf(operation));
    return found == held.end() ? nullptr : &found->second;
}

}  // namespace

Task<> PlatformService::Reply(const char* operation) {
    co_await NextTurn;
    if (const Held* found = Find({operation, name}); found && found->answer) {
        Task<> released = found->answer;
        co_await released;
    }
    if (!Platform::isOnline) throw Error("no network");
}

Task<> PlatformService::Sent(const char* operation) {
    if (const Held* found = Find({operation, name}); found && !found->answer) {
        Task<> silence = never.task;
        co_await silence;
    }
}

TaskSource<> Replies::Hold(CheckedName operation) {
    TaskSource<> source(operation.text);
    held[KeyOf(operation)] = {source.task};
    return source;
}

void Replies::Lose(CheckedName operation) { held[KeyOf(operation)] = {}; }
void Replies::Free(CheckedName operation) { held.erase(KeyOf(operation)); }
