#include "engine/platform/TimeService.h"

#include <ctime>

#include "engine/Http.h"

namespace {

class OnlineTime : public TimeService {
public:
    explicit OnlineTime(std::string address) : address(std::move(address)) {}
    Task<DateTime> Ask() override {
        HttpAnswer answer = co_await Http::Send({.address = address, .method = HttpRequest::Method::Head});
        co_return ParseHttpDate(answer.headers["date"]);
    }

private:
    const std::string address;
};

class DeviceTime : public TimeService {
public:
    Task<DateTime> Ask() override {
        co_await Reply();
        co_return DateTime::UtcNow().WholeSeconds();
    }
};

}  // namespace

DateTime ParseHttpDate(const std::string& text) {
    std::tm date{};
    const char* end = strptime(text.c_str(), "%a, %d %b %Y %H:%M:%S GMT", &date);
    if (!end || *end) throw FormatError("no date: " + text);
    return DateTime(date.tm_year + 1900, date.tm_mon + 1, date.tm_mday, date.tm_hour, date.tm_min, date.tm_sec, DateTime::Kind::Utc);
}

std::shared_ptr<TimeService> TimeService::Online(std::string address) { return std::make_shared<OnlineTime>(std::move(address)); }
std::shared_ptr<TimeService> TimeService::Device() { return std::make_shared<DeviceTime>(); }
