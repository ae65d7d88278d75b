#include "devtools/CheatManager.h"

#include "data/AlterTypes.h"
#include "devtools/BlessingCheatConsole.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Script.h"
#include "meta/PlayerSelect.h"
#include "ui/UIManager.h"

COMPONENT(CheatManager);
COMPONENT(DevGuard);

void DevGuard::OnCreated() { if (!Device::facts.isDevelopment) ThisObject().Destroy(); }

void CheatManager::OnTick() {
    if (!Input::WasPressed("F12")) return;
    auto& console = services.Ui->Get<BlessingCheatConsole>();
    IsShown(&console.ThisObject()) ? console.Close() : console.Open();
}

static const ScriptCommand commands[] = {
    {"offer NAME", [](auto& name, auto) {
         const auto kind = Parse<AlterType>(name);
         if (!kind || *kind == AlterType::Total) throw FormatError("no blessing is called " + name);
         if (!services.Cheats) throw TooEarlyError("nobody can cheat here yet");
         services.Cheats->AlterCheat(*kind);
         return std::string("ok");
     }},
    {"perfect NAME", [](auto& name, auto) {
         const auto hero = Parse<PlayerType>(name);
         if (!hero || *hero == PlayerType::Total) throw FormatError("no hero is called " + name);
         if (!services.Cheats) throw TooEarlyError("nobody can cheat here yet");
         services.PlayerSelection->tempSelectPlayerType = *hero;
         services.PlayerSelection->PlusLevelCheat();
         return std::string("ok");
     }},
};
