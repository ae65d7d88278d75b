#include "save/EconomyInstallState.h"

#include "engine/NewId.h"
#include "services/PlatformSocial.h"

std::string EconomyInstallState::CurrentScope() {
    if (const std::string id = PlatformSocial::UserId(); !id.empty()) return "account:" + id;
    if (guestId->empty()) guestId = NewId();
    return "guest:" + guestId();
}

// STAND-IN: nobody's progress is told from another's.
bool EconomyInstallState::IsScopeInstalled(std::string_view) { return true; }
bool EconomyInstallState::IsReady() { return true; }
