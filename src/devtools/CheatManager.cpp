#include "devtools/CheatManager.h"

#include "devtools/BlessingCheatConsole.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Script.h"
#include "ui/UIManager.h"

COMPONENT(CheatManager);

void CheatManager::OnTick() {
    if (!Device::facts.isDevelopment || !Input::WasPressed("F12")) return;
    auto& console = services.Ui->Get<BlessingCheatConsole>();
    IsShown(&console.ThisObject()) ? console.Close() : console.Open();
}

static const ScriptCommand offer("offer NAME", [](auto& name, auto) {
    const auto kind = Parse<AlterType>(name);
    if (!kind || *kind == AlterType::Total) throw FormatError("no blessing is called " + name);
    if (!Device::facts.isDevelopment || !services.Cheats) throw InvalidOperationError("nobody can cheat here");
    services.Cheats->AlterCheat(*kind);
    return std::string("ok");
});
