#include "engine/platform/AnalyticsService.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/DateTime.h"
#include "engine/Log.h"
#include "engine/platform/Platform.h"

AnalyticsEvent& AnalyticsEvent::With(const char* parameter, std::string_view value, bool isKnown) {
    if (isKnown) parameters.emplace_back(parameter, std::string(value));
    return *this;
}

AnalyticsEvent& AnalyticsEvent::With(const char* parameter, double value, bool isKnown) {
    char text[400];  // enough for the largest there is
    std::snprintf(text, sizeof text, "%.2f", value);
    return With(parameter, std::string_view(text), isKnown);
}

void AnalyticsEvent::Send(When when) const {
    if (when == Online && !Platform::isOnline) return;
    try {
        if (!Platform::analytics || !Platform::analytics->IsReady()) throw Error("the service is not initialised");
        Platform::analytics->Record(*this);
    } catch (const std::exception& error) {
        Log::Warning(std::string("[Analytics] skipped ") + name + ": " + error.what());
    }
}

namespace {

constexpr std::streamoff largestFile = 1 << 20;

class EmbeddedAnalytics : public AnalyticsService {
public:
    explicit EmbeddedAnalytics(const std::string& folder) : path(folder + "/analytics.jsonl") {}
    bool IsReady() const override { return true; }

    void Record(const AnalyticsEvent& event) override {
        nlohmann::ordered_json line{{"event", event.name}, {"time", DateTime::UtcNow().Text()}};
        for (auto& [name, value] : event.parameters) std::visit([&](auto& held) { line[name] = held; }, value);
        if (!file.is_open()) file.open(path, std::ios::app);  // and stays so: opening costs more than writing
        file << line.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) << std::endl;
        const bool isWritten = file.good(), isFull = isWritten && file.tellp() > largestFile, wasTold = std::exchange(isLost, !isWritten);
        if (isWritten && !isFull) return;
        file.close(), file.clear();
        if (isFull) std::filesystem::rename(path, path + ".old");
        else if (!wasTold) throw Error("can't write " + path);  // once, not for each event
    }

private:
    const std::string path;
    std::ofstream file;
    bool isLost = false;  // what is recorded now
};

}  // namespace

std::shared_ptr<AnalyticsService> AnalyticsService::Embedded(const std::string& folder) {
    return std::make_shared<EmbeddedAnalytics>(folder);
}
