#pragma once

#include "services/PlatformSocial.h"

// What screens ask of the cloud save.
// STAND-IN: has no more than others call so far.
class CloudSaveUiHelper {
public:
    static bool IsSocialSignedIn() { return PlatformSocial::IsAuthenticated(); }
    static void NotifySocialSignInReady();  // tells the scene's managers that a player signed in
};
