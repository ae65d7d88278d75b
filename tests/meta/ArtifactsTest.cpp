#include "../bosses/Duel.h"
#include "../characters/Arena.h"
#include "TemporaryFolder.h"
#include "Tuned.h"
#include "characters/Hits.h"
#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "data/ArcadeTypes.h"
#include "data/ArtifactData.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "engine/platform/Platform.h"
#include "flow/ArcadeManager.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferGrants.h"
#include "platform/Manager.h"
#include "ui/ArtifactTexts.h"
#include "world/Item.h"

using Levels = std::array<int, 8>;

namespace {

// A time server, whose clock the player can't turn
struct RightTime : TimeService {
    static DateTime Now() { return DateTime(2025, 3, 30, 0, 50, 0, DateTime::Kind::Utc) + Passed(); }
    static double Passed() { return Clock::RealTime() - start; }
    static inline double start = 0;
    Task<DateTime> Ask() override {
        co_await Reply();
        co_return Now().WholeSeconds();
    }
};

class ArtifactsTest : public testing::Test {
protected:
    ArtifactsTest() {
        Platform::UseEmbedded(folder.path, "");
        Platform::time = std::make_shared<RightTime>();
        RightTime::start = Clock::RealTime();
        DateTime::SetUtcNow(RightTime::Now());
        Store::SetInt("Gold", 3500);
        Store::SetText("Inventory", "SilverKey_1;Artifact0_25;Artifact1_9");
    }
    ~ArtifactsTest() override { unsetenv("TZ"), tzset(), Platform::Close(); }

    static int Has(InventoryItemType item) { return services.Inventory->GetItemCount(item); }
    // What he owns of the first artifact: gold, pieces, level, and whether it is being made
    static Levels Owned() {
        return {services.Progression->Gold(), Has(InventoryItemType::Artifact0), ArtifactManager::Level(0), ArtifactManager::MakingArtifactIndex};
    }
    static void TurnClock(double hours, const char* zone) {
        setenv("TZ", zone, 1), tzset();
        DateTime::SetUtcNow(DateTime::UtcNow() + hours * 3600);
    }
    static double Left() { return services.Artifacts->MakingTimeLeft().value_or(-1); }

    TemporaryFolder folder;
};

}  // namespace

// ---- What they add ----

TEST(Artifacts, AddWhatTheirStoredLevelsSay) {
    Store::SetText("Inventory", "Artifact0_3;Artifact1_10");
    Store::SetText("Artifact", "3;10;0;0;2;0;9;x");
    Store::SetText("Stone", "7;3;-4;x;60;1;2;60;9;9");
    Store::SetInt("MakingArtifactIndex", 99);
    Store::SetInt("SelectedUpgradeArtifactIndex", -7);
    const Tuned<ArtifactData> numbers("Default", {.stone1Attack = 0.2f, .stone8Sheld = 0.1f});
    Camp camp;
    const ArtifactManager& all = *services.Artifacts;
    EXPECT_EQ(ArtifactManager::Artifact(), (Levels{3, 10, 0, 0, 2, 0, 5, 0}));
    EXPECT_EQ(ArtifactManager::Stone(), (Levels{7, 3, 0, 0, 60, 1, 2, 60}));
    EXPECT_EQ(std::pair(ArtifactManager::MakingArtifactIndex(), ArtifactManager::selectedUpgradeArtifactIndex()), std::pair(-1, -1));
    EXPECT_EQ(std::tuple(all.isArtifact1, all.isArtifact2, all.isArtifact3, all.isArtifact4), std::tuple(true, false, true, false));
    EXPECT_EQ(std::tuple(all.artifactAttack, all.artifactShield, all.artifactDefenseRate), std::tuple(4, 1, 0)) << "pieces give nothing beside their artifact";
    EXPECT_FLOAT_EQ(all.artifactDarkSlashRate, 14);
    EXPECT_EQ(std::tuple(all.stoneAttack, all.stoneShield, all.stoneAttackSpeed), std::tuple(1, 5, 1));
    EXPECT_FLOAT_EQ(all.stoneDefenseRate, 0.6f);
    EXPECT_FLOAT_EQ(all.stoneVampireRate, 2.5f) << "no more than the highest level";
    for (auto [stone, isKnown] : {std::pair{5, true}, {2, false}}) EXPECT_EQ(StoneInfo(stone).name == StoneName(stone), isKnown) << stone;

    Store::SetInt("PlayerLevel_Dwarf", 5);
    services.Game->SwitchPlayer(PlayerType::Dwarf);
    EXPECT_GT(all.stoneVampireRate, 2.5f);
    services.Game->SwitchPlayer(PlayerType::SwordMan);
    EXPECT_FLOAT_EQ(all.stoneVampireRate, 2.5f);
}

