#include "ui/BlessingText.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "data/AlterTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "flow/GameManager.h"

static std::string Translated(const std::string& key, const auto&... values) { return services.Strings->GetString(key, values...); }

static std::string KeyOf(Kind kind) {
    return kind.IsSynergy() ? fmt::format("SynergyType_{}", Name(kind.Synergy())) : fmt::format("AlterType_{}", Name(kind.Blessing()));
}

// To some heroes health or shield is something else, and to who has vowed to live on one point.
static bool IsDifferent(const Player& hero) { return hero.FightsOnShield() || !hero.CarriesShield() || hero.LivesOnOnePoint(); }

// " → Shield +2", behind the "maximum HP +2" that others get
static std::string GainOf(Kind kind, When when) {
    const Gain gain = HeldBlessings::GainOf(kind);
    const std::string_view comma = services.Strings->Comma();
    const std::string usual = GainText({{"BuffHPInfo", gain.maxHP}, {"BuffShieldInfo", gain.shield}}, comma);
    const std::string his = usual.empty() ? "" : GainText(gain, comma, when);
    return his == usual ? "" : " " + ArrowTo(his);
}

static std::string LossOf(Kind kind, const Player& hero, When when) {
    const int costs = HeldBlessings::CostOf(kind);
    if (costs < 1 || !hero.FightsOnShield()) return "";
    const int most = hero.Life() + WorthOf(hero, HeldBlessings::GainOf(kind)).shield - 1;  // he gains first, and keeps a point
    const int loss = when == When::Now ? std::min(costs, most) : costs;
    return " " + ArrowTo(loss > 0 ? Translated("BalanceAlter_Curse_PlayerShield", loss) : Translated("NoGain"));
}

std::string BlessingName(Kind kind, SpiritBuffType spirit) { return Translated(KeyOf(kind)) + (spirit == SpiritBuffType::Empty ? "" : "++"); }

std::string UsualInfo(Kind kind) { return Translated(KeyOf(kind) + "_Info", "", ""); }

std::string BlessingInfo(Kind kind, SpiritBuffType spirit, When when) {
    const Player& hero = *services.Game->CurPlayer();
    const std::string info = IsDifferent(hero) ? Translated(KeyOf(kind) + "_Info", GainOf(kind, when), LossOf(kind, hero, when)) : UsualInfo(kind);
    if (spirit == SpiritBuffType::Empty) return info;
    std::string gift;
    switch (spirit) {
    case SpiritBuffType::Attack: gift = Translated("Attack") + " +15"; break;
    case SpiritBuffType::Hp: gift = Translated("HealthPoint") + " +3"; break;
    case SpiritBuffType::Shield: gift = Translated("Shield") + " +5"; break;
    default: break;
    }
    if (spirit != SpiritBuffType::Attack && IsDifferent(hero)) gift = GainText(HeldBlessings::GainOf(spirit));
    return info + "\n\n" + Translated("AlterSpiritBuffInfo") + "\n" + gift;
}
