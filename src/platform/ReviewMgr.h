#pragma once

#include <functional>

// Asks the player for a review in the store, once while the game runs.
class ReviewMgr {
public:
    static bool AskReview(std::function<void()> onReviewFlowCompleted);  // false: not now, and nothing follows
};
