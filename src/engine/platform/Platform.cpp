#include "engine/platform/Platform.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/platform/Nodes.h"

namespace {

const AtStart reset(AtStart::ResetStatics, &Platform::Close);

// Each start leaves a copy, which takes the place of a damaged or missing file. Where nothing can be kept, there is no cloud: a
// substitute in memory would call saved what the next start doesn't find.
std::shared_ptr<Nodes> OpenNodes(const std::string& file) {
    std::error_code stays;
    if (!std::filesystem::exists(file, stays)) std::filesystem::copy_file(file + ".copy", file, stays);
    for (bool hasCopy : {true, false, false}) {
        try {
            auto nodes = std::make_shared<Nodes>(file);
            nodes->CopyTo(file + ".copy");
            return nodes;
        } catch (const std::exception& error) {
            Log::Error(std::string("the embedded cloud: ") + error.what());
            auto known = dynamic_cast<const DatabaseError*>(&error);
            if (known && !known->IsDamage()) break;
        }
        for (const char* part : {"", "-wal", "-shm"}) std::filesystem::rename(file + part, file + ".damaged" + part, stays);
        if (hasCopy) std::filesystem::copy_file(file + ".copy", file, stays);
    }
    return nullptr;
}

}  // namespace

void Platform::UseEmbedded(const std::string& folder, const std::string& timeAddress, const std::string& cloudFolder) {
    const std::string& shared = cloudFolder.empty() ? folder : cloudFolder;
    std::error_code saidByTheDatabase;
    for (const std::string& needed : {folder, shared}) std::filesystem::create_directories(needed, saidByTheDatabase);
    Close();
    if (auto nodes = OpenNodes(shared + "/services.db")) {
        games = GamesService::Embedded(nodes, folder);
        cloud = CloudService::Embedded(nodes);
        configuration = ConfigurationService::Embedded(nodes);
    }
    analytics = AnalyticsService::Embedded(folder);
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
    GamesService::localPlayer = GamesService::anyone;
}
