#pragma once

#include "composition/Managers.h"

// Reminders on the device.
// STAND-IN: has no more than others call so far.
class NotificationManager : public Singleton<NotificationManager> {
public:
};
