#pragma once

#include "engine/DateTime.h"
#include "engine/platform/PlatformService.h"

struct Notification {
    int id = 0;  // a later one with the same id takes its place
    std::string title = {}, text = {};
    DateTime time = {};
    std::string channel = {}, smallIcon = {}, largeIcon = {};
};

// Reminds the player of something at a later time.
class NotificationService : public PlatformService {
public:
    NotificationService() : PlatformService("NotificationService") {}
    virtual void AddChannel(const std::string& id, const std::string& name, const std::string& description) = 0;
    virtual void Schedule(const Notification& notification) = 0;
    virtual void Cancel(int id) = 0;
    virtual const std::map<int, Notification>& Scheduled() const = 0;

    // Shows them on the desktop while the game runs.
    static std::shared_ptr<NotificationService> Embedded();
};
