#include "ui/GainText.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"

std::string GainText(std::initializer_list<std::pair<const char*, int>> gains, std::string_view between) {
    std::string text;
    for (auto [key, value] : gains)
        if (value > 0) text.append(text.empty() ? "" : between).append(services.Strings->GetString(key, value));
    return text;
}

std::string ArrowTo(std::string_view next) { return fmt::format("<color=#f7cf6b>→\u00a0{}</color>", next); }

std::string Growth(std::string_view now, std::string_view next) {
    constexpr std::string_view digits = "0123456789.";
    std::string told;
    while (!next.empty()) {
        const std::size_t start = std::min(next.find_first_of("0123456789"), next.size());
        told += next.substr(0, start);
        next.remove_prefix(start);
        now.remove_prefix(std::min(now.find_first_of("0123456789"), now.size()));
        const std::string_view from = now.substr(0, now.find_first_not_of(digits)), to = next.substr(0, next.find_first_not_of(digits));
        told += from == to ? std::string(to) : fmt::format("{} {}", from, ArrowTo(to));
        now.remove_prefix(from.size());
        next.remove_prefix(to.size());
    }
    return told;
}

std::string GainText(const Gain& gain, std::string_view between, When when) {
    if (services.Arcade->PlaysRage()) return services.Strings->GetString("NoGain");  // there one hit fells anybody, however strong
    const Player& hero = *services.Game->CurPlayer();
    const BuffDebuffManager& buffs = *services.Buffs;
    auto [heal, maxHP, shield, attack] = WorthOf(hero, gain);
    const bool counts = buffs.Has(SynergyType::Shashlik) || (gain.isFood && buffs.Has(AlterType::NatureForce));
    if (when == When::Now && hero.HP() >= hero.GetMaxHP() && !counts) heal = 0;
    if (buffs.Has(AlterType::BloodPack) && !hero.FightsOnShield()) maxHP += std::exchange(shield, 0);
    const std::string text = GainText({{"BuffHealInfo", heal}, {"BuffHPInfo", maxHP}, {"BuffShieldInfo", shield}, {"BuffAttackDamageInfo", attack}}, between);
    return text.empty() ? services.Strings->GetString("NoGain") : text;
}
