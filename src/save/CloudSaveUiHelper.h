#pragma once

#include "platform/PlatformSocial.h"

class Popup;
class UserDataManager;

// What screens and the cloud save ask before they touch the cloud, and what both do when a player signs in.
class CloudSaveUiHelper {
public:
    static bool IsSocialSignedIn() { return PlatformSocial::IsAuthenticated(); }
    static bool IsCloudSaveLoadAllowed();                               // only in the camp, where no run can be lost
    static std::string GetPreviewStatusText(const UserDataManager& saves);  // a text's id: why it shows no save

    // Asks the player to sign in. If that fails, he is told so, unless he has left the window.
    static void ConnectGamesService(Popup& window, std::function<void()> onSignedIn = [] {});
    static void NotifySocialSignInReady();                              // tells the scene's managers that a player signed in
};
