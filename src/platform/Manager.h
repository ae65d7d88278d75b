#pragma once

#include "engine/DateTime.h"
#include "engine/Event.h"
#include "engine/Math.h"
#include "engine/Task.h"
#include "framework/Managers.h"

ENUM(ENUM_Device_Type, Tablet, Phone, None);

// The clock that gifts and timers follow. Setting the device's clock does not move it: it starts from that one, and is
// trusted once a time server has answered.
class Manager : public Singleton<Manager> {
public:
    FIELD(bool, initializeGamesServiceOnStart, false);  // signs the player in without asking

    Manager();
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnApplicationFocus(bool hasFocus) override;
    void OnApplicationQuit() override;

    DateTime ServerTimeNow() const { return ServerTimeUtcNow().ToLocal(); }
    DateTime ServerTimeUtcNow() const;
    bool IsServerTimeTrusted() const { return isServerTimeTrusted; }
    bool IsOffline() const { return isOffline; }               // as the last question for the time has shown
    bool TryGetTrustedServerTime(DateTime& serverTime) const;  // the time comes in any case; whether it is trusted
    bool TryGetTrustedUtcTime(DateTime& utcTime) const;
    std::string TimeTo(const DateTime& offer) const;           // "1:05:37" until it is ready again, then nothing
    Event<> TrustedServerTimeReady;                            // once
    void RequestTrustedServerTime();                           // for whoever finds the time untrusted
    double CurrentTimeZone() const { return ServerTimeNow().Offset(); }  // s, from UTC
    bool IsCurrentTimeZone() const { return CurrentTimeZone() == 0; }    // whether the device keeps UTC

    // What a touch there meets: an element of the interface, else an object of the world with a collider.
    Ref<Object> GetPointerOverUIObject() const;
    Ref<Object> GetPointerOverUIObject(Vec2 screenPosition) const;
    bool IsPointerOverUIObject() const { return bool(GetPointerOverUIObject()); }
    bool IsPointerOverUIObject(Vec2 screenPosition) const { return bool(GetPointerOverUIObject(screenPosition)); }

    void SignInToGamesService();
    void SetRes();  // a fixed size by kind of device, with bars around the picture
    OPERATIONS(SetRes);

    struct DeviceTypeChecker {
        static ENUM_Device_Type GetDeviceType();
        static float DeviceDiagonalSizeInInches();
    };


private:
    void Anchor(DateTime utcNow);
    Task<> QueryServerTime();
    Routine RequestTrustedServerTimeUntilReady();
    void SetResolutionAndCameraViewport(int setWidth, int setHeight);

    DateTime serverTimeUtcNow;      // at the real time below
    double serverTimeRealtime = 0;  // s
    double deviceAhead = 0;         // s: the device's clock, of this one, when that was set
    bool isServerTimeTrusted = false, isServerTimeRequestInFlight = false, isOffline = false;
};
