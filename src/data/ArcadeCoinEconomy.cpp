#include "data/ArcadeCoinEconomy.h"

constexpr double hour = 3600;  // s

int ArcadeCoinRules::GetRechargedCount(int capacity, DateTime fullChargeTime, DateTime trustedNow) {
    const double seconds = fullChargeTime.ToUtc() - trustedNow.ToUtc();
    if (seconds <= 0) return capacity;
    const float hoursLeft = std::ceil(static_cast<float>(seconds / hour));
    return capacity - static_cast<int>(std::min(hoursLeft, static_cast<float>(capacity)));
}

int ArcadeCoinRules::GetTargetCount(int current, int delta, int capacity) {
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{current} + delta, 0, capacity));
}

DateTime ArcadeCoinRules::GetChangedFullChargeTime(
    DateTime fullChargeTime, DateTime trustedNow, int targetCount, int capacity, int appliedDelta) {
    if (targetCount >= capacity) return trustedNow.ToUtc();
    return std::max(fullChargeTime.ToUtc(), trustedNow.ToUtc()) - appliedDelta * hour;
}

bool ArcadeCoinRules::HasOfferRewardWindow(
    int coinCount, int capacity, DateTime fullChargeTime, DateTime trustedNow) {
    if (coinCount >= capacity) return false;
    const DateTime nextCoin = fullChargeTime.ToUtc() + (coinCount - capacity + 1) * hour;
    return nextCoin - trustedNow.ToUtc() > 120;
}

std::optional<DateTime> ArcadeCoinEconomy::TrySynchronize() {
    const auto now = state.TryGetTrustedTime();
    if (!now) {
        state.RequestTrustedTime();
        return std::nullopt;
    }
    const int count = state.CoinCount();
    const DateTime latest = now->ToUtc() + state.Capacity() * hour;  // a wrong clock may have said another
    if (state.FullChargeTime().ToUtc() > latest) state.FullChargeTime(latest);
    const int recharged = ArcadeCoinRules::GetRechargedCount(state.Capacity(), state.FullChargeTime(), *now);
    const bool isNewlyFull = state.FullChargeTime().ToUtc() <= now->ToUtc() && count < state.Capacity();
    if (isNewlyFull) state.FullChargeTime(now->ToUtc());
    if (count != recharged) state.AddCoins(recharged - count);
    return now;
}

bool ArcadeCoinEconomy::TryChangeCoins(int requestedDelta) {
    const auto now = TrySynchronize();
    if (!now) return false;
    const int count = state.CoinCount(), capacity = state.Capacity();
    const int target = ArcadeCoinRules::GetTargetCount(count, requestedDelta, capacity);
    if (target == count) return false;
    state.FullChargeTime(
        ArcadeCoinRules::GetChangedFullChargeTime(state.FullChargeTime(), *now, target, capacity, target - count));
    state.AddCoins(target - count);
    return true;
}

bool ArcadeCoinEconomy::CanReceiveOfferReward() {
    const auto now = TrySynchronize();
    return now &&
        ArcadeCoinRules::HasOfferRewardWindow(state.CoinCount(), state.Capacity(), state.FullChargeTime(), *now);
}

std::optional<ArcadeCoinRewardPlan> ArcadeCoinEconomy::TryCaptureOfferReward() {
    const auto now = TrySynchronize();
    const int count = state.CoinCount(), capacity = state.Capacity();
    if (!now || count >= capacity) return std::nullopt;
    const int target = ArcadeCoinRules::GetTargetCount(count, 1, capacity);
    const DateTime time = state.FullChargeTime();
    return ArcadeCoinRewardPlan{count, target, time,
        ArcadeCoinRules::GetChangedFullChargeTime(time, *now, target, capacity, target - count),
        state.OfferAllowance(), std::max(0, state.OfferAllowance() - 1)};
}
