#pragma once

#include "engine/Event.h"
#include "engine/ui/Canvas.h"

class DeferredAppServiceBehaviour;

// Signs the player in to the games service, beside the splash and without holding it up: the wait for a network and the
// sign-in itself go on behind the game.
class SplashInitializer : public Component {
public:
    void OnEnabled() override;
    void OnFirstFrame() override { Start(BootstrapRoutine()); }
    void OnDisabled() override;

    Event<> onInitialized;

    FIELD(Ref<Text>, statusText, nullptr);  // optional
    FIELD(float, networkTimeout, 8);        // s
    FIELD(float, socialTimeout, 8);
    bool socialAuthenticated = false;

private:
    Routine BootstrapRoutine();
    Routine NetworkGate(float timeout);
    Routine SignIn();
    Routine WaitForSocialAuth(float timeout);
    bool TryScheduleDeferredInitialization(Ref<DeferredAppServiceBehaviour> deferredServices);
    void RequestSocialLogin(bool interactive);
    void OnSocialAuthenticated();
    void HandlePlatformUserIdChanged(const std::string& previousUserId, const std::string& currentUserId);
    void LogStatus(const char* message);
};
