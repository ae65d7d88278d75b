#include "platform/NotificationManager.h"

#include "data/StringManager.h"
#include "engine/platform/Platform.h"
#include "platform/Manager.h"

COMPONENT(NotificationManager);

constexpr double hour = 3600;           // s
constexpr int morning = 8, night = 22;  // o'clock

static std::string KeyOf(PushDataID kind) { return "Reminder_" + std::string(Name(kind)); }

void NotificationManager::OnFirstFrame() {
    if (!Platform::notifications) return;
    for (PushDataID kind : Kinds<PushDataID>())
        if (services.Strings->Find(KeyOf(kind)))
            Platform::notifications->AddChannel(std::string(Name(kind)), services.Strings->GetString(KeyOf(kind)), "Generic notifications");
}

// Who would be woken hears of it in the morning.
static DateTime WhileAwake(DateTime now, DateTime time) {
    if (time.Hour() >= morning && time.Hour() < night) return time;
    const bool isTomorrow = time.Hour() >= morning || now.Hour() >= morning;
    return now.Date() + (morning + (isTomorrow ? 24 : 0)) * hour;
}

void NotificationManager::SetNotification(PushDataID pushID, float hours) {
    if (!Platform::notifications || !isWanted[pushID] || !services.Strings->Find(KeyOf(pushID))) return;
    const DateTime now = services.ServerTime->ServerTimeNow();
    Platform::notifications->Schedule({.id = Int(pushID), .title = services.Strings->GetString(KeyOf(pushID)),
                                       .text = services.Strings->GetString(KeyOf(pushID) + "_Info"), .time = WhileAwake(now, now + hours * hour),
                                       .channel = std::string(Name(pushID)), .smallIcon = "icon_1", .largeIcon = "icon_0"});
}

void NotificationManager::CancleNotification(PushDataID pushID) {
    if (Platform::notifications) Platform::notifications->Cancel(Int(pushID));
}
