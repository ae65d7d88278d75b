#pragma once

#include "engine/platform/PlatformService.h"

// Asks the player to rate the game. The platform decides whether anything is shown.
class ReviewService : public PlatformService {
public:
    ReviewService() : PlatformService("ReviewService") {}
    virtual Task<> Request() = 0;
    virtual Task<> Launch() = 0;
    static std::shared_ptr<ReviewService> Embedded();  // there is nobody to tell, so it shows nothing
};
