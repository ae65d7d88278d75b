#include <fmt/format.h>
#include <fmt/ranges.h>

#include <regex>

#include "../Camp.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "engine/platform/Platform.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "meta/BalanceAlterManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/MysticManager.h"
#include "ui/BalanceAlterPanel.h"
#include "ui/BlessingRow.h"
#include "ui/DestinyAlterPanel.h"
#include "ui/UIManager.h"

using enum BalanceAlterType;

namespace {

struct Life {
    int hp, maxHP, shield, strength;
    bool operator==(const Life&) const = default;
};
Life operator-(const Life& a, const Life& b) { return {a.hp - b.hp, a.maxHP - b.maxHP, a.shield - b.shield, a.strength - b.strength}; }
Life Now() {
    Player& hero = Camp::Hero();
    return {hero.HP(), hero.GetMaxHP(), hero.Shield(), hero.AttackDamagePlus + services.Buffs->run.earned.PlusAttackDamage};
}

// The coin falls as the test wants it.
void Flip(Camp& camp, BalanceAlterType subject, bool isBless) {
    BalanceAlterManager& altar = *services.BalanceAlter;
    altar.subject = subject;
    altar.used[Camp::Grid().curMap] = false;
    std::uint64_t seed = 0;
    do Random::Seed(++seed);
    while ((Random::Range(0, 2) == 1) != isBless);
    Random::Seed(seed);
    altar.BalanceAlterOn();
    camp.play.Wait(5.5);
}

bool TakeCard(MysticCardType card) {               // false: she never deals it
    for (int deal = 0; deal < 500; ++deal) {
        services.Mystic->RestoreRun();  // she deals anew
        const auto& cards = services.Mystic->CardType();
        if (const auto found = std::ranges::find(cards, card, &MysticCard::kind); found != cards.end())
            return services.Mystic->CardGet(static_cast<int>(found - cards.begin())), true;
    }
    return false;
}

}  // namespace

