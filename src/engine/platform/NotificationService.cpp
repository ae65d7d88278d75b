#include "engine/platform/NotificationService.h"

#include "engine/Device.h"
#include "engine/InputDevices.h"
#include "engine/platform/Platform.h"

namespace {

class EmbeddedNotifications : public NotificationService {
public:
    void AddChannel(const std::string&, const std::string&, const std::string&) override {}
    void Schedule(const Notification& notification) override {
        const bool isWatched = !scheduled.empty();
        scheduled[notification.id] = notification;
        if (!isWatched) Watch().Forget();
    }
    void Cancel(int id) override { scheduled.erase(id); }
    const std::map<int, Notification>& Scheduled() const override { return scheduled; }

    void ShowDue() {
        std::erase_if(scheduled, [now = DateTime::UtcNow()](auto& entry) {
            const Notification& notification = entry.second;
            const bool isDue = notification.time.ToUtc() <= now;
            if (isDue) Device::Notify(notification.title, notification.text);
            return isDue;
        });
    }

private:
    Task<> Watch() {
        while (!scheduled.empty() && Platform::notifications.get() == this) {
            co_await NextTurn;
            ShowDue();
        }
    }
    std::map<int, Notification> scheduled;
};

}  // namespace

// Who has put the game aside is the one to be reminded.
std::shared_ptr<NotificationService> NotificationService::Embedded() {
    const auto service = std::make_shared<EmbeddedNotifications>();
    InputDevices::meanwhile = [known = std::weak_ptr(service)] {
        if (const auto reminders = known.lock()) reminders->ShowDue();
    };
    return service;
}
