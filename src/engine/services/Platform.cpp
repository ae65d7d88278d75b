#include "engine/services/Platform.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/services/Nodes.h"

namespace {

const AtStart reset(AtStart::ResetStatics, &Platform::Close);

// What the game can't read is put aside, and where it can't write, it goes on in memory: it must start without its cloud, too.
std::shared_ptr<Nodes> OpenNodes(const std::string& file) {
    for (int attempt = 0; attempt < 2; ++attempt) {
        try {
            return std::make_shared<Nodes>(file);
        } catch (const std::exception& error) {
            Log::Error(std::string("the embedded services begin anew: ") + error.what());
            auto known = dynamic_cast<const DatabaseError*>(&error);
            if (known && !known->IsDamage()) break;
        }
        std::error_code stays;
        for (const char* part : {"", "-wal"}) std::filesystem::rename(file + part, file + ".damaged" + part, stays);
    }
    return std::make_shared<Nodes>(":memory:");
}

}  // namespace

void Platform::UseEmbedded(const std::string& folder, const std::string& timeAddress) {
    std::error_code saidByTheDatabase;
    std::filesystem::create_directories(folder, saidByTheDatabase);
    Close();
    auto nodes = OpenNodes(folder + "/services.db");
    games = GamesService::Embedded(nodes, folder);
    cloud = CloudService::Embedded(nodes);
    analytics = AnalyticsService::Embedded(folder);
    configuration = ConfigurationService::Embedded(nodes);
    notifications = NotificationService::Embedded();
    review = ReviewService::Embedded();
    time = timeAddress.empty() ? TimeService::Device() : TimeService::Online(timeAddress);
    isOnline = true;
}

void Platform::Close() {
    games = nullptr;
    cloud = nullptr;
    analytics = nullptr;
    configuration = nullptr;
    notifications = nullptr;
    review = nullptr;
    time = nullptr;
    isOnline = false;
}