// What becomes of the swordsman, the dark swordsman, the berserker and the beggar by whoever helps or curses them: each as he
// is, under a devil's pledge and under an angel's devotion.
TEST(Health, ChangesByWhoIsHelped) {
    const std::string table = R"(
buys HP1             | hp 1       |           |           | never     | never          | never          | hp 1       |           |           | hp 1       |           |
buys HP2             | hp 2       |           |           | never     | never          | never          | hp 2       |           |           | hp 2       |           |
buys HP3             | hp 3       |           |           | never     | never          | never          | hp 3       |           |           | hp 3       |           |
buys MaxHP1          | hp 1 max 1 | attack 1  |           | shield 1  | attack 1       |                | hp 1 max 1 | attack 1  |           | hp 1 max 1 | attack 1  |
buys Shield2         | shield 2   | attack 2  |           | shield 2  | attack 2       |                | hp 2       | attack 2  |           | shield 2   | attack 2  |
buys Shield4         | shield 4   | attack 4  |           | shield 4  | attack 4       |                | hp 4       | attack 4  |           | shield 4   | attack 4  |
takes HPRecovery     | hp 4       | attack 4  |           | never     | never          | never          | hp 4       | attack 4  |           | hp 4       | attack 4  |
takes Shield         | shield 2   | attack 2  |           | shield 2  | attack 2       |                | never      | never     | never     | shield 2   | attack 2  |
takes GoldenHeart    | hp 2 max 2 | attack 2  |           | shield 2  |                |                | hp 2 max 2 | attack 2  |           | hp 2 max 2 | attack 2  |
takes Dagger         | attack 3   | attack 3  | attack 3  | attack 3  | attack 3       | attack 3       | attack 3   | attack 3  | attack 3  | attack 3   | attack 3  | attack 3
blessed Damage       | attack 10  | attack 10 | attack 10 | attack 10 | attack 10      | attack 10      | attack 10  | attack 10 | attack 10 | attack 10  | attack 10 | attack 10
cursed Damage        | attack -5  | attack -5 | attack -5 | attack -5 | attack -5      | attack -5      | attack -5  | attack -5 | attack -5 | attack -5  | attack -5 | attack -5
blessed PlayerShield | shield 5   | attack 5  |           | shield 5  | attack 5       |                | hp 5       | attack 5  |           | shield 5   | attack 5  |
cursed PlayerShield  | shield -3  |           |           | shield -3 | shield -1 dies | shield -1 dies |            |           |           | shield -3  |           |
blessed PlayerHP     | hp 3 max 3 | attack 3  |           | shield 3  | attack 3       |                | hp 3 max 3 | attack 3  |           | hp 3 max 3 | attack 3  |
cursed PlayerHP      | max -2     |           |           | shield -2 | shield -1 dies | shield -1 dies | max -2     |           |           | max -2     |           |
)";
    struct Deed { std::string name; std::function<bool(Camp&)> act; };  // false: he is never offered it
    std::vector<Deed> deeds;
    using Good = MonsterShopItemType;
    for (Good good : {Good::HP1, Good::HP2, Good::HP3, Good::MaxHP1, Good::Shield2, Good::Shield4})
        deeds.push_back({fmt::format("buys {}", Name(good)), [=](Camp&) {
            services.MonsterShop->shelves[Camp::Grid().curMap] = {.itemList = {{{good}, {good}, {good}}}, .isFilled = true};
            if (services.MonsterShop->IsSoldOut(0)) return false;
            return services.MonsterShop->PurchaseItem(0), true;
        }});
    using Card = MysticCardType;
    for (Card card : {Card::HPRecovery, Card::Shield, Card::GoldenHeart, Card::Dagger})
        deeds.push_back({fmt::format("takes {}", Name(card)), [=](Camp&) { return TakeCard(card); }});
    for (BalanceAlterType subject : {Damage, PlayerShield, PlayerHP})
        for (bool isBless : {true, false})
            deeds.push_back({fmt::format("{} {}", isBless ? "blessed" : "cursed", Name(subject)), [=](Camp& camp) { return Flip(camp, subject, isBless), true; }});

    std::vector<std::string> found;
    for (auto& deed : deeds) found.push_back(deed.name);
    for (PlayerType type : {PlayerType::SwordMan, PlayerType::DarkSwordMan, PlayerType::Berserker, PlayerType::Poor})
        for (AlterType oath : {AlterType::Total, AlterType::DevilPledge, AlterType::AngelicDevotion}) {
            std::unique_ptr<Camp> camp;
            for (std::size_t i = 0; i < deeds.size(); ++i) {
                if (!camp || !Camp::Hero().ExistHP()) {
                    camp.reset();
                    camp = std::make_unique<Camp>();
                    services.Game->SwitchPlayer(type);
                    services.Progression->Gold(10000);
                    if (oath != AlterType::Total) services.Buffs->AlterOn(oath);
                    services.Buffs->run.slots.resize(20, {AlterType::Fork});  // for her cards of health
                }
                Player& hero = Camp::Hero();
                if (oath == AlterType::Total && !hero.FightsOnShield()) hero.SetHP(hero.GetMaxHP() - 5);
                hero.SetShield(6);
                const Life before = Now();
                const bool isOffered = deeds[i].act(*camp);
                const Life change = Now() - before;
                std::string text = isOffered ? "" : "never ";
                for (auto [name, points] : {std::pair{"hp", change.hp}, {"max", change.maxHP}, {"shield", change.shield}, {"attack", change.strength}})
                    if (points != 0) text += fmt::format("{} {} ", name, points);
                found[i] += "| " + text + (hero.ExistHP() ? "" : "dies ");
            }
            services.Buffs->run.slots.clear();
        }
    const auto squeeze = [](const std::string& text) { return std::regex_replace(text, std::regex(" *(\\||\n) *"), "$1"); };
    EXPECT_EQ(squeeze(table), squeeze(fmt::format("\n{}\n", fmt::join(found, "\n"))));
}

