#pragma once

#include "data/BuffTypes.h"

enum class AlterType : int;

// Small decisions about effects, and the small states of some.

namespace CombatEffectRules {
constexpr bool IsAttackRelated(CombatEffectType type) {
    using enum CombatEffectType;
    return type == AttackBoost || type == CriticalBoost || type == DamageBoost;
}
}  // namespace CombatEffectRules

namespace AlterCandidateSelector {
// One of the blessings that are eligible, or nothing. `selectIndex` gets their number and is mostly a die.
std::optional<AlterType> TrySelect(const std::vector<AlterType>& source,
    const std::function<bool(AlterType)>& isEligible, const std::function<int(int)>& selectIndex);
}  // namespace AlterCandidateSelector

// Held by the routine of an effect, which stops when asked to.
class EffectRoutineLease {
public:
    bool IsCancellationRequested() const { return isCancellationRequested; }
    bool IsCompleted() const { return isCompleted; }
    void Cancel() { isCancellationRequested |= !isCompleted; }
    void Complete() { isCompleted = true; }

private:
    bool isCancellationRequested = false, isCompleted = false;
};

// A golden ghoul runs away some time after it was first hit. Seconds on the caller's clock.
class GoldenGhoulLifetime {
public:
    bool IsStarted() const { return expiresAt.has_value(); }
    double ExpiresAt() const { return expiresAt.value_or(0); }
    bool TryStart(double currentTime, double duration);  // false when it runs already
    double GetRemaining(double currentTime) const;
    bool IsExpired(double currentTime) const { return IsStarted() && GetRemaining(currentTime) == 0; }
    void ResetForRent() { expiresAt.reset(); }

private:
    std::optional<double> expiresAt;
};

// A room decides once whether a golden ghoul comes, however often it is left before it has.
class GoldenGhoulSpawnEvaluation {
public:
    bool IsRunning() const { return isRunning; }
    bool IsEvaluated() const { return isEvaluated; }
    bool TryBegin() { return !isRunning && !isEvaluated && (isRunning = true); }
    void CancelPending() { isRunning = false; }
    void Complete() { isRunning = false, isEvaluated = true; }

private:
    bool isRunning = false, isEvaluated = false;
};