// Whoever played before, also one whose stones are worth more.
TEST(Artifacts, GiveEachHeroHisOwnShield) {
    Store::SetText("Stone", "0;0;0;0;0;0;0;50");
    const Tuned<ArtifactData> numbers("Default", {.stone8Sheld = 0.1f});
    for (auto [key, value] : {std::pair{"PlayerLevel_Dwarf", 5}, {"PlayerPlusLevel_Dwarf", 5}, {"PlayerUltimateSkill_Dwarf", 2}}) Store::SetInt(key, value);
    Camp camp;
    using enum PlayerType;
    for (PlayerType hero : {Dwarf, SwordMan, Dwarf, DarkSwordMan, Dwarf, Berserker, SwordMan}) {
        services.Game->SwitchPlayer(hero);
        const int stones = hero == Dwarf ? 6 : 5;
        EXPECT_EQ(services.Artifacts->stoneShield, stones);
        EXPECT_EQ(Camp::Hero().Shield(), hero == Berserker ? 0 : Camp::Hero().FullShield()) << Name(hero);
    }
}

TEST(Artifacts, GiftsAreNeverLost) {
    Camp camp;
    ArtifactManager& all = *services.Artifacts;
    AchieveManager& medals = *services.Achievements;
    Infomation& profile = *services.Progression;
    auto owned = [&] { return std::tuple(ArtifactManager::Stone()[2], profile.Gold()); };
    const int gold = profile.Gold();
    all.AddStone(2, 48);
    EXPECT_TRUE(all.IsNew(ArtifactManager::artifacts + 2));
    services.Game->KeepRun();
    all.AddStone(2, 5);
    EXPECT_EQ(owned(), std::tuple(50, gold + 30));
    EXPECT_EQ(medals.AchieveCount[Achieve::StoneMaxLevelCount], 1);
    services.Game->RestoreRun();
    EXPECT_EQ(owned(), std::tuple(48, gold)) << "as the fire had it";
    EXPECT_FALSE(all.IsNew(ArtifactManager::artifacts + 2));
    all.AddStone(2, 1);
    EXPECT_EQ(medals.AchieveCount[Achieve::StoneMaxLevelCount], 1) << "a medal stays his";
    all.AddStoneForCoupon(2, 5);
    EXPECT_EQ(owned(), std::tuple(50, gold + 40));
    services.Game->RestoreRun();
    EXPECT_EQ(owned(), std::tuple(49, gold + 40)) << "a coupon's stay";

    ArtifactManager::Stone = EightLevels{{0, 50, 49, 10, 10, 10, 10, 10}};
    EXPECT_EQ(all.AddAllStonesWithoutPresentationForCoupon(5), 90);
    EXPECT_EQ(ArtifactManager::Stone(), (Levels{5, 50, 50, 15, 15, 15, 15, 15}));
    EXPECT_THROW(all.AddAllStonesWithoutPresentationForCoupon(0), OutOfRangeError);

    all.AddArtifact(1, 2);
    EXPECT_TRUE(all.IsNew(1) && ArtifactManager::IsFound(1) && all.artifactShield == 1);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::Artifact1), 2);
    all.AddArtifactWithoutPresentationForCoupon(1, 3);
    services.Game->RestoreRun();
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::Artifact1), 3);
    for (auto [index, count] : {std::pair(8, 1), {2, 0}, {-1, 1}}) EXPECT_THROW(all.AddArtifactWithoutPresentationForCoupon(index, count), OutOfRangeError);
    EXPECT_EQ(all.AddArtifactWithoutPresentationForCoupon(4, 99), ArtifactManager::Data().maxArtifactLevel) << "a start would take more away";
    EXPECT_EQ(ArtifactManager::Level(0), ArtifactManager::Data().maxArtifactLevel);
    for (int whole : {4, 5, 6, 7}) {
        EXPECT_EQ(medals.AchieveCount[Achieve::MakeArtifactAll], 0);
        all.AddArtifact(whole);
    }
    EXPECT_EQ(medals.AchieveCount[Achieve::MakeArtifactAll], 1);
}

