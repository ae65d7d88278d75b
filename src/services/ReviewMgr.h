#pragma once

#include <functional>

// Asks the player for a review in the store, once while the game runs.
// STAND-IN: never asks.
class ReviewMgr {
public:
    static bool AskReview(std::function<void()>) { return false; }  // what follows once it was done
};
