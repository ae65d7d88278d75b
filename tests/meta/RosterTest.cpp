#include <gtest/gtest.h>

#include <map>
#include <random>

#include "Camp.h"
#include "Robot.h"
#include "TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "data/StringManager.h"
#include "dungeon/MapLobby.h"
#include "engine/platform/Platform.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/PlayerSelect.h"
#include "platform/Manager.h"
#include "tutorial/TutorialPetManager.h"
#include "ui/Alram.h"
#include "ui/PriceTag.h"
#include "ui/ResultView.h"
#include "ui/RosterPanel.h"
#include "ui/UIManager.h"

namespace {

struct Roster : testing::Test {
    void SetUp() override {
        for (PlayerType hero : Kinds<PlayerType>()) Infomation::playerUnlock[hero] = 1;
    }
    void TearDown() override { Store::Close(); }
    static void Set(PlayerType hero, int level, int pieces) { Infomation::playerLevel[hero] = level, Infomation::playerPiece[hero] = pieces; }
    static void SetAll(const auto& heroes, int level) {
        for (PlayerType hero : heroes) Infomation::playerLevel[hero] = level;
    }
};

TEST_F(Roster, PiecesBecomeLevels) {
    using enum PlayerType;
    struct Case { int level, pieces, more, levelAfter, piecesAfter, priceAfter; };
    for (const Case& each : {Case{0, 8, 4, 0, 12, 2000}, {0, 18, 4, 1, 2, 7000}, {0, 16, 8, 1, 4, 6500}, {4, 56, 4, 5, 60, 0}, {5, 60, 4, 5, 60, 0}}) {
        Set(Monk, each.level, each.pieces);
        EXPECT_EQ(PlayerSelect::AddPieces(Monk, each.more), each.level == 4);
        EXPECT_EQ(Infomation::playerLevel[Monk], each.levelAfter);
        EXPECT_EQ(Infomation::playerPiece[Monk], each.piecesAfter);
        EXPECT_EQ(PlayerSelect::expBuyLevelPrice(Monk).gold, each.priceAfter);
    }
}

// A level beyond the last can be seen once he has the experience. An arrow calls him when he has the materials, too.
TEST_F(Roster, AnArrowCallsWhoHasAllForTheNextLevel) {
    using enum InventoryItemType;
    Camp camp;
    Set(PlayerType::SwordMan, Infomation::maxLevel, 0);
    Infomation::playerPlusExperience[PlayerType::SwordMan] = Infomation::playerPlusLevelNeedExp[0];
    RosterPanel& roster = services.Ui->Get<RosterPanel>();
    roster.Open();
    camp.play.Wait(0.5);
    EXPECT_TRUE(roster.plusLevelUp->IsActive());
    EXPECT_FALSE(roster.plusLevelUp->Child("Ready")->IsActive());
    for (auto item : {MonsterEssence3, MonsterEssence4, MonsterEssence5, PhotonCore}) services.Inventory->SetItem(item, 30);
    roster.Refresh();
    EXPECT_TRUE(roster.plusLevelUp->Child("Ready")->IsActive());
}

TEST_F(Roster, WhoIsAtHisLastLevelIsSummonedNoMore) {
    const auto normal = PlayerSelect::gachaNormalPlayerList(), special = PlayerSelect::gachaSpecialPlayerList();
    EXPECT_EQ(normal.size(), 16u);
    EXPECT_EQ(special.size(), 10u);
    EXPECT_FLOAT_EQ(PlayerSelect::gachaSpecialRate(), 6.875f);
    SetAll(normal, Infomation::maxLevel);
    EXPECT_EQ(PlayerSelect::gachaSpecialRate(), 100);
    SetAll(special, Infomation::maxLevel);
    EXPECT_EQ(PlayerSelect::gachaSpecialRate(), 0);
    Infomation::playerUnlock[normal[3]] = 0;  // whom he hasn't is there, whatever his level
    EXPECT_EQ(PlayerSelect::gachaNormalPlayerList(), std::vector{normal[3]});
}

TEST_F(Roster, ASummonPromisesOnlyWhoCanCome) {
    Infomation::playerUnlock[PlayerType::Queen] = 0;  // nobody can summon her
    EXPECT_FALSE(PlayerSelect::MayBringNewHero());
    Infomation::playerUnlock[PlayerType::Monk] = 0;
    EXPECT_TRUE(PlayerSelect::MayBringNewHero());
}

// Each hero of a group comes as often as the others, and the special ones together in 6.875 of 100 summons.
TEST_F(Roster, WhoComesFollowsTheChances) {
    constexpr int summons = 100'000;
    std::map<PlayerType, int> came;
    for (int i = 0; i < summons; ++i) ++came[PlayerSelect::Draw(SummonType::Gold)];
    auto share = [&](PlayerType hero) { return 100.0 * came[hero] / summons; };
    for (PlayerType hero : PlayerSelect::gachaNormalPlayerList()) EXPECT_NEAR(share(hero), 93.125 / 16, 0.4) << Name(hero);
    for (PlayerType hero : PlayerSelect::gachaSpecialPlayerList()) EXPECT_NEAR(share(hero), 0.6875, 0.15) << Name(hero);
    EXPECT_FALSE(came.contains(PlayerType::Queen));
}

TEST_F(Roster, PetsComeByTheChancesOfTheirGrades) {
    constexpr int summons = 100'000;
    std::map<PetType, int> came;
    for (int i = 0; i < summons; ++i) ++came[PlayerSelect::DrawPet()];
    struct Grade { double chance; int pets; };
    constexpr Grade grades[] = {{60, 7}, {35, 11}, {4.95, 11}, {0.05, 3}};
    for (PetType pet : Kinds<PetType>()) {
        const auto [chance, pets] = grades[PlayerSelect::GradeOf(pet) - 1];
        const double share = chance / pets, spread = std::sqrt(share * 100 / summons);
        EXPECT_NEAR(100.0 * came[pet] / summons, share, 4 * spread) << Name(pet);
    }
}

TEST_F(Roster, ADeveloperSpoilsNoSavedGame) {
    Camp camp;
    services.PlayerSelection->tempSelectPlayerType = PlayerType::Archer;
    services.PlayerSelection->PlusLevelCheat();
    EXPECT_EQ(Infomation::playerPlusLevel[PlayerType::Archer], Infomation::maxPlusLevel);
    EXPECT_EQ(Store::GetInt("PlayerLevel_Archer") + Store::GetInt("PlayerPlusLevel_Archer"), 0);
}

// ---- At the camp fire ----

struct FireSide : testing::Test {
    static PlayerGachaData& Data() { return const_cast<PlayerGachaData&>(PlayerSelect::gachaData()); }
    void SetUp() override { Store::SetInt("Gold", 10'000); }
    void TearDown() override { Data().opensAllHeroes = true; }

    void Enter() {
        camp.emplace();
        Camp::Stand(4, 4);
        camp->play.Key("Up").Until([this] { return camp->play.Shows("Summon"); });
    }
    nlohmann::json Hero(const std::string& name) const { return camp->play.State()["roster"]["heroes"][name]; }
    std::optional<Camp> camp;
};

TEST_F(FireSide, APlayerLevelsAHeroAndTakesHimAlong) {
    Enter();
    Play& play = camp->play;
    play.Press("Hero_Monk").PressTwice("BuyPieces").Wait(0.6);
    EXPECT_EQ(Hero("Monk")["pieces"], 8) << "he touched it twice in haste";
    play.Press("BuyPieces").Wait(0.6);
    play.Press("BuyLevel").Wait(0.5);
    EXPECT_EQ(Hero("Monk")["level"], 1);
    EXPECT_EQ(play.State()["gold"], 10'000 - 2 * 2000 - 4 * 250);
    play.Press("Welcome").Wait(0.5).Press("Choose").Wait(0.5);
    EXPECT_EQ(play.State()["hero"]["type"], "Monk");
    EXPECT_EQ(play.State()["hero"]["level"], 1);
    EXPECT_TRUE(play.State()["panels"].empty());
}

TEST_F(FireSide, WhoHasWonALevelReadsWhatTheNextOneBrings) {
    using enum PlayerType;
    Enter();
    const Object& ahead = *services.Ui->Get<ResultView>().ahead;
    struct Case { PlayerType hero; int level, pieces, plusLevel, experience; const char *brings, *takes; };
    for (const Case& each : {Case{Monk, 1, 0, 0, 0, "Monk_Level2Info", "7500"}, {Poor, 4, 20, 0, 0, "Poor_Level5Info", "10000"}, {Monk, 5, 60, 0, 0, "PlusLevel1_Info", ""},
                             {Monk, 5, 60, 1, 3000, "PlusLevel3_Info", ""}, {Poor, 5, 60, 1, 0, "Poor_Level1Info", ""}, {Monk, 5, 60, 5, 0, "", ""}}) {
        Infomation::playerLevel[each.hero] = each.level, Infomation::playerPiece[each.hero] = each.pieces;
        Infomation::playerPlusLevel[each.hero] = each.plusLevel, Infomation::playerPlusExperience[each.hero] = each.experience;
        services.PlayerSelection->Show(HeroGain{each.hero, each.plusLevel ? HeroGain::PlusLevel : HeroGain::Pieces, each.level - 1});
        camp->play.Wait(0.5);
        EXPECT_EQ(ahead.ActiveSelf(), *each.brings != 0);
        if (*each.brings) EXPECT_EQ(ahead.Child("Text")->Find<Text>()->Get(), services.Strings->GetString(each.brings));
        EXPECT_EQ(ahead.Child("Price")->IsActive(), *each.takes != 0) << "beyond his last level it takes more than gold";
        if (*each.takes) EXPECT_EQ(ahead.Child("Price")->Find<PriceTag>()->number->Get(), each.takes);
        camp->play.Press("Welcome").Wait(0.5);
    }
}

TEST_F(FireSide, TheFirstSummonOfAPlayerWithFewHeroesBringsANewOne) {
    Data().opensAllHeroes = false;
    for (PlayerType hero : {PlayerType::SwordMan, PlayerType::Archer, PlayerType::Magician, PlayerType::Theif}) Infomation::playerUnlock[hero] = 1;
    Enter();
    Play& play = camp->play;
    EXPECT_FALSE(Hero("Monk")["open"]);
    play.Press("Summon");
    const auto isOpen = [](auto& hero) { return hero["open"].template get<bool>(); };
    EXPECT_EQ(std::ranges::count_if(play.State()["roster"]["heroes"], isOpen), 5) << "he is there before anything is shown";
    EXPECT_TRUE(play.State()["roster"]["busy"]);
    play.Wait(0.4).Press("Skip").Wait(0.5).Press("Welcome").Until([&] { return !play.State()["roster"]["busy"]; }, 0.5);
}

// The promise waits for gold, the free summon for nobody.
TEST_F(FireSide, WhoCantPayIsNotKeptFromAFreeSummon) {
    TemporaryFolder folder;
    Platform::UseEmbedded(folder.path, "");    // it knows the time
    Data().opensAllHeroes = false;
    for (PlayerType hero : {PlayerType::SwordMan, PlayerType::Archer}) Infomation::playerUnlock[hero] = 1;
    Infomation::FirstCampGoldSummonState = 1;
    Store::SetInt("Gold", 100);
    Enter();
    Play& play = camp->play;
    play.Press("Summon").Wait(0.2);
    EXPECT_TRUE(play.State()["roster"]["busy"]);
    EXPECT_EQ(play.State()["gold"], 100);
    EXPECT_TRUE(PlayerSelect::PromisesNewHero());
    camp.reset();
    Platform::Close();
}

TEST_F(FireSide, APlayerWinsPetsAndTakesOneAlong) {
    for (PetType pet : Kinds<PetType>()) Store::SetInt("PetUnlock_" + std::string(Name(pet)), pet != PetType::Crow && pet != PetType::Crown);
    for (auto& [key, value] : {std::pair{"PetEscape", 1}, {"TutorialPet", 2}}) Store::SetInt(key, value);
    Store::SetText("Inventory", "SkinToken_120;SpiritCore_6");
    Enter();
    Play& play = camp->play;
    auto has = [&](const char* pet) { return std::ranges::count(play.State()["roster"]["pets"], pet) == 1; };
    auto count = [](InventoryItemType item) { return services.Inventory->GetItemCount(item); };
    play.Press("Pets").Wait(0.5).Press("Pet_Crow").Wait(0.1).Press("BuyPet");
    EXPECT_TRUE(has("Crow"));
    EXPECT_EQ(count(InventoryItemType::SpiritCore), 0);
    play.Wait(0.5).Press("Welcome").Wait(0.5);

    Random::Seed(1);
    play.Press("Summon");  // one that he has already
    services.PlayerSelection->PetGachaSkinToken();
    EXPECT_EQ(count(InventoryItemType::SkinToken), 70) << "one at a time";
    EXPECT_EQ(count(InventoryItemType::SpiritCore), 1);
    play.Press("Skip").Wait(0.5).Press("Welcome").Until([&] { return !play.State()["roster"]["busy"]; }, 0.5);

    Infomation::petUnlock[PetType::Crown] = 1;
    play.Wait(0.5).Press("Pet_Crow").Wait(0.2);
    EXPECT_FALSE(play.Shows("Summon")) << "nobody is left";
    play.Press("Choose").Wait(0.5).Press("Pets").Wait(0.5).Press("Pet_Owl").Wait(0.1).Press("Leave").Wait(0.5);
    EXPECT_EQ(services.PlayerSelection->tempSelectPetType, PetType::Crow) << "he has only looked at another one";
    play.Press("Leave").Wait(0.5);
    EXPECT_EQ(play.State()["pet"], "Crow");
    EXPECT_TRUE(play.State()["panels"].empty());
}

TEST_F(FireSide, ABalloonTellsWhatIsFreeThere) {
    camp.emplace();
    const MapLobby& lobby = *Ref(&Camp::Room()).As<MapLobby>();
    auto shown = [&] {
        camp->play.Wait(0.3);
        return std::pair(lobby.campFireBallon->ActiveSelf(), lobby.campFirePetTutorialBallon->ActiveSelf());
    };
    EXPECT_EQ(shown(), std::pair(true, false));
    Object::Make("Pets").Add<TutorialPetManager>();
    Infomation::petEscape = 1;
    EXPECT_EQ(shown(), std::pair(false, true)) << "the first pet matters more";
    services.Game->SelectPlayer();
    EXPECT_EQ(Infomation::tutorialPet, 2) << "it is his now";
    GameManager::adGachaTime = GameManager::adGetExpTime = services.ServerTime->ServerTimeNow() + 3600;
    EXPECT_EQ(shown(), std::pair(false, false));
}

// The balloon over the fire promises them, too.
TEST_F(FireSide, WhoHasNoNetworkIsToldWhyNothingIsFree) {
    Platform::isOnline = false;
    Enter();
    camp->play.Press("FreePieces").Wait(0.5);
    EXPECT_TRUE(services.Alert->IsOpend());
    EXPECT_EQ(Hero("SwordMan")["pieces"], 0);
    camp.reset();
    Platform::isOnline = true;
}

TEST_F(FireSide, WhoLosesTheNetworkCanStillSummonForGold) {
    TemporaryFolder folder;
    Platform::UseEmbedded(folder.path, "");
    Enter();
    EXPECT_TRUE(services.PlayerSelection->IsSummonFree());
    Platform::isOnline = false;
    camp->play.Press("Summon").Wait(0.2);
    EXPECT_EQ(camp->play.State()["gold"], 10'000 - PlayerSelect::gachaData().goldGachaPrice);
    camp.reset();
    Platform::Close();
}

// As a program does it that knows no more than `state` and its buttons
TEST(BetweenRuns, WhatWasPaidForIsThereAfterARestart) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    for (auto& [key, value] : {std::pair{"Gold", 6000}, {"NPCEscape_Knight", 1}, {"PetEscape", 1}, {"TutorialPet", 2}}) Store::SetInt(key, value);
    Store::SetText("Inventory", "SilverKey_26;SkinToken_10;SpiritCore_6");
    std::optional<Camp> camp(std::in_place);
    Robot robot(camp->play);
    auto press = [&](std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) camp->play.Press(button).Wait(1.2);
    };
    robot.WalkTo("Knight");
    EXPECT_EQ(camp->play.State()["talk"]["npc"], "Knight");
    camp->play.Wait(0.7);  // who has just walked reads first
    press({"Exchange", "Exchange", "Exchange", "Exchange", "Exchange", "Leave"});
    robot.WalkTo("CampFire");
    camp->play.Wait(0.7).Press("Summon").Wait(0.5).Press("Skip").Wait(1);
    press({"Welcome", "Hero_Monk", "BuyLevel", "Welcome", "Costume", "Skin_1", "Buy", "Welcome", "Leave", "Pets", "Pet_Crow", "BuyPet", "Welcome", "Choose", "Choose"});

    auto owned = [&] {
        const json state = camp->play.State();
        return json{state["gold"], state["items"], state["roster"]["heroes"], state["roster"]["pets"], state["hero"]["type"], state["pet"]};
    };
    const json before = owned(), &items = before[1], &monk = before[2]["Monk"];
    EXPECT_EQ(items["SilverKey"], 1);
    EXPECT_EQ(items["GoldKey"], 5);
    EXPECT_EQ(items["SkinToken"], 0);
    EXPECT_EQ(monk["level"], 1);
    EXPECT_EQ(monk["skin"], 1);
    EXPECT_EQ(before[4], "Monk");
    EXPECT_EQ(before[5], "Crow");
    EXPECT_TRUE(camp->play.State()["panels"].empty());

    camp.reset();
    Store::Close();
    Store::Open(folder.path);
    camp.emplace();
    EXPECT_EQ(owned(), before);
    camp.reset();
    Store::Close();
}

// Whatever he touches, and whenever: all can be closed again, and he walks on.
TEST_F(FireSide, NoTouchLeadsIntoATrap) {
    Store::SetInt("Gold", 10'000'000);
    Store::SetText("Inventory", "RoyalKey_1;WeeklyTicket_99;SkinToken_9999;SpiritCore_99;PhotonCore_99;MonsterEssence3_999;MonsterEssence4_999;MonsterEssence5_999");
    for (PlayerType hero : {PlayerType::SwordMan, PlayerType::Monk, PlayerType::Poor, PlayerType::Dancer}) Infomation::playerLevel[hero] = 5, Infomation::playerPlusExperience[hero] = 20'000;
    for (auto& [key, value] : {std::pair{"PetEscape", 1}, {"TutorialPet", 2}}) Store::SetInt(key, value);
    Enter();
    Play& play = camp->play;
    std::mt19937 chance(5);
    for (int i = 0; i < 1500; ++i) {
        if (chance() % 12 == 0) play.Key("Escape");
        else play.Touch(static_cast<int>(chance() % 540), static_cast<int>(chance() % 960));
        if (chance() % 4 == 0) play.Wait(chance() % 10 / 10.0);
        if (!services.Ui->HasOpenPopup()) {
            play.Wait(0.5);
            Camp::Stand(4, 4);
            play.Key("Up").Wait(0.5);
        }
    }
    for (int i = 0; i < 10 && services.Ui->HasOpenPopup(); ++i) play.Key("Escape").Wait(0.5);
    EXPECT_FALSE(services.Ui->HasOpenPopup());
    EXPECT_EQ(Clock::timeScale, 1);
    EXPECT_LT(services.Progression->Gold(), 9'950'000) << "he has bought little";
    Camp::Stand(4, 4);
    play.Key("Down").Wait(0.6);
    EXPECT_EQ(play.State()["hero"]["y"], 3);
}

}  // namespace
