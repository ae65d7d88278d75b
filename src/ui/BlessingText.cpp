#include "ui/BlessingText.h"

#include "characters/Player.h"
#include "data/AlterTypes.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"

static std::string Translated(const std::string& key, const auto&... values) { return services.Strings->GetString(key, values...); }

// To some heroes health or shield is something else.
static bool IsDifferent(const Player& hero) { return hero.FightsOnShield() || !hero.CarriesShield(); }

// Where "maximum HP +3" ends, which may also begin the text; 0 when it isn't there
static std::size_t EndOf(std::string phrase, std::string_view text) {
    do phrase.erase(0, 1);
    while ((phrase[0] & 0xc0) == 0x80);  // the rest of a letter
    const std::size_t found = text.find(phrase);
    return found == text.npos ? 0 : found + phrase.size();
}

std::string AsHeGetsIt(std::string text, Kind kind, When when) {
    const Player& hero = *services.Game->CurPlayer();
    if (!IsDifferent(hero)) return text;
    auto tell = [&](const std::string& usual, const std::string& his) {
        const std::size_t end = kind == AlterType::Heart ? text.size() : EndOf(usual, text);  // all of that text is about it
        if (end > 0 && his != usual) text.insert(end, " " + ArrowTo(his));
    };
    const Gain gain = HeldBlessings::GainOf(kind);
    if (gain.maxHP + gain.shield > 0)          // in a sentence with both, shield comes last
        tell(gain.shield > 0 ? Translated("BuffShieldInfo", gain.shield) : Translated("BuffHPInfo", gain.maxHP), GainText(gain, services.Strings->Comma(), when));
    const int costs = HeldBlessings::CostOf(kind), most = hero.Life() + WorthOf(hero, gain).shield - 1;  // he gains first, and keeps a point
    const int loss = when == When::Now ? std::min(costs, most) : costs;
    if (costs > 0 && hero.FightsOnShield())
        tell(Translated("BalanceAlter_Curse_PlayerHP", costs), loss > 0 ? Translated("BalanceAlter_Curse_PlayerShield", loss) : Translated("NoGain"));
    return text;
}

std::string BlessingName(AlterType blessing, SpiritBuffType spirit) {
    return Translated("AlterType_" + std::string(Name(blessing))) + (spirit == SpiritBuffType::Empty ? "" : "++");
}

std::string BlessingInfo(AlterType blessing, SpiritBuffType spirit, When when) {
    const std::string info = AsHeGetsIt(Translated("AlterType_" + std::string(Name(blessing)) + "_Info"), blessing, when);
    if (spirit == SpiritBuffType::Empty) return info;
    std::string gift;
    switch (spirit) {
    case SpiritBuffType::Attack: gift = Translated("Attack") + " +15"; break;
    case SpiritBuffType::Hp: gift = Translated("HealthPoint") + " +3"; break;
    case SpiritBuffType::Shield: gift = Translated("Shield") + " +5"; break;
    default: break;
    }
    if (spirit != SpiritBuffType::Attack && IsDifferent(*services.Game->CurPlayer())) gift = GainText(HeldBlessings::GainOf(spirit));
    return info + "\n\n" + Translated("AlterSpiritBuffInfo") + "\n" + gift;
}