TEST(Mystic, HerGoldCountsForTheRun) {
    Camp camp;
    const int before = services.Progression->Gold();
    while (services.Progression->Gold() == before) {
        services.Mystic->RestoreRun();  // she deals anew
        const auto& cards = services.Mystic->CardType();
        const auto pouch = std::ranges::find(cards, MysticCardType::GoldPocket, &MysticCard::kind);
        if (pouch != cards.end()) services.Mystic->CardGet(static_cast<int>(pouch - cards.begin()));
    }
    EXPECT_EQ(services.Game->stageGetGold, services.Progression->Gold() - before);
}

TEST(Mystic, HerGiftAtHomeOutlastsAnotherLevelAndGoesAlongWithAnotherHero) {
    for (auto [card, gain] : {std::pair{MysticCardType::Dagger, Life{0, 0, 0, 3}}, {MysticCardType::GoldenHeart, Life{2, 2, 0, 0}}}) {
        Camp camp;
        auto change = [] { services.DungeonMaster->DungeonLevelChange(3 - services.DungeonMaster->DungeonLevel()); };
        std::vector<Life> before;
        for (PlayerType hero : {PlayerType::Archer, PlayerType::SwordMan}) services.Game->SwitchPlayer(hero), before.push_back(Now());
        ASSERT_TRUE(TakeCard(card));
        EXPECT_EQ(Now() - before[1], gain);
        change();
        EXPECT_EQ(Now() - before[1], gain) << "the dungeon is another";
        services.Game->SwitchPlayer(PlayerType::Archer);
        EXPECT_EQ(Now() - before[0], gain);
        services.Game->SwitchPlayer(PlayerType::SwordMan);
        EXPECT_EQ(Now() - before[1], gain);
    }
}

TEST(Mystic, HerBlessingIsWorthToAnotherHeroWhatItIsToHim) {
    using enum PlayerType;
    constexpr std::pair<PlayerType, Life> heroes[] = {{SwordMan, {3, 3, 0, 0}}, {DarkSwordMan, {0, 0, 3, 0}}, {Archer, {3, 3, 0, 0}}};
    for (auto& [taker, own] : heroes) {
        Camp camp;
        std::map<PlayerType, Life> before;
        for (auto& [hero, gain] : heroes) services.Game->SwitchPlayer(hero), before[hero] = Now();
        services.Game->SwitchPlayer(taker);
        services.Buffs->AlterOn(AlterType::Heart);
        for (auto& [hero, gain] : heroes) {
            services.Game->SwitchPlayer(hero);
            EXPECT_EQ(Now() - before[hero], gain) << Name(taker) << " took it, " << Name(hero) << " has it";
        }
    }
}

// Shield is given but once, and he sets out with a whole one.
TEST(Mystic, HerGiftsOfShieldGoThroughTheGate) {
    for (auto [type, blessing, gain] : {std::tuple{PlayerType::SwordMan, AlterType::ColdHeart, 4}, {PlayerType::DarkSwordMan, AlterType::FriedEgg, 2}, {PlayerType::DarkSwordMan, AlterType::Glass, -3},
                                       {PlayerType::DarkSwordMan, AlterType::Total, 2}}) {
        Camp camp;
        services.Game->SwitchPlayer(type);
        const int before = Camp::Hero().Shield();
        blessing == AlterType::Total ? void(TakeCard(MysticCardType::GoldenHeart)) : services.Buffs->AlterOn(blessing);
        EXPECT_EQ(Camp::Hero().Shield(), before + gain) << Name(type);
        services.DungeonMaster->DungeonLevelChange(3 - services.DungeonMaster->DungeonLevel());
        EXPECT_EQ(Camp::Hero().Shield(), before + gain) << Name(type) << ", and the dungeon is another";
        Camp::Hero().Beside<PlayerMapChange>()->Leave(1, 0);
        camp.play.Until([] { return Camp::IsPlaying() && Camp::Room().mapIndex == 1; });
        EXPECT_EQ(Camp::Hero().Shield(), before + gain) << Name(type);
    }
}

