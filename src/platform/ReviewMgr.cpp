#include "platform/ReviewMgr.h"

#include "engine/Engine.h"
#include "engine/Within.h"
#include "engine/platform/Platform.h"
#include "framework/Logger.h"

constexpr double requestTime = 30;  // s; the player may take his time afterwards

static bool wasAsked = false;
static const AtStart reset(AtStart::ResetStatics, [] { wasAsked = false; });

static Task<> Ask(std::shared_ptr<ReviewService> review, std::function<void()> onReviewFlowCompleted) {
    const char* step = "request";
    try {
        co_await Within(requestTime, review->Request());
        step = "launch";
        co_await review->Launch();
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[ReviewMgr] The review's ") + step + " failed: " + error.what());
        co_return;
    }
    if (onReviewFlowCompleted) onReviewFlowCompleted();
}

bool ReviewMgr::AskReview(std::function<void()> onReviewFlowCompleted) {
    if (!Platform::isOnline || !Platform::review || std::exchange(wasAsked, true)) return false;
    Ask(Platform::review, std::move(onReviewFlowCompleted)).Forget();
    return true;
}
