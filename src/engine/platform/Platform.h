#pragma once

#include "engine/platform/AnalyticsService.h"
#include "engine/platform/CloudService.h"
#include "engine/platform/ConfigurationService.h"
#include "engine/platform/GamesService.h"
#include "engine/platform/NotificationService.h"
#include "engine/platform/ReviewService.h"
#include "engine/platform/TimeService.h"

// The services of the platform that the game runs on. This is the one place where they are chosen. Before that there is
// none of them, as on a device that lacks them.
class Platform {
public:
    // All that a single machine needs, without a server. What belongs to the device lies in the folder, and what a
    // player's devices share in the cloud's, which may be the same. When that can't be used, there are no games service,
    // cloud and configuration. Without a time server's address the device's own clock is believed.
    static void UseEmbedded(const std::string& folder, const std::string& timeAddress, const std::string& cloudFolder = "");
    static void Close();

    static inline std::shared_ptr<GamesService> games;
    static inline std::shared_ptr<CloudService> cloud;
    static inline std::shared_ptr<AnalyticsService> analytics;
    static inline std::shared_ptr<ConfigurationService> configuration;
    static inline std::shared_ptr<NotificationService> notifications;
    static inline std::shared_ptr<ReviewService> review;
    static inline std::shared_ptr<TimeService> time;
    static inline bool isOnline = false;  // whether the services can be reached; the embedded ones always can
};
