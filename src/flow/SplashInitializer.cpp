#include "flow/SplashInitializer.h"

#include "engine/Clock.h"
#include "engine/platform/Platform.h"
#include "framework/CodeStyleGuide.h"
#include "framework/Logger.h"
#include "framework/PelkorBootstrap.h"
#include "platform/PlatformSocial.h"
#include "platform/ProgressionFunnel.h"
#include "save/CloudSaveUiHelper.h"

COMPONENT(SplashInitializer);

constexpr double askTime = 2;  // s, after which a player who isn't known is asked, once

void SplashInitializer::OnEnabled() {
    PlatformSocial::UserIdChanged.Remove(this, &SplashInitializer::HandlePlatformUserIdChanged);
    PlatformSocial::UserIdChanged.Add(this, &SplashInitializer::HandlePlatformUserIdChanged);
}

void SplashInitializer::OnDisabled() {
    PlatformSocial::UserIdChanged.Remove(this, &SplashInitializer::HandlePlatformUserIdChanged);
}

Routine SplashInitializer::BootstrapRoutine() {
    LogStatus("Network");
    auto bootstrap = PelkorBootstrap::CompatibilityCurrent();
    auto deferredServices = bootstrap ? bootstrap->DeferredServices() : nullptr;
    const bool isDeferred = TryScheduleDeferredInitialization(deferredServices);
    if (!isDeferred) {
        co_await NetworkGate(networkTimeout);
        LogStatus("Social");
        co_await WaitForSocialAuth(socialTimeout);
    }
    LogStatus("Complete");
    CodeStyleGuide::CodeQuality::SafeExecute([this] { onInitialized(); }, "SplashInitializer", "onInitialized");
    if (isDeferred) deferredServices->StartDeferredWork();
}

// This object may be gone when its turn comes.
bool SplashInitializer::TryScheduleDeferredInitialization(Ref<DeferredAppServiceBehaviour> deferredServices) {
    return deferredServices &&
           deferredServices->EnqueueOnce(
               "Splash.Social", [this, hold = Hold(this), deferredServices](CancellationToken token) {
                   return deferredServices->RunRoutineAsync(SignIn(), token);
               });
}

Routine SplashInitializer::NetworkGate(float timeout) {
    for (double elapsed = 0; !Platform::isOnline && elapsed < timeout; elapsed += Clock::unscaledDelta)
        co_await NextFrame;
}

// ---- Sign-in ----

// As soon as there is a network, however long that takes. By then he plays, and isn't to be asked.
Routine SplashInitializer::SignIn() {
    co_await NetworkGate(networkTimeout);
    if (Platform::isOnline) co_return co_await WaitForSocialAuth(socialTimeout);
    co_await Until([] { return Platform::isOnline; });
    RequestSocialLogin(false);
}

Routine SplashInitializer::WaitForSocialAuth(float timeout) {
    RequestSocialLogin(false);
    bool wasAsked = false;
    for (double elapsed = 0; elapsed < timeout && !socialAuthenticated; elapsed += Clock::unscaledDelta) {
        if (PlatformSocial::IsAuthenticated()) {
            OnSocialAuthenticated();
            break;
        }
        if (!wasAsked && elapsed >= askTime) {
            wasAsked = true;
            RequestSocialLogin(true);
        }
        co_await NextFrame;
    }
}

void SplashInitializer::RequestSocialLogin(bool interactive) {
    if (PlatformSocial::IsAuthenticated()) return OnSocialAuthenticated();
    if (socialAuthenticated) return;
    try {
        PlatformSocial::Authenticate(interactive, [this, hold = Hold(this)](bool isSignedIn, const std::string&) {
            if (isSignedIn) OnSocialAuthenticated();
        });
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[Boot] Platform authenticate call failed: ") + error.what());
    }
}

void SplashInitializer::OnSocialAuthenticated() {
    if (std::exchange(socialAuthenticated, true)) return;
    PlatformSocial::RefreshUserIdentity();
    LogStatus("Social Ready");
    CodeStyleGuide::CodeQuality::SafeExecute(&CloudSaveUiHelper::NotifySocialSignInReady, "SplashInitializer",
                                             "SafeCall");
}

void SplashInitializer::HandlePlatformUserIdChanged(const std::string&, const std::string& currentUserId) {
    if (!currentUserId.empty()) OnSocialAuthenticated();
}

void SplashInitializer::LogStatus(const char* message) {
    const bool isReady = std::string_view(message) == "Social Ready";
    ProgressionFunnel::Record("startup", message, -1, isReady ? "ready" : "reached", -1);
    if (statusText) statusText->Set(message);
}
