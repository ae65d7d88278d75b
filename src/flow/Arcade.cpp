#include "flow/Arcade.h"

#include "flow/ArcadeManager.h"

COMPONENT(Arcade);

void Arcade::ArcadeMachineCheck() {
    isPowerOn = 1;
    arcadeObjects.at(0)->SetActive(false);
    arcadeObjects.at(1)->SetActive(true);
}

// STAND-IN: in the machine's panel the player chooses among them.
void Arcade::Open() {
    for (ArcadeMode mode : Kinds<ArcadeMode>())
        if (ArcadeManager::arcadeUnlock[mode] == 1) return services.Arcade->EnterMode(mode);
}
