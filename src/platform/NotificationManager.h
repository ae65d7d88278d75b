#pragma once

#include "engine/Enum.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

// What the player can be reminded of. The value is also the reminder's id on the device, the name that of its channel.
ENUM(PushDataID, Gold, Gatcha, Exp, Hourglass, NightTime, Noon, Evening, Total);

// Reminders on the device: something is to be had again. None comes that the player didn't ask for, and none at night.
// Their texts are Reminder_Gold and Reminder_Gold_Info.
class NotificationManager : public Singleton<NotificationManager> {
public:
    void OnFirstFrame() override;

    void SetNotification(PushDataID pushID, float hours);  // from now, in place of the last one of its kind
    void CancleNotification(PushDataID pushID);
    void SetPushOnOff(PushDataID pushID, bool isOn) { isWanted[pushID] = isOn; }

    static inline SavedTable<PushDataID, bool> isWanted{"*OnOff"};
};
