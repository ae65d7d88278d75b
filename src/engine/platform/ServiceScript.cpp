#include <map>
#include <nlohmann/json.hpp>

#include "engine/Engine.h"
#include "engine/Script.h"
#include "engine/platform/Platform.h"

// What a bad day does to the services, for scripts.
namespace {

const CheckedName operations[] = {
    NAME_OF(CloudService, Prepare), NAME_OF(CloudService, SignIn), NAME_OF(CloudService, Read), NAME_OF(CloudService, Transaction),
    NAME_OF(GamesService, SignIn), NAME_OF(GamesService, SignInSilently), NAME_OF(GamesService, ServerAccessCode),
    NAME_OF(GamesService, LoadAchievements), NAME_OF(GamesService, ReportAchievement), NAME_OF(GamesService, ReportScore),
    NAME_OF(ConfigurationService, SetDefaults), NAME_OF(ConfigurationService, Fetch), NAME_OF(ConfigurationService, Activate),
    NAME_OF(ReviewService, Request), NAME_OF(ReviewService, Launch), NAME_OF(TimeService, Ask),
};

std::map<const CheckedName*, TaskSource<>> delayed;
const AtStart reset(AtStart::ResetStatics, [] { delayed.clear(); });

void Free(const CheckedName& operation) {
    Replies::Free(operation);
    if (auto found = delayed.extract(&operation)) found.mapped().Complete();
}

// By its name alone, or as in "CloudService.SignIn".
std::string ForEach(const std::string& name, void (*action)(const CheckedName& operation)) {
    bool isKnown = false;
    for (const CheckedName& operation : operations) {
        if (name != operation.text && name != std::string(operation.type) + "." + operation.text) continue;
        Free(operation);
        action(operation);
        isKnown = true;
    }
    if (!isKnown) throw FormatError("no service has the operation " + name);
    return "ok";
}

const ScriptCommand commands[] = {
    {"delay NAME", [](auto& name, auto) { return ForEach(name, [](auto& operation) { delayed[&operation] = Replies::Hold(operation); }); }},
    {"fail NAME", [](auto& name, auto) {
         return ForEach(name, [](auto& operation) {
             TaskSource<> answer = Replies::Hold(operation);
             answer.Fail(Error("no answer"));
             answer.task.Failure();  // meant, even if nobody asks
         });
     }},
    {"lose NAME", [](auto& name, auto) { return ForEach(name, [](auto& operation) { Replies::Lose(operation); }); }},
    {"free NAME", [](auto& name, auto) { return ForEach(name, [](auto&) {}); }},
    {"online N", [](auto&, auto n) { return Platform::isOnline = n[0] != 0, std::string("ok"); }},
    {"player NAME", [](auto& name, auto) {
         GamesService::localPlayer = name;
         if (Platform::games && Platform::isOnline) Platform::games->SignIn().Forget();
         return std::string("ok");
     }},
    {"signout", [](auto&, auto) { return GamesService::localPlayer.clear(), std::string("ok"); }},
};

const ScriptState player([](nlohmann::json& state) { state["cloud"]["player"] = Platform::games ? Platform::games->PlayerName() : ""; });

}  // namespace
