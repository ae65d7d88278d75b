#include "platform/Manager.h"

#include <fmt/format.h>

#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Collider.h"
#include "engine/Device.h"
#include "engine/Http.h"
#include "engine/Input.h"
#include "engine/Script.h"
#include "engine/draw/Screen.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Controls.h"
#include "flow/GameManager.h"
#include "framework/CodeStyleGuide.h"
#include "framework/Logger.h"
#include "meta/AchieveManager.h"
#include "platform/Analytics.h"
#include "platform/PlatformSocial.h"

COMPONENT(Manager);

constexpr double retryTime = 10;        // s, real time
constexpr double longestDrift = 60;     // s, between two clocks of one device
constexpr float smallestTablet = 6.5f;  // inches across

Manager::Manager() = default;

void Manager::OnCreated() {
    Anchor(DateTime::UtcNow());
    Singleton::OnCreated();
}

void Manager::OnFirstFrame() {
    Start(RequestTrustedServerTimeUntilReady());
    if (initializeGamesServiceOnStart) SignInToGamesService();
}

void Manager::OnApplicationFocus(bool hasFocus) { if (hasFocus) RequestTrustedServerTime(); }

void Manager::OnApplicationQuit() {
    if (!Platform::isOnline) return;
    if (!services.Analytics) return Logger::Warning("Analytics is null", "Analytics");
    services.Analytics->GameExit(services.Grid ? services.Grid->curMap : nullptr);
}

void Manager::Anchor(DateTime utcNow) {
    serverTimeUtcNow = utcNow;
    serverTimeRealtime = Clock::RealTime();
    deviceAhead = DateTime::UtcNow() - utcNow;
}

DateTime Manager::ServerTimeUtcNow() const { return serverTimeUtcNow + std::max(0.0, Clock::RealTime() - serverTimeRealtime); }

bool Manager::TryGetTrustedServerTime(DateTime& serverTime) const {
    serverTime = ServerTimeNow();
    return isServerTimeTrusted;
}

bool Manager::TryGetTrustedUtcTime(DateTime& utcTime) const {
    utcTime = ServerTimeUtcNow();
    return isServerTimeTrusted;
}

std::string Manager::TimeTo(const DateTime& offer) const {
    const auto seconds = static_cast<std::int64_t>(std::ceil(offer.ToUtc() - ServerTimeUtcNow()));  // the last one counts, too
    return seconds <= 0 ? "" : fmt::format("{}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void Manager::RequestTrustedServerTime() {
    if (isServerTimeRequestInFlight || !Platform::isOnline || !Platform::time) return;
    isServerTimeRequestInFlight = true;
    QueryServerTime().Forget();
}

// A task, so that it ends also when this object is switched off meanwhile.
Task<> Manager::QueryServerTime() {
    std::optional<DateTime> online;
    bool wasAlone = false;
    try {
        online = co_await Platform::time->Ask();
    } catch (const std::exception& error) {  // it is asked again
        wasAlone = dynamic_cast<const OfflineError*>(&error);
    }
    isOffline = wasAlone;
    isServerTimeRequestInFlight = false;
    if (!online) co_return;
    Anchor(*online);
    if (!std::exchange(isServerTimeTrusted, true)) TrustedServerTimeReady();
}

// While a laptop sleeps the game's own clock stands still, and its window can have the focus before and after. Only the device's
// clock tells that hours have passed; how many, the server knows.
Routine Manager::RequestTrustedServerTimeUntilReady() {
    auto hasSlept = [this] { return std::abs(DateTime::UtcNow() - ServerTimeUtcNow() - deviceAhead) > longestDrift; };
    for (;; co_await RealSeconds(retryTime))
        if (!isServerTimeTrusted || hasSlept()) RequestTrustedServerTime();
}

Ref<Object> Manager::GetPointerOverUIObject() const { return GetPointerOverUIObject(Input::PointerPosition()); }

Ref<Object> Manager::GetPointerOverUIObject(Vec2 screenPosition) const {
    if (auto element = Interface::Topmost(screenPosition)) return element;
    if (!services.Game || !services.Game->uiCamera) return nullptr;
    auto colliders = Contacts::At(services.Game->uiCamera->ToWorld(screenPosition));
    return colliders.empty() ? nullptr : Ref<Object>(&colliders.front()->ThisObject());
}

void Manager::SignInToGamesService() {
    PlatformSocial::Authenticate(false, [hold = Hold(this)](bool success, const std::string& status) {
        if (!success) return Logger::Warning("Games Sign-in failed: " + status, "Games");
        if (!services.Achievements) return;
        CodeStyleGuide::CodeQuality::SafeExecute([] { services.Achievements->LoadAchievemenet(); }, "Manager", "LoadAchievement");
    });
}

float Manager::DeviceTypeChecker::DeviceDiagonalSizeInInches() {
    const float dots = Device::facts.dotsPerInch;
    return dots > 0 ? Vec2{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}.Length() / dots : 0;
}

ENUM_Device_Type Manager::DeviceTypeChecker::GetDeviceType() {
    const int longSide = std::max(Screen::Width(), Screen::Height()), shortSide = std::min(Screen::Width(), Screen::Height());
    const int ratio = shortSide > 0 ? longSide / shortSide : 0;
    return DeviceDiagonalSizeInInches() > smallestTablet && ratio < 2 ? ENUM_Device_Type::Tablet : ENUM_Device_Type::Phone;
}

void Manager::SetRes() {
    if (DeviceTypeChecker::GetDeviceType() == ENUM_Device_Type::Tablet) SetResolutionAndCameraViewport(900, 1600);
    else SetResolutionAndCameraViewport(480, 720);
}

void Manager::SetResolutionAndCameraViewport(int setWidth, int setHeight) {
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    if (width < 1 || height < 1) return;
    Screen::Resize(setWidth, static_cast<int>(height / width * static_cast<float>(setWidth)));

    Ref<Camera> camera = services.Game && services.Game->mainCamera ? services.Game->mainCamera : Camera::Main();
    if (!camera) return Logger::Warning("Main camera is unavailable while applying the viewport.", "Manager");
    const float target = static_cast<float>(setWidth) / static_cast<float>(setHeight), screen = width / height;
    const Vec2 part = target < screen ? Vec2{target / screen, 1} : Vec2{1, screen / target};
    camera->viewportMin = (Vec2{1, 1} - part) / 2;  // bars at the sides, or above and below
    camera->viewportSize = part;
}

static const ScriptCommand later("later HOURS", [](auto&, auto n) {
    if (!services.ServerTime) throw InvalidOperationError("there is no clock");
    DateTime::SetUtcNow(DateTime::UtcNow() + n[0] * 3600.0);
    services.ServerTime->RequestTrustedServerTime();
    return std::string("ok");
});
