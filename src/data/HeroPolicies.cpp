#include "data/HeroPolicies.h"

#include "data/ItemTypes.h"

std::string PortraitOf(PlayerType hero, int skin) {
    const std::string name = "Portrait_" + std::string(Name(hero));
    return skin > 0 ? name + "_Skin" + std::to_string(skin) : name;
}

std::vector<PlayerType> FirstCampSummonPolicy::GetCandidates(
    const std::vector<PlayerType>& normalHeroes, const std::function<bool(PlayerType)>& isOwned) {
    std::vector<PlayerType> candidates;
    for (PlayerType hero : normalHeroes)
        if (!IsBasicHero(hero) && !isOwned(hero) && std::ranges::find(candidates, hero) == candidates.end())
            candidates.push_back(hero);
    return candidates;
}

ItemType ElementalItemRules::GetItemType(ElementalType element) {
    using enum ItemType;
    constexpr ItemType items[] = {ElementalFire, ElementalIce, ElementalWind, ElementalEarth};
    return Int(element) >= 0 && element < ElementalType::Total ? items[Int(element)] : Total;
}

float StackOrbitLayout::GetPhase(float elapsedSeconds, int index, int count) {
    if (count < 1) return 0;
    const double turns = static_cast<double>(elapsedSeconds) / PeriodSeconds + static_cast<double>(index) / count;
    const auto phase = static_cast<float>(turns - std::floor(turns));
    return phase < 1 ? phase : 0;
}
