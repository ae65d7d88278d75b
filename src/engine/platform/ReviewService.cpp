#include "engine/platform/ReviewService.h"

namespace {

class EmbeddedReview : public ReviewService {
public:
    Task<> Request() override { co_await Reply(); }
    Task<> Launch() override { co_await Reply(); }
};

}  // namespace

std::shared_ptr<ReviewService> ReviewService::Embedded() { return std::make_shared<EmbeddedReview>(); }
