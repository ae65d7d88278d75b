#include "engine/services/AnalyticsService.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/DateTime.h"

namespace {

constexpr std::uintmax_t largestFile = 1 << 20;

class EmbeddedAnalytics : public AnalyticsService {
public:
    explicit EmbeddedAnalytics(const std::string& folder) : file(folder + "/analytics.jsonl") {}
    bool IsReady() const override { return true; }

    void Record(AnalyticsEvent event) override {
        nlohmann::ordered_json line{{"event", event.name}, {"time", DateTime::UtcNow().Text()}};
        for (auto& [name, value] : event.parameters) std::visit([&](auto& held) { line[name] = held; }, value);
        std::error_code missing;
        if (std::filesystem::file_size(file, missing) > largestFile && !missing) std::filesystem::rename(file, file + ".old");
        std::ofstream(file, std::ios::app) << line.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) << '\n';
    }

private:
    const std::string file;
};

}  // namespace

std::shared_ptr<AnalyticsService> AnalyticsService::Embedded(const std::string& folder) {
    return std::make_shared<EmbeddedAnalytics>(folder);
}
