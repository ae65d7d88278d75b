#include "engine/platform/NotificationService.h"

#include "engine/Device.h"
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

private:
    Task<> Watch() {
        while (!scheduled.empty() && Platform::notifications.get() == this) {
            co_await NextTurn;
            std::erase_if(scheduled, [now = DateTime::UtcNow()](auto& entry) {
                const Notification& notification = entry.second;
                const bool isDue = notification.time.ToUtc() <= now;
                if (isDue) Device::Notify(notification.title, notification.text);
                return isDue;
            });
        }
    }
    std::map<int, Notification> scheduled;
};

}  // namespace

std::shared_ptr<NotificationService> NotificationService::Embedded() { return std::make_shared<EmbeddedNotifications>(); }