TEST(Artifacts, AreWhatStrongBossesCarry) {
    int artifact = 0;
    for (const char* boss : {"Gorgon", "Gaurdian", "VoidKnight"}) {
        Duel duel(boss);
        for (auto& foe : std::vector(Camp::Room().enemyList))
            if (foe && foe->isBoss) foe->FinishOff();
        Ref<Item> pieces;
        bool isGoldThere = false;
        for (auto& item : Objects::All<Item>()) {
            if (Int(item->itemType) - Int(ItemType::Artifact1_Piece) == artifact) pieces = item;
            isGoldThere |= item->itemType == ItemType::Gold;
        }
        ASSERT_TRUE(pieces && isGoldThere) << boss;
        const int count = pieces->itemValue;
        EXPECT_TRUE(count == 2 || count == 3) << count;
        duel.play->Wait(4);
        Camp::Hero().ThisObject().Position(pieces->ThisObject().Position());
        duel.play->Wait(0.5);
        EXPECT_EQ(ArtifactManager::Pieces(artifact++), count) << boss;
    }
}

// Each has its own chance; in the arcade none has.
TEST(Artifacts, WorkInTheFight) {
    Camp camp;
    ASSERT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Until([] { return Camp::IsPlaying() && !Camp::Room().enemyList.empty(); }, 30);
    Player& hero = Camp::Hero();
    Enemy& foe = *Camp::Room().enemyList[0];
    foe.MaxHP = 1000;
    for (int whole : {4, 5, 6}) services.Artifacts->AddArtifact(whole, 3);
    auto fight = [&](ArcadeMode mode) {
        services.Arcade->played = mode;
        std::array<int, 3> worked{};
        for (int i = 0; i < 1000; ++i) {
            foe.SetHP(1000), hero.SetHP(14), foe.Stone = foe.IsBlinkTrap = hero.IsBlink = false;
            const std::size_t flying = Objects::All<Projectile>().size();
            services.Buffs->PlayerAttack(foe, false, Direction::Up);
            worked[0] += foe.Stone;
            worked[2] += Objects::All<Projectile>().size() > flying;
            Harm(hero, {.damage = 1, .by = &foe});
            worked[1] += foe.HP() == 990;
        }
        return worked;
    };
    const auto [petrified, reflected, slashes] = fight(ArcadeMode::Total);
    EXPECT_NEAR(petrified, 50, 25);
    EXPECT_NEAR(reflected, 70, 30);
    EXPECT_NEAR(slashes, 120, 40);
    EXPECT_EQ(fight(ArcadeMode::RageModePalace), (std::array<int, 3>{}));
}

TEST(Artifacts, ADarkSlashCutsThroughARowUpToAWall) {
    Arena arena;
    Player& hero = arena.Enter("SwordMan", {1, 1});
    Arena::Pass(0.1);
    hero.Direction(Direction::Right);
    std::vector<Enemy*> row;
    for (int x : {2, 4, 6}) row.push_back(&arena.PlaceMonster({static_cast<float>(x), 1}, 100));
    row[1]->SetShield(3);
    arena.At(5, 1)->tile->TileType = TileType::Wall;
    hero.Accuracy = 100;
    arena.artifacts.DarkSlash();
    Arena::Pass(0.15);
    EXPECT_EQ(std::tuple(row[0]->HP(), row[1]->Shield()), std::tuple(100 - hero.GetDamage(), 3));
    Arena::Pass(1);
    EXPECT_EQ(std::tuple(row[0]->HP(), row[1]->HP(), row[1]->Shield(), row[2]->HP()), std::tuple(100 - hero.GetDamage(), 100, 0, 100));
}

// ---- One is being made ----

