#include "ui/GainText.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"

std::string GainText(std::initializer_list<std::pair<const char*, int>> gains, std::string_view between) {
    std::string text;
    for (auto [key, value] : gains)
        if (value > 0) text.append(text.empty() ? "" : between).append(services.Strings->GetString(key, value));
    return text;
}

std::string GainText(const Gain& gain) {
    auto [heal, maxHP, shield, attack] = WorthOf(*services.Game->CurPlayer(), gain);
    if (services.Buffs->Has(AlterType::BloodPack)) maxHP += std::exchange(shield, 0);
    const std::string text = GainText({{"BuffHealInfo", heal}, {"BuffHPInfo", maxHP}, {"BuffShieldInfo", shield}, {"BuffAttackDamageInfo", attack}});
    return text.empty() ? services.Strings->GetString("NoGain") : text;
}
