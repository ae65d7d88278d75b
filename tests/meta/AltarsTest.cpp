#include <fmt/format.h>

#include "../Camp.h"
#include "combat/BuffDebuffManager.h"
#include "data/Infomation.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "engine/services/Platform.h"
#include "meta/BalanceAlterManager.h"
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

}  // namespace

TEST(BalanceAltar, ChangesEachHeroAsItSays) {
    using enum PlayerType;
    struct Case { PlayerType hero; BalanceAlterType subject; Life bless, curse; bool isPledged = false; };
    const Case cases[] = {{SwordMan, PlayerHP, {3, 3, 0, 0}, {-2, -2, 0, 0}}, {SwordMan, PlayerShield, {0, 0, 5, 0}, {0, 0, -3, 0}},
                          {SwordMan, Damage, {0, 0, 0, 10}, {0, 0, 0, -5}},   {DarkSwordMan, PlayerHP, {0, 0, 3, 0}, {0, 0, -2, 0}},
                          {DarkSwordMan, PlayerShield, {0, 0, 5, 0}, {0, 0, -3, 0}}, {Berserker, PlayerHP, {3, 3, 0, 0}, {-2, -2, 0, 0}},
                          {Poor, PlayerShield, {0, 0, 5, 0}, {0, 0, -3, 0}},  {SwordMan, PlayerHP, {0, 0, 0, 3}, {0, 0, 0, 0}, true}};
    for (auto& [type, subject, bless, curse, isPledged] : cases) {
        Camp camp;
        services.Game->SwitchPlayer(type);
        camp.Hero().SetShield(6);
        if (isPledged) services.Buffs->AlterOn(AlterType::DevilPledge);
        for (bool isBless : {true, false}) {
            const Life before = Now();
            Flip(camp, subject, isBless);
            const Life change = Now() - before;
            EXPECT_EQ(change, isBless ? bless : curse) << Name(type) << " " << Name(subject) << isBless << ": " << change.hp << " " << change.maxHP << " " << change.shield << " " << change.strength;
        }
    }
}

TEST(BalanceAltar, DealsInBlessingsAndFoes) {
    Camp camp;
    Flip(camp, BalanceAlterType::Alter, true);
    EXPECT_EQ(services.Buffs->run.slots.size(), 2);
    services.Buffs->AlterOn(AlterType::Fork);
    const std::size_t held = services.Buffs->run.slots.size();
    Flip(camp, BalanceAlterType::Alter, false);
    EXPECT_EQ(services.Buffs->run.slots.size(), held - 2);
    for (int i = 0; i < 2; ++i) Flip(camp, EnemyHP, false);
    EXPECT_FLOAT_EQ(services.BalanceAlter->EnemyHPRate, 1.44f);
}

// The hero stands still while it is in the air. One room has one coin, until a fire brings it back.
TEST(BalanceAltar, FlipsOnceInEachRoom) {
    Camp camp;
    BalanceAlterManager& altar = *services.BalanceAlter;
    services.Game->KeepRun();
    const BalanceAlterType subject = altar.BalanceType();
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
}

TEST(GoldenGhoulStatue, ListensOnce) {
    Camp camp;
    Platform::isOnline = true;
    Camp::Stand(6, 7);
    camp.play.Key("Up").Wait(0.6).Press("Offer").Wait(0.5);
    EXPECT_TRUE(services.Game->OnGoldenGhoulStatue());
    EXPECT_EQ(Enemy_GoldenGhoul::floorCount, 34);
    camp.play.Key("Up").Wait(0.6);
    EXPECT_TRUE(camp.play.State()["panels"].empty());
    Platform::isOnline = false;
}
