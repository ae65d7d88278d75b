#include "ui/BlessingText.h"

#include <gtest/gtest.h>

#include <regex>

#include "../Camp.h"
#include "combat/BlessingRows.h"
#include "combat/BuffDebuffManager.h"
#include "data/InterfaceTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "meta/Infomation.h"

// As he reads it: without colours, and with plain spaces
static std::string Told(AlterType kind, SpiritBuffType spirit = SpiritBuffType::Empty, When when = When::Now) {
    return std::regex_replace(std::regex_replace(BlessingInfo(kind, spirit, when), std::regex("<[^>]*>"), ""), std::regex("\u00a0"), " ");
}

TEST(BlessingTexts, TellWhoHasNoHealthOrNoShieldWhatHeGets) {
    using enum AlterType;
    using Gift = SpiritBuffType;
    using P = PlayerType;
    Camp camp;
    const struct { PlayerType hero; AlterType kind; SpiritBuffType spirit; const char* told; } cases[] = {
        {P::SwordMan, Whip, Gift::Hp, "Attack +1, maximum HP +1, attack speed x1.05.\n\nA spirit adds a gift:\nHP +3"},
        {P::DarkSwordMan, Whip, Gift::Hp, "Attack +1, maximum HP +1 → Shield +1, attack speed x1.05.\n\nA spirit adds a gift:\nShield +3"},
        {P::DarkSwordMan, Heart, Gift::Empty, "Maximum HP +3, and heals as much → Shield +3."},
        {P::DarkSwordMan, Shackles, Gift::Empty, "Attack +5, maximum HP +3, shield +3 → Shield +6, but you are slow."},
        {P::DarkSwordMan, BrokenMirror, Gift::Empty, "Shield +6, but maximum HP -2 → Shield -2."},
        {P::Berserker, BrokenMirror, Gift::Empty, "Shield +6 → Heals 6 HP, but maximum HP -2."},
        {P::Berserker, AncientShield, Gift::Shield, "Block chance +4%, maximum HP +1, shield +2 → Maximum HP +3.\n\nA spirit adds a gift:\nMaximum HP +5"}};
    for (auto& [hero, kind, spirit, told] : cases) {
        services.Game->SwitchPlayer(hero);
        if (hero == P::Berserker) camp.Hero().SetHP(1);
        EXPECT_EQ(Told(kind, spirit), told) << Name(hero);
    }
    camp.Hero().SetHP(camp.Hero().GetMaxHP());
    EXPECT_EQ(Told(ColdHeart), "Shield +4 → Nothing.") << "nobody heals who is whole";
    EXPECT_EQ(Told(ColdHeart, Gift::Empty, When::Ever), "Shield +4 → Heals 4 HP.") << "perhaps it has just made her whole";

    services.Game->SwitchPlayer(P::DarkSwordMan);
    camp.Hero().SetShield(1);
    EXPECT_EQ(Told(Glass), "Attack +6, but maximum HP -3 → Nothing.") << "his last point stays";
    EXPECT_EQ(Told(Glass, Gift::Empty, When::Ever), "Attack +6, but maximum HP -3 → Shield -3.");
    EXPECT_EQ(Told(BrokenMirror), "Shield +6, but maximum HP -2 → Shield -2.") << "he pays of what he has just got";

    services.Game->SwitchPlayer(P::SwordMan);
    for (auto [vow, told] : {std::pair{AngelicDevotion, "Shield +4 → Nothing."}, {DevilPledge, "Shield +4 → Attack +4."}}) {
        services.Buffs->ClearBuffDebuff();
        services.Buffs->AlterOn(vow);
        EXPECT_EQ(Told(ColdHeart), told);
    }
}

// Each text has a place for it.
TEST(BlessingTexts, DoSoInEveryLanguage) {
    Camp camp;
    for (PlayerType hero : {PlayerType::SwordMan, PlayerType::DarkSwordMan, PlayerType::Berserker}) {
        services.Game->SwitchPlayer(hero);
        for (LanguageCode language : Kinds<LanguageCode>()) {
            services.Progression->SelectedLanguage(language);
            for (AlterType kind : Kinds<AlterType>()) {
                const Power& power = PowerOf(kind);
                const bool isOther = hero == PlayerType::DarkSwordMan ? power.health || power.costs : hero == PlayerType::Berserker && power.shield;
                EXPECT_EQ(Told(kind).find("→") != std::string::npos, isOther) << Name(language) << ", " << Name(hero) << ": " << Told(kind);
            }
        }
    }
}
