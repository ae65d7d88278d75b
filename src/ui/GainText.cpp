#include "ui/GainText.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"

std::string GainText(const Gain& gain) {
    const Player& hero = *services.Game->CurPlayer();
    Worth worth = WorthOf(hero, gain);
    if (services.Buffs->Has(AlterType::BloodPack)) worth.maxHP += std::exchange(worth.shield, 0);
    std::string text;
    for (auto [points, key] : {std::pair{worth.heal, "BuffHealInfo"}, {worth.maxHP, "BuffHPInfo"}, {worth.shield, "BuffShieldInfo"}, {worth.attack, "BuffAttackDamageInfo"}})
        if (points > 0) text += (text.empty() ? "" : "\n") + fmt::format(fmt::runtime(services.Strings->GetString(key)), points);
    return text.empty() ? services.Strings->GetString("NoGain") : text;
}
