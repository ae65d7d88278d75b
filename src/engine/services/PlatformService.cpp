#include "engine/services/PlatformService.h"

#include "engine/Engine.h"

static std::map<std::string, Task<>, std::less<>> held;
static const AtStart reset(AtStart::ResetStatics, [] { held.clear(); });

Task<> PlatformService::Reply(const char* operation) {
    co_await NextTurn;
    if (auto found = held.find(operation); found != held.end()) {
        Task<> released = found->second;
        co_await released;
    }
}

TaskSource<> Replies::Hold(CheckedName operation) {
    TaskSource<> source(operation.text);
    held[operation.text] = source.task;
    return source;
}

void Replies::Free(CheckedName operation) { held.erase(operation.text); }
