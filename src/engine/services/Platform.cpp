#include "engine/services/Platform.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/services/Nodes.h"

namespace {

const AtStart reset(AtStart::ResetStatics, &Platform::Close);

// What the game can't read is put aside: it must start without its cloud, too.
std::shared_ptr<Nodes> OpenNodes(const std::string& file) {
    try {
        return std::make_shared<Nodes>(file);
    } catch (const DatabaseError& error) {
        Log::Error(std::string("the embedded services begin anew: ") + error.what());
        if (!error.IsDamage()) return std::make_shared<Nodes>(":memory:");
        std::filesystem::rename(file, file + ".damaged");
        return std::make_shared<Nodes>(file);
    }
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
