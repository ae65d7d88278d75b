#pragma once

#include "data/PlayerTypes.h"

enum class ItemType : int;

// Small decisions about heroes.

std::string PortraitOf(PlayerType hero, int skin);  // the picture of him in large

// The first hero summoned for gold in the camp is always a new one.
namespace FirstCampSummonPolicy {
constexpr const char* StateKey = "FirstCampGoldSummonState";
constexpr int Eligible = 1, Consumed = 2;

constexpr bool IsBasicHero(PlayerType hero) { return hero <= PlayerType::Theif; }
std::vector<PlayerType> GetCandidates(
    const std::vector<PlayerType>& normalHeroes, const std::function<bool(PlayerType)>& isOwned);
}  // namespace FirstCampSummonPolicy

namespace PlayerTypeExtensions {
inline bool IsLongDistance(PlayerType hero) { return Same<LongDistancePlayer>(hero).has_value(); }
}  // namespace PlayerTypeExtensions

namespace ElementalItemRules {
ItemType GetItemType(ElementalType element);
}  // namespace ElementalItemRules

// Objects that swing around a hero, spread evenly over one turn.
namespace StackOrbitLayout {
constexpr float PeriodSeconds = 2;
float GetPhase(float elapsedSeconds, int index, int count);  // 0 to below 1
constexpr float GetHorizontalOffset(float phase) { return phase < 0.5f ? 2 * phase - 0.5f : 1.5f - 2 * phase; }
}  // namespace StackOrbitLayout
