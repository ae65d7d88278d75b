#include "data/EffectPolicies.h"

#include "engine/Error.h"

std::optional<AlterType> AlterCandidateSelector::TrySelect(const std::vector<AlterType>& source,
    const std::function<bool(AlterType)>& isEligible, const std::function<int(int)>& selectIndex) {
    if (source.empty()) return std::nullopt;
    if (!isEligible) throw ArgumentNullError("isEligible");
    std::vector<AlterType> eligible;
    std::ranges::copy_if(source, std::back_inserter(eligible), isEligible);
    if (eligible.empty()) return std::nullopt;
    if (!selectIndex) throw ArgumentNullError("selectIndex");
    return eligible.at(static_cast<std::size_t>(selectIndex(static_cast<int>(eligible.size()))));
}

static void CheckTime(double seconds, const char* parameter) {
    if (!std::isfinite(seconds) || seconds < 0) throw OutOfRangeError(parameter);
}

bool GoldenGhoulLifetime::TryStart(double currentTime, double duration) {
    CheckTime(currentTime, "currentTime");
    CheckTime(duration, "duration");
    if (IsStarted()) return false;
    expiresAt = currentTime + duration;
    return true;
}

double GoldenGhoulLifetime::GetRemaining(double currentTime) const {
    CheckTime(currentTime, "currentTime");
    return std::max(0.0, ExpiresAt() - currentTime);
}