// In the night in which Europe's clocks are set forward, he turns his, while he plays and between two starts.
TEST_F(ArtifactsTest, TakeTenMinutesWhateverTheDevicesClockSays) {
    double start = 0;
    {
        Camp camp;
        Play& play = camp.play;
        play.Wait(0.5);
        services.Dialogs->Play(NPCType::FortuneTeller);
        play.Wait(0.5).Press("Artifact_1").Wait(0.1).Press("Make").Wait(0.5);
        EXPECT_EQ(Has(InventoryItemType::Artifact1), 9) << "one is missing";
        play.Press("Confirm").Wait(0.5).Press("Artifact_0").Wait(0.1).PressTwice("Make");
        start = RightTime::Passed();
        services.Artifacts->MakeArtifactStart();
        EXPECT_EQ(Owned(), (Levels{2500, 15, 0, 4}));
        EXPECT_NEAR(play.State()["craft"]["left"].get<double>(), 600, 2);
    }
    for (auto [hours, zone] : {std::pair(24.0, "CET-1CEST,M3.5.0,M10.5.0/3"), {-24.0, "KST-9"}, {24.0, "HST10"}}) {
        TurnClock(hours, zone);
        Camp camp;
        for (bool isAgain : {false, true}) {
            if (isAgain) TurnClock(-hours, "UTC"), services.ServerTime->RequestTrustedServerTime();
            camp.play.Wait(90);
            EXPECT_NEAR(Left(), std::max(0.0, 600 - (RightTime::Passed() - start)), 2) << hours << zone << isAgain;
        }
    }
}

TEST_F(ArtifactsTest, AreReadyForWhoComesBackLater) {
    struct Case { const char *start, *end; double left; } cases[] = {
        {"2025-03-30T00:30:00.0000000+00:00", "2025-03-30T00:40:00.0000000+00:00", 0},
        {"2025-03-30T09:46:00.0000000+09:00", "2025-03-30T09:56:00.0000000+09:00", 360},  // stored in another zone
        {"2025-03-30T00:50:30.0000000Z", "2025-03-30T01:00:30.0000000Z", 630},            // the trusted time is to the second, more or less
        {"2025-03-30T00:55:00.0000000Z", "2025-03-30T01:05:00.0000000Z", 600},            // damaged: it begins anew
        {"2025-03-30T00:40:00.0000000Z", "2025-03-30T00:50:02.0000000Z", 600}, {"", "tomorrow", 600}};
    for (auto& [start, end, left] : cases) {
        RightTime::start = Clock::RealTime();
        Store::SetInt("MakingArtifactIndex", 4);
        Store::SetText("MakingArtifactStartTimer", start);
        Store::SetText("MakingArtifactEndTimer", end);
        Camp camp;
        camp.play.Wait(0.1);
        EXPECT_NEAR(Left(), left, 4) << start;
    }
}

TEST_F(ArtifactsTest, AreHisBeforeTheyAreShown) {
    TaskSource<> answer = Replies::Hold(NAME_OF(TimeService, Ask));
    Camp camp;
    Play& play = camp.play;
    ArtifactManager& all = *services.Artifacts;
    services.Dialogs->Play(NPCType::FortuneTeller);
    play.Wait(0.5).Press("Artifact_0").Wait(0.1).Press("Make").Wait(0.5);
    EXPECT_EQ(Owned(), (Levels{3500, 25, 0, -1})) << "nobody knows the time";
    play.Press("Confirm").Wait(0.5).Key("Escape").Wait(0.5);
    Replies::Free(NAME_OF(TimeService, Ask)), answer.Complete();
    play.Wait(0.5);

    all.MakeArtifactStart();
    for (int i = 0; i < 2; ++i) all.GetArtifact();
    EXPECT_EQ(Owned(), (Levels{2500, 15, 1, -1}));
    play.Wait(2).Touch(270, 300).Wait(0.5);
    EXPECT_TRUE(all.IsNew(0) && play.State()["panels"].empty());

    all.SelectArtifact(0);
    all.MakeArtifactStart();
    all.AddArtifact(4, 4);  // meanwhile it has reached its highest level
    EXPECT_EQ(Owned(), (Levels{1500, 5, 5, 4}));
    all.GetArtifact();
    EXPECT_EQ(Owned(), (Levels{2500, 15, 5, -1}));
    all.SelectArtifact(0);
    all.MakeArtifactStart();
    EXPECT_EQ(Owned(), (Levels{2500, 15, 5, -1}));
    RewardOfferGrants::ArtifactReward();
    EXPECT_EQ(Owned(), (Levels{2500, 15, 5, -1}));
}