TEST(Mystic, HasNothingMoreToSayAfterHerCard) {
    Camp camp;
    services.Progression->npcEscape[NPCType::Mystic] = 1;
    for (bool isShown : {false, true}) Camp::Room().ThisObject().SetActive(isShown);
    Camp::Stand(6, 2);
    services.Mystic->CardGet(0);
    camp.play.Wait(1).Key("Down").Wait(0.1);
    EXPECT_TRUE(camp.play.State()["panels"].empty());
    EXPECT_TRUE(Camp::Hero().thisAnimator->GetBool("Move")) << "he hops, or his step would seem lost";
}

TEST(Mystic, HerWickMayBeTriedOnThePuppet) {
    Camp camp;
    const auto& foes = Camp::Room().enemyList;
    const auto puppet = std::ranges::find_if(foes, [](auto& foe) { return foe->IsTrainingDummy(); });
    ASSERT_NE(puppet, foes.end());
    Camp::Stand((*puppet)->ThisNode->x, (*puppet)->ThisNode->y - 1);
    services.Buffs->BombWick(**puppet);
    camp.play.Wait(services.Buffs->Data().bombWickTimer + 0.5);
    EXPECT_FALSE((*puppet)->fuse->ActiveSelf()) << "it went off";
    EXPECT_EQ(Camp::Hero().HP(), Camp::Hero().GetMaxHP());
}

TEST(Mystic, HerPoisonHurtsNobodyAtHome) {
    Camp camp;
    services.Buffs->AlterOn(AlterType::Poison);
    camp.play.Wait(130);
    EXPECT_EQ(Camp::Hero().HP(), Camp::Hero().GetMaxHP()) << "he has read his books";
}

TEST(BalanceAltar, ThreatensNoHealthOfWhoLivesOnOnePoint) {
    Camp camp;
    services.BalanceAlter->subject = PlayerHP;
    services.Buffs->AlterOn(AlterType::DevilPledge);
    EXPECT_EQ(services.BalanceAlter->TextOf(false), services.Strings->GetString("NoGain"));
}

TEST(BalanceAltar, DealsInBlessingsAndFoes) {
    Camp camp;
    Flip(camp, BalanceAlterType::Alter, true);
    ASSERT_EQ(services.Buffs->run.slots.size(), 2);
    const InfoPopup& told = services.Ui->Get<InfoPopup>();
    camp.play.Wait(1.5);
    EXPECT_TRUE(IsShown(&told.ThisObject())) << "each is told for as long as it takes to read";
    EXPECT_EQ(told.title->Get(), InfoOf(services.Buffs->run.slots[1].kind).name);
    services.Buffs->AlterOn(AlterType::Fork);
    const std::size_t held = services.Buffs->run.slots.size();
    Flip(camp, BalanceAlterType::Alter, false);
    EXPECT_EQ(services.Buffs->run.slots.size(), held - 2);
    for (int i = 0; i < 2; ++i) Flip(camp, EnemyHP, false);
    EXPECT_FLOAT_EQ(services.BalanceAlter->EnemyHPRate, 1.44f);
}

// Where one hit fells him, a curse still takes no more than it says.
TEST(BalanceAltar, IsNoHit) {
    Camp camp;
    services.Game->SwitchPlayer(PlayerType::DarkSwordMan);
    services.Arcade->played = ArcadeMode::RageModePalace;
    Camp::Hero().SetShield(6);
    Flip(camp, PlayerHP, false);
    EXPECT_EQ(Camp::Hero().Shield(), 4);
}

// The hero stands still while it is in the air. One room has one coin, until a fire brings it back.
TEST(BalanceAltar, FlipsOnceInEachRoom) {
    Camp camp;
    BalanceAlterManager& altar = *services.BalanceAlter;
    services.Game->KeepRun();
    const BalanceAlterType subject = altar.BalanceType();
    BalanceAlterPanel& panel = services.Ui->Get<BalanceAlterPanel>();
    panel.Open();
    EXPECT_EQ(std::pair(panel.bless->Get(), panel.curse->Get()), std::pair(altar.TextOf(true), altar.TextOf(false)));
    EXPECT_TRUE(panel.flip->interactable);
    panel.Close();
    altar.BalanceAlterOn();
    const int y = camp.Hero().ThisNode->y;
    camp.play.Wait(0.3).Key("Down").Wait(0.6);
    EXPECT_EQ(camp.Hero().ThisNode->y, y);
    camp.play.Wait(6).Key("Down").Wait(0.6);
    EXPECT_EQ(camp.Hero().ThisNode->y, y - 1);
    const Life after = Now();
    altar.BalanceAlterOn();
    camp.play.Wait(6);
    EXPECT_EQ(Now(), after);
    EXPECT_EQ(altar.BalanceType(), subject);
    panel.Open();
    EXPECT_FALSE(panel.flip->interactable);
    panel.Close();
    services.Game->RestoreRun();
    EXPECT_FALSE(altar.IsUsed());

    altar.BalanceAlterClear();
    services.Game->SwitchPlayer(PlayerType::Berserker);
    for (int i = 0; i < 100; ++i, altar.BalanceAlterClear()) ASSERT_NE(altar.BalanceType(), PlayerShield);
}

TEST(DestinyAltar, TurnsFateForAFortune) {
    Camp camp;
    Infomation& profile = *services.Progression;
    auto decide = [&](DungeonMaster master, int gold) {
        profile.Gold(gold);
        services.Ui->Get<DestinyAlterPanel>().Open();
        camp.play.Wait(0.5).Press(fmt::format("Master_{}", Name(master))).Wait(0.1).Press("Confirm").Wait(0.5);
    };
    auto isInBook = [&](const char* monster) {
        services.MonsterBook->OpenMonsterBook();
        camp.play.Wait(0.5);
        const bool isThere = bool(Objects::Named(monster));
        camp.play.Press("Leave").Wait(0.3);
        return isThere;
    };
    EXPECT_TRUE(isInBook("Monster_Princess"));
    decide(DungeonMaster::Prince, 9999);
    EXPECT_TRUE(camp.play.State()["panels"].empty() && profile.DestinyAlter == 1 && profile.Gold() == 9999) << "he stays";
    decide(DungeonMaster::Princess, 9999);
    EXPECT_EQ(std::pair(profile.DungeonMasterType(), profile.Gold()), std::pair(DungeonMaster::Prince, 9999));
    services.Ui->CloseTopPopup();              // what is missing
    camp.play.Wait(0.3).Press("Leave").Wait(0.3);
    decide(DungeonMaster::Princess, 10000);
    EXPECT_EQ(std::pair(profile.DungeonMasterType(), profile.Gold()), std::pair(DungeonMaster::Princess, 0));
    camp.play.Wait(1).Touch(270, 300).Wait(1);
    EXPECT_TRUE(camp.play.State()["panels"].empty() && !services.Ui->Holds(Act::Steps));
    EXPECT_TRUE(isInBook("Monster_Prince") && !isInBook("Monster_Princess"));
}

TEST(GoldenGhoulStatue, ListensOnce) {
    Camp camp;
    Platform::isOnline = true;
    Camp::Stand(6, 7);
    camp.play.Key("Up").Wait(0.6).Press("Offer").Wait(0.5);
    EXPECT_TRUE(services.Game->OnGoldenGhoulStatue());
    EXPECT_EQ(Enemy_GoldenGhoul::floorCount, 34);
    camp.play.Key("Up").Wait(0.1);
    EXPECT_TRUE(camp.play.State()["hero"]["busy"]) << "he hops, as before all that takes nothing more";
    camp.play.Wait(0.5);
    EXPECT_TRUE(camp.play.State()["panels"].empty());
    Platform::isOnline = false;
}
