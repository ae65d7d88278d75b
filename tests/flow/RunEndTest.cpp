#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "../Camp.h"
#include "../TemporaryFolder.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Tile.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/draw/Window.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/RunSummary.h"
#include "meta/AchieveManager.h"
#include "meta/AlterBook.h"
#include "meta/AlterManager.h"
#include "meta/DarkShamanManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/PlayerSelect.h"
#include "ui/CandlePanel.h"
#include "ui/DestinyAlterPanel.h"
#include "ui/EndPanel.h"
#include "ui/MysticPanel.h"
#include "ui/RevivePanel.h"
#include "ui/RosterPanel.h"
#include "ui/ScreenShot.h"
#include "ui/ShopPanel.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

namespace {

TEST(RunEnds, ScoresAreCountedFromWhatCostsAndWhatIsLeft) {
    const struct { int gold, kills, mistakes; float seconds; int stage, route, level, whole; } runs[] = {
        {3000, 35, 2, 612.3f, 8, 1, 10, 1152}, {1200, 35, 2, 612.3f, 8, 1, 10, 0},       {0, 0, 0, 0, 2, 0, 0, 1100},
        {4000, 0, 1, 0, 1, 0, 0, 3700},        {4000, 0, 10, 0, 1, 0, 0, 1000},          {4000, 0, 11, 0, 1, 0, 0, 1000},
        {1000, 0, 0, 100, 8, 3, 0, 1400},      {0, 10, 0, 100.01f, 8, 2, 1, 994 + 199 + 10}};
    for (auto& [gold, kills, mistakes, seconds, stage, route, level, whole] : runs) {
        RunSummary run;
        run.gold = gold, run.kills = kills, run.mistakes = mistakes, run.seconds = seconds, run.stage = stage, run.route = route;
        EXPECT_EQ(RunSummary::Score::Of(run, level).whole, whole) << gold << " gold, " << kills << " kills, " << mistakes << " mistakes, " << seconds << " s";
    }
}

TEST(RunEnds, ClocksAreNeverRoundedUp) {
    const std::pair<float, const char*> times[] = {{0, "0:00:00"}, {59, "0:00:59"}, {59.996f, "0:00:59<size=60%>.99</size>"}, {3725.5f, "1:02:05<size=60%>.5</size>"}, {36000, "10:00:00"}, {0.05f, "0:00:00<size=60%>.05</size>"}};
    for (auto& [seconds, text] : times) EXPECT_EQ(ClockText(seconds), text);
}

class Ending : public testing::Test {
public:
    nlohmann::json Paper() { return camp.play.State().value("ending", nlohmann::json::object()); }
    void Open() { camp.play.Until([&] { return Paper().value("open", false); }, 20).Wait(0.4); }  // and sees it
    Camp camp;
};

TEST_F(Ending, AnArcadeIsWonAgainstTheClock) {
    services.Arcade->played = ArcadeMode::RageModePalace;
    for (auto [time, best] : {std::pair{100000.0f, 0.0f}, {90.0f, 90.0f}, {95.5f, 90.0f}, {89.2f, 89.2f}}) {
        services.Game->stageTimer = time;
        EXPECT_EQ(RunSummary::Take(RunEnd::ArcadeWon).IsBest(), time == best) << time;
        EXPECT_EQ(Store::GetFloat("ArcadeBestScoreRagePalace"), best);
    }
}

TEST_F(Ending, WhatWasWonIsADeed) {
    using enum Achieve;
    auto& counts = services.Achievements->AchieveCount;
    auto win = [](int stage, int seconds, int kills) {
        services.Grid->selectedStage = stage, services.Game->stageTimer = static_cast<float>(seconds) + 0.9f, services.Game->stageKill = kills;
        RunSummary::Take(stage > 9 ? RunEnd::AbyssEyeFell : RunEnd::StageCleared);
    };
    win(1, 50, 0);
    EXPECT_EQ(counts[FastClear] + counts[NoAlter] + counts[NoAttack], 0);
    counts[HighScore] = 1'000'000;               // won on another phone, as the games service has told
    services.Game->stageGetGold = 5000;
    win(8, 600, 11), win(8, 700, 11);
    EXPECT_GT(Store::GetInt("BestScore"), 0);
    EXPECT_EQ(counts[HighScore], 1'000'000);
    EXPECT_EQ(counts[FastClear], 600);
    EXPECT_EQ(counts[NoAlter], 1);
    EXPECT_EQ(counts[NoAttack], 0);
    services.Abyss->AbyssLevel = 99;
    win(14, 900, 10);
    EXPECT_EQ(counts[NoAttack], 1);
    EXPECT_EQ(counts[NoAlterAbyss], 0);
    services.Abyss->AbyssLevel = 100;
    win(14, 800, 10);
    EXPECT_EQ(counts[NoAlterAbyss], 1);
    EXPECT_EQ(counts[ClearAbyssCount], 2);
    EXPECT_EQ(counts[FastAbyssClear], 800);
}

TEST_F(Ending, EveryDeathHasANameAndAFace) {
    std::vector<std::string> causes{"Drop", "GiveUp", "Saw", "Thorn", "ThornMonster", "ThornStone", "Arrow", "Sacrifice", "BloodExplosion", "ArcadeWaveTime", "BalanceAlter",
                                    "AlterType_BombWick", "AlterType_Laser", "AlterType_Poison", "DarkKnightGeneral_Comeback"};
    services.Progression->SelectedLanguage(LanguageCode::Korea);  // in English some are called as their types are
    for (MonsterType monster : Kinds<MonsterType>()) causes.emplace_back(Name(monster));
    for (auto& cause : causes) {
        RunSummary run;
        run.cause = cause;
        EXPECT_NE(ShownOfRun::Find("Cause")->get(run), cause);
        EXPECT_TRUE(Sprite::Exists(ShownOfRun::Find("Slayer")->get(run))) << cause;
    }
}

TEST_F(Ending, ThePaperTellsWhereHeFell) {
    for (auto [room, place] : {std::pair{"Crossroads", "Intersection"}, {"BossMap/BossMap_AbyssMaster", "ResultMapName_AbyssMaster"}, {"BossMap/BossMap_AbyssEye", "ResultMapName_AbyssEye"}}) {
        ASSERT_EQ(Script::Do(std::string("enter ") + room), "ok");
        camp.play.Wait(1).Until(&Camp::IsPlaying, 20);
        EXPECT_EQ(RunSummary::Take(RunEnd::Lost).place, services.Strings->GetString(place));
    }
}

TEST_F(Ending, WhoDiedReadsWhyAndPlaysAgainAtOnce) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->stageGetGold = 12;
    services.Progression->BeHit = "Skelleton";
    Camp::Hero().FinishOff();
    camp.play.Until([&] { return camp.play.Shows("Decline"); }).Press("Decline");
    camp.play.Until([&] { return Paper().value("paper", "") == "Result"; }, 10).Wait(0.8);
    camp.play.Key("Escape");
    camp.play.Press("Skip");
    camp.play.Wait(0.3);
    const auto lines = Paper()["lines"];
    EXPECT_EQ(lines["Gold"], "12");
    EXPECT_EQ(lines["Cause"], services.Strings->GetString("Skelleton"));
    EXPECT_EQ(lines.size(), 7);
    Open();
    EXPECT_EQ(Store::GetInt("ArcadeUnlock_RandomAlterPalace"), 1) << "the run is lost, also if he closes the game over its paper";
    EXPECT_FALSE(services.Ui->pausePanel && services.Ui->pausePanel->IsActive());
    Device::openedLink = "";
    camp.play.Press("Share");
    EXPECT_NE(Device::openedLink, "") << "where others read of it";
    camp.play.Press("Retry");
    camp.play.Press("ToCamp");  // too late
    camp.play.Until([&] { return camp.play.State()["room"]["index"] == 1 && Camp::IsPlaying(); }, 6);
}

TEST_F(Ending, HisPaperIsReadInPeace) {
    ASSERT_EQ(Script::Do("enter BossMap_VoidKnight"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying, 20);
    Camp::Hero().IsImmotal = true;
    Script::Do("bless Meteor");
    camp.play.Wait(7.5);  // a storm begins
    services.Game->GameGiveUp();
    camp.play.Until([&] { return Paper().value("paper", "") == "Result"; });
    SoundDevice::TakeHeard();
    Open();
    EXPECT_EQ(SoundDevice::TakeHeard(), std::vector<std::string>{"Paper"}) << "nobody sees storms and meteors any more";
}

// He can walk while the curtain still opens, and the fire is two steps away.
TEST_F(Ending, WhoLooksAtHisHeroesPlaysAgainAfterwards) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->GameGiveUp();
    Open();
    const auto isIn = [](int room) { return services.Game && services.Game->FloorStart() && Camp::Room().mapIndex == room; };
    camp.play.Press("Retry").Until([&] { return isIn(0); });
    services.PlayerSelection->OpenPanel();
    camp.play.Wait(3);
    EXPECT_TRUE(isIn(0) && IsShown(&services.Ui->Get<RosterPanel>().ThisObject()));
    camp.play.Key("Escape").Until([&] { return isIn(1); });
}

TEST_F(Ending, NobodyWinsWhoGivesUpOnTheLastStep) {
    ASSERT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    ASSERT_EQ(Script::Do("fell"), "ok");
    Ref<Door> door;
    camp.play.Until([&] {
        const auto open = std::ranges::find_if(Camp::Room().DoorList, [](auto& it) { return it->isUnLock; });
        return bool(door = open == Camp::Room().DoorList.end() ? nullptr : *open);
    });
    const NodeRef last = Camp::Grid().GetNode(door->ThisObject().Position());
    last->tile->SetTrigger(TileTrigger::StageClearDoor, &door->ThisObject());
    Camp::Stand(last->x, last->y - 1);
    camp.play.Key("Up");
    ASSERT_EQ(Camp::Hero().ThisNode, last);
    services.Game->GameGiveUp();
    Open();
    EXPECT_EQ(Paper()["paper"], "Result");
}

TEST(RunEnds, AFullDiskKeepsNoPaperFromHim) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    {
        Camp camp;
        ASSERT_EQ(Script::Do("enter Crypt"), "ok");
        camp.play.Wait(1).Until(&Camp::IsPlaying);
        std::filesystem::create_directories(folder.path + "/store.new/in the way");  // as a full disk
        services.Game->GameGiveUp();
        camp.play.Until([&] { return Camp::IsPaperOpen(camp.play); }, 20);
        Camp::Return(camp.play);
        EXPECT_NE(Store::Problem(), "");
        std::filesystem::remove_all(folder.path + "/store.new");
    }
    Store::Close();
}

TEST_F(Ending, AWonStageHasARecord) {
    Store::SetInt("BestScore", 100);
    for (int result : {500, 400}) {
        services.Grid->selectedStage = 3;
        services.Game->stageGetGold = result, services.Game->stageKill = 50, services.Game->stageMistake = 10;
        services.Transitions->BeginClearPresentation();
        services.Transitions->BeginResultPresentation();  // somebody struck him in the same moment
        camp.play.Until([&] { return Paper().value("paper", "") == "Clear"; }, 5);
        Open();
        camp.play.Press("Next");
        camp.play.Until([&] { return Paper().value("paper", "") == "Record"; }, 5);
        camp.play.Until([&] { return camp.play.Shows("ToCamp"); }, 5).Press("ToCamp");  // reads faster than it writes
        camp.play.Wait(0.8);
        EXPECT_TRUE(Paper().value("open", false));
        EXPECT_EQ(services.Ui->Get<EndPanel>().record->stamp->IsActive(), result == 500);
        EXPECT_EQ(Store::GetInt("BestScore"), 500 + 50 + 5);
        camp.play.Press("ToCamp");
        camp.play.Until([] { return !services.Transitions->isPopup && Camp::IsPlaying(); }, 10);
    }
}

TEST_F(Ending, ThePaperNamesWhoFellLast) {
    ASSERT_EQ(Script::Do("enter BossMap/BossMap_AbyssEye"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying, 20);
    services.Progression->ClearBoss = "AbyssMaster";
    Camp::Hero().FinishOff();  // but the eye is poisoned
    camp.play.Until([&] { return camp.play.Shows("Decline"); }).Wait(1);
    Script::Do("fell");
    camp.play.Wait(0.5);
    EXPECT_FALSE(camp.play.Shows("Decline"));
    camp.play.Until([&] { return Camp::IsPaperOpen(camp.play); }, 30);
    EXPECT_EQ(Paper()["lines"]["Boss"], services.Strings->GetString("AbyssEye"));
    camp.play.Press("Next").Until([&] { return Paper().value("paper", "") == "AbyssRecord" && Paper().value("open", false); }, 30);
    auto lines = Paper()["lines"];
    EXPECT_EQ(lines["AbyssScore"], "0 X 10");
    EXPECT_EQ(lines["Result"], "0");
    EXPECT_EQ(lines["ScoreBegins"], services.Strings->GetString("AbyssScoreBegins")) << "and he learns how there would be more";
}

TEST_F(Ending, AFallenHeroMayGetUpForMoreEachTime) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    auto panels = [&] { return camp.play.State()["panels"].size(); };
    auto die = [&] {
        Camp::Hero().IsImmotal = false;
        Camp::Hero().FinishOff();
        camp.play.Until([&] { return panels() == 1; }).Wait(0.7);
    };
    const int had = services.Inventory->Hourglass();
    die();
    const NodeRef fallen = Camp::Hero().ThisNode;
    EXPECT_FALSE(camp.play.Shows("Hourglass")) << "nobody pays for what is free";
    camp.play.PressTwice("Free").Until([] { return Camp::Hero().ExistHP(); });
    EXPECT_EQ(Camp::Hero().ThisNode, fallen);
    EXPECT_EQ(services.Inventory->Hourglass(), had);
    die();
    EXPECT_FALSE(camp.play.Shows("Free")) << "only the first time";
    services.Inventory->SetItem(InventoryItemType::Hourglass, 2);
    camp.play.Press("Hourglass").Wait(15);
    EXPECT_EQ(panels(), 2) << "it waits while he is told that he has too few";
    services.Progression->Gold(700);
    camp.play.Press("Shop").Wait(15);
    EXPECT_EQ(panels(), 2) << "and while he is in the shop";
    Script::Do("online 0");
    camp.play.Press("Good_1").Wait(0.1).Press("Buy").Wait(0.3).Press("Confirm").Wait(15);
    EXPECT_EQ(panels(), 2) << "which has no gifts without a network";
    Script::Do("online 1");
    camp.play.Press("Good_3").Wait(0.1).Press("Buy").Wait(0.5).Press("Take").Wait(0.3).Press("Leave").Wait(0.5);
    EXPECT_EQ(std::pair(panels(), Clock::timeScale), std::pair(std::size_t{1}, 1.0f));
    camp.play.Press("Decline");
    EXPECT_EQ(services.Inventory->Hourglass(), 5);
    Camp::Return(camp.play);
}

TEST_F(Ending, HeGetsUpWithWhatHeIsPromised) {
    const struct { PlayerType hero; bool isPledged; int life; } cases[] = {
        {PlayerType::SwordMan, false, 3}, {PlayerType::SwordMan, true, 1}, {PlayerType::DarkSwordMan, false, 3}};
    for (auto& [type, isPledged, life] : cases) {
        services.Game->SwitchPlayer(type);
        ASSERT_EQ(Script::Do("enter Crypt"), "ok");
        camp.play.Wait(1).Until(&Camp::IsPlaying);
        Player& hero = Camp::Hero();
        if (isPledged) services.Buffs->AlterOn(AlterType::DevilPledge);
        hero.ReviveCount = 0;
        hero.FinishOff();
        camp.play.Until([&] { return camp.play.Shows("Free"); }).Wait(0.7);
        const std::string promised = services.Ui->Get<RevivePanel>().question->Get();
        camp.play.Press("Free").Until([&] { return hero.ExistHP(); });
        EXPECT_EQ(hero.Life(), life);
        EXPECT_EQ(promised, services.Strings->GetString(hero.FightsOnShield() ? "ReviveQuestionShield" : "ReviveQuestion", life));
        services.Buffs->ClearBuffDebuff();
    }
}

// Else the question would lie over the pause, whose time stands still, and hear no answer.
TEST_F(Ending, WhoLooksAwayAsHeFallsIsAskedWhenHeIsBack) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->GamePause();
    services.Ui->OpenRevivePopup();
    camp.play.Wait(1);
    EXPECT_FALSE(camp.play.Shows("Free"));
    camp.play.Press("Continue").Until([&] { return camp.play.Shows("Free"); });
}

TEST_F(Ending, WhoLitAFireGoesOnThere) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->KeepRun();
    const NodeRef fire = Camp::Hero().ThisNode;
    const int had = services.Inventory->Hourglass(), gold = services.Progression->Gold();
    services.Progression->AddGold(100);
    services.Progression->BeHit = "GiveUp";  // he wants no other help
    Camp::Stand(fire->x + 1, fire->y + 2);
    const NodeRef fallen = Camp::Hero().ThisNode;
    Camp::Hero().Petrify(100);
    Camp::Hero().FinishOff();
    Open();
    EXPECT_EQ(services.Ui->Get<EndPanel>().lost->retry->FindBelow<Image>()->sprite.Name(), "UI_Button") << "only one answer is golden";
    Window::Close();
    EXPECT_FALSE(Engine::IsQuitting()) << "no fire waits for another day";
    camp.play.Wait(0.3).Press("Cancel").Wait(0.3).PressTwice("Fire").Until(&Camp::IsPlaying);
    EXPECT_EQ(Camp::Hero().ThisNode, fire);
    EXPECT_TRUE(fallen->tile->IsSpawnTile()) << "nobody lies there any more";
    EXPECT_FALSE(Camp::Hero().Stone);
    EXPECT_EQ(Camp::Hero().thisRenderer->colour, white);
    EXPECT_EQ(services.Inventory->Hourglass(), had);
    EXPECT_EQ(services.Progression->Gold(), gold);
    EXPECT_FALSE(services.Progression->isDie) << "who wins after all needs no comfort at home";
    EXPECT_FALSE(services.Game->screenTransitionMask->IsActive() || camp.play.State().contains("ending"));
    Camp::Hero().FinishOff();
    services.Ui->Get<EndPanel>().lost->isFireFree = false;
    Open();
    camp.play.PressTwice("Fire").Until(&Camp::IsPlaying);
    EXPECT_EQ(services.Inventory->Hourglass(), had - 1);
}

TEST_F(Ending, WhoGaveUpIsLedHomeByTheGoldenAnswer) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->KeepRun();
    services.Game->GameGiveUp();
    Open();
    ASSERT_TRUE(camp.play.Shows("Fire"));
    camp.play.Key("Return").Until([] { return Camp::IsPlaying() && Camp::Room().mapIndex == 0; }, 10);
}

// He is introduced a second after the curtain has opened, in a hall that is lit for it.
TEST_F(Ending, WhoGivesUpAtABossSDoorIsToldNothingMoreOfHim) {
    const auto light = [] { return Camp::Hero().lightTransform->LocalScale(); };
    const Vec2 usual = light();
    ASSERT_EQ(Script::Do("enter BossMap/BossMap_Prince"), "ok");
    camp.play.Until([] { return Camp::Grid().isBossMap && !services.Transitions->isTransition; }).Wait(0.1);
    services.Game->KeepRun();
    services.Game->GameGiveUp();
    Open();
    EXPECT_FALSE(services.Ui->Get<TalkPanel>().ThisObject().IsActive());
    camp.play.Press("Fire").Until(&Camp::IsPlaying).Wait(1);
    EXPECT_EQ(light(), usual);
}

TEST_F(Ending, HeWakesInSilenceWhereHeHasWon) {
    const auto isHeard = [] { return services.Sound->musicAudio->IsPlaying(); };  // silent, a tune would come back with the next room
    for (const char* hall : {"SlimeKing", "EnemyBox_Middle"}) {
        SCOPED_TRACE(hall);
        ASSERT_EQ(Script::Do(std::string("enter BossMap/BossMap_") + hall), "ok");
        camp.play.Wait(1).Until(&Camp::IsPlaying);
        for (bool isWon : {false, true}) {
            camp.play.Until([&] {
                if (isWon) Script::Do("fell");
                return !isWon || (Camp::Room().enemyList.empty() && !isHeard());
            }, 20).Wait(isWon ? 2 : 0);
            EXPECT_EQ(isHeard(), !isWon);
            services.Game->KeepRun();
            services.Progression->BeHit = "GiveUp";
            Camp::Hero().FinishOff();
            Open();
            camp.play.Press("Fire").Until(&Camp::IsPlaying).Wait(1);
            EXPECT_EQ(isHeard(), !isWon);
        }
    }
}

// What he bought is his for good, so he doesn't get back what it cost.
TEST_F(Ending, WhoGoesBackToHisFireHasPaidForWhatHeKeeps) {
    const PlayerType hero = services.Game->selectedPlayerType;
    const struct {
        const char* what;
        int gold, hourglasses;
        std::function<void()> buy;
        std::function<int()> kept;
    } cases[] = {
        {"hourglasses", 600, -3,
         [] { ShopPanel& shop = services.Ui->Get<ShopPanel>(); shop.OpenSection(ShopSection::Hourglass), shop.Look(3), shop.Purchase(); }, [] { return 0; }},
        {"essence", 120, 0,
         [] { services.MonsterShop->shelves[services.Grid->curMap] = {.itemList = {{{MonsterShopItemType::AbyssEssence}}}, .isFilled = true}, services.MonsterShop->PurchaseItem(0); },
         [hero] { return static_cast<int>(Infomation::playerAbyssExperience[hero]); }},
        {"a place for bans", 5000, 0, [] { services.AlterBook->PlusBanCount(); }, [] { return AlterManager::BanPlus(); }},
        {"another dungeon master", 10000, 0,
         [] { DestinyAlterPanel& altar = services.Ui->Get<DestinyAlterPanel>(); altar.Open(), altar.Choose(DungeonMaster::Princess), altar.Confirm(); },
         [] { return Int(services.Progression->DungeonMasterType()); }},
        {"a present", 50, 0, [] { services.DarkShaman->DarkShamanPresentOpen(); }, [] { return DarkShamanManager::Likeability(); }},
        {"his life", 0, 3,
         [this] {
             services.Progression->BeHit = "Skelleton";
             Camp::Hero().ReviveCount = 1;  // the first time is free
             Camp::Hero().FinishOff();
             camp.play.Until([&] { return camp.play.Shows("Hourglass"); }).Wait(0.7).Press("Hourglass").Until([] { return Camp::Hero().ExistHP(); }).Wait(4);
         },
         [] { return 0; }}};
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    for (const auto& [what, gold, hourglasses, buy, kept] : cases) {
        SCOPED_TRACE(what);
        services.Progression->Gold(20'000);
        services.Inventory->SetItem(InventoryItemType::Hourglass, 9);
        services.Game->KeepRun();
        const int before = kept();
        buy();
        EXPECT_EQ(services.Progression->Gold(), 20'000 - gold);
        const int after = kept();
        EXPECT_EQ(after > before, gold > 0 && hourglasses == 0);
        while (services.Ui->TopPopup()) services.Ui->CloseTopPopup(), camp.play.Wait(0.5);
        services.Progression->BeHit = "GiveUp";
        Camp::Hero().FinishOff();
        services.Progression->Gold(services.Progression->Gold() + 7);  // won since
        Open();
        EXPECT_EQ(Paper()["lines"]["FireGold"], fmt::format("{} → {}", 20'007 - gold, 20'000 - gold)) << "he knows what it costs to go back";
        camp.play.Press("Fire").Until(&Camp::IsPlaying).Wait(1);
        EXPECT_EQ(services.Progression->Gold(), 20'000 - gold);
        EXPECT_EQ(services.Inventory->Hourglass(), 9 - hourglasses);
        EXPECT_EQ(kept(), after);
    }
}

TEST_F(Ending, OnlyTheCardsOfHisFireOutliveHim) {
    services.Progression->BeHit = "GiveUp";
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->KeepRun();
    for (auto [window, stays] : {std::pair<Popup*, bool>{&services.Ui->Get<MysticPanel>(), false}, {&services.Ui->Get<CandlePanel>(), true}}) {
        services.Ui->Get<TalkPanel>().Talk(NPCType::Mystic, {"Portrait_NPC_Mystic", "", "", {"Accept", "Leave"}}, {});
        window->Open();
        Camp::Hero().FinishOff();
        Open();
        camp.play.Press("Fire").Until(&Camp::IsPlaying).Wait(1);
        EXPECT_EQ(IsShown(&window->ThisObject()), stays);
        EXPECT_EQ(services.Game->selectedNPC, NPCType::Total);
    }
    Camp::Hero().FinishOff();
    Camp::Return(camp.play);
    EXPECT_FALSE(IsShown(&services.Ui->Get<CandlePanel>().ThisObject()));
    EXPECT_FALSE(camp.play.State()["buttons"].empty());
}

TEST_F(Ending, NoCardIsTakenByWhoHasFallen) {
    services.Progression->BeHit = "AlterType_Poison";
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->KeepRun();
    services.Ui->Get<CandlePanel>().Open();
    camp.play.Wait(1);
    Camp::Hero().FinishOff();
    camp.play.Wait(0.2).Press("Take").Until([&] { return camp.play.Shows("Decline"); }).Wait(0.7).Press("Decline");
    Open();
    camp.play.Press("Fire").Until(&Camp::IsPlaying).Wait(1);
    EXPECT_TRUE(Camp::Hero().ExistHP());
    camp.play.Press("Take").Wait(1);
    EXPECT_FALSE(IsShown(&services.Ui->Get<CandlePanel>().ThisObject()));
}

TEST_F(Ending, WhoHasFallenBuysNothing) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.MonsterShop->shelves[services.Grid->curMap] = {.itemList = {{{MonsterShopItemType::HP3}}}, .isFilled = true};
    services.Progression->Gold(1000);
    Player& hero = Camp::Hero();
    for (auto [seller, offer, answer] : {std::tuple{NPCType::MonsterScholar, "Good_0", "Buy"}, {NPCType::MonsterScholar, "Restock", "Confirm"}, {NPCType::Mystic, "Card_1", "Take"}}) {
        services.Dialogs->Play(seller);
        camp.play.Wait(1).Press(offer).Wait(0.1);
        EXPECT_TRUE(camp.play.Shows(answer));
        hero.IsImmotal = false, hero.ReviveCount = 0;
        hero.FinishOff();
        EXPECT_FALSE(camp.play.Wait(0).Shows(answer));
        camp.play.Until([&] { return camp.play.Shows("Free"); }).Wait(0.7).Press("Free").Until([&] { return hero.ExistHP(); }).Wait(0.5);
        services.Dialogs->Play(seller);
        EXPECT_TRUE(camp.play.Wait(1).Shows(offer)) << "it waits for him";
        services.Ui->CloseWithRun();
        camp.play.Wait(0.5);
    }
}

TEST_F(Ending, TheOfferWaitsForWhoLooksAway) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    Camp::Hero().FinishOff();
    camp.play.Until([&] { return camp.play.Shows("Decline"); }).Wait(1);
    services.Game->OnApplicationFocus(false);
    camp.play.Wait(15).Press("Continue").Wait(0.5);
    EXPECT_TRUE(camp.play.Shows("Decline"));
    services.Game->OnApplicationFocus(false);
    camp.play.Wait(0.5).Press("Leave").Wait(0.5).Press("GiveUp").Wait(0.5);
    EXPECT_FALSE(camp.play.Shows("Decline"));
    Open();
    EXPECT_EQ(Paper()["lines"]["Cause"], services.Strings->GetString("GiveUp"));
}

TEST_F(Ending, WhoGivesUpWhileHeGetsUpStaysDown) {
    for (PlayerType type : {PlayerType::SwordMan, PlayerType::Ghoul}) {
        SCOPED_TRACE(Name(type));
        services.Game->SwitchPlayer(type);
        ASSERT_EQ(Script::Do("enter Crypt"), "ok");
        camp.play.Wait(1).Until(&Camp::IsPlaying);
        services.Progression->BeHit = "Skelleton";
        services.Buffs->AlterOn(AlterType::Halo);
        Player& hero = Camp::Hero();
        hero.FinishOff();
        camp.play.Until([&] { return hero.thisAnimator->IsState("Revive") || hero.thisAnimator->IsState("Lying"); }).Wait(0.1);
        services.Game->GameGiveUp();
        Open();
        EXPECT_FALSE(hero.ExistHP());
        EXPECT_EQ(hero.thisAnimator->StateName(), "Dead");
        EXPECT_EQ(Paper()["lines"]["Cause"], services.Strings->GetString("GiveUp"));
        Camp::Return(camp.play);
    }
}

TEST_F(Ending, NobodyFightsBehindThePaper) {
    ASSERT_EQ(Script::Do("enter BossMap/BossMap_Gorgon"), "ok");
    camp.play.Wait(1.5);
    EXPECT_FALSE(services.Game->FloorStart()) << "his name is shown";
    services.Game->GameGiveUp();
    Open();
    camp.play.Wait(8);
    EXPECT_FALSE(services.Game->FloorStart());
}

// Two fingers press whatever can be pressed, and the back key, at any moment.
TEST_F(Ending, OneAnswerCountsHoweverManyAreGiven) {
    for (int run = 0; run < 40; ++run) {
        SCOPED_TRACE(run);
        const RunEnd end = run % 2 ? RunEnd::Lost : RunEnd{run / 2 % 5};
        services.Inventory->SetItem(InventoryItemType::Hourglass, 3);
        if (end == RunEnd::Lost) {
            ASSERT_EQ(Script::Do("enter Crypt"), "ok");
            camp.play.Wait(1).Until(&Camp::IsPlaying);
            services.Game->KeepRun();
            Camp::Hero().FinishOff();
        } else {
            services.Grid->selectedStage = end == RunEnd::AbyssEyeFell ? 14 : run % 3 + 1;
            services.Transitions->Start(services.Transitions->EndRun(end));
        }
        int scenes = 0;
        auto id = services.Game->Id();
        auto isOver = [&] { return Camp::IsPlaying() && !services.Transitions->isPopup && Camp::Hero().ExistHP() && Clock::timeScale == 1; };
        for (int step = 0; step < 2000 && !(isOver() && step > 0); ++step) {
            const bool mayNotPause = services.Transitions->isPopup && !IsShown(services.Ui->pausePanel);
            if (Random::Range(0, 5) == 0) camp.play.Key("Escape");
            auto buttons = Interface::Buttons();
            std::erase_if(buttons, [](auto& button) { return button.name == "Quit"; });
            if (!buttons.empty()) {
                const Vec2 pressed[] = {Random::Of(buttons).screen, Random::Of(buttons).screen};
                for (auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
                    for (int finger : {0, 1}) Input::Finger(finger, phase, pressed[finger]);
                    camp.play.Wait(0);
                }
            }
            camp.play.Wait(Random::Range(0.0f, 0.4f));
            ASSERT_FALSE(mayNotPause && IsShown(services.Ui->pausePanel));
            if (std::exchange(id, services.Game->Id()) != id) ++scenes;
        }
        ASSERT_TRUE(isOver());
        camp.play.Wait(3);
        EXPECT_TRUE(isOver());
        if (services.Game->Id() != id) ++scenes;
        EXPECT_EQ(scenes, Camp::Room().mapIndex <= 1) << "one way out: the camp, a new run from there, or where he fell";
        EXPECT_GE(services.Inventory->Hourglass(), 2);
        if (Camp::Room().mapIndex) services.Transitions->GoToLobby(true), camp.play.Wait(1).Until(&Camp::IsPlaying);
    }
}

// Pictures of all papers, with the blessings of a short run and of a long one: build/papers/
TEST_F(Ending, DISABLED_Pictures) {
    std::filesystem::create_directories("build/papers");
    Screen::Open(540, 960, true);
    services.ScreenCapture->Start(services.ScreenCapture->TakeScreenShot(0));
    camp.play.Wait(0.1);
    EndPanel& panel = services.Ui->Get<EndPanel>();
    panel.ThisObject().SetActive(true);
    services.Progression->BeHit = services.Progression->ClearBoss = "DarkKnightGeneral";
    services.Arcade->played = ArcadeMode::RageModePalace;
    services.Abyss->AbyssLevel = 12, services.Grid->intersection = 1;
    GameManager& game = *services.Game;
    game.stageGetGold = 3000, game.stageKill = 35, game.stageMistake = 2, game.stageMoveTile = 1943;
    const std::tuple<Ref<PaperScreen>, RunEnd, int> papers[] = {
        {panel.lost, RunEnd::Lost, 8}, {panel.cleared, RunEnd::StageCleared, 8}, {panel.record, RunEnd::StageCleared, 8},
        {panel.abyssRecord, RunEnd::AbyssEyeFell, 14}, {panel.arcadeCleared, RunEnd::ArcadeWon, 8}, {panel.arcadeRecord, RunEnd::ArcadeWon, 8}};
    for (LanguageCode language : {LanguageCode::USA, LanguageCode::Korea}) {
        services.Progression->SelectedLanguage(language);
        for (int held : {0, 5, 40})
            for (auto& [paper, end, stage] : papers) {
                if (held > 0 && !paper->blessings) continue;
                for (const char* key : {"BestScore", "AbyssBestLevelScore", "ArcadeBestScoreRagePalace"}) Store::Delete(key);
                services.Grid->selectedStage = stage, game.stageTimer = 612.3f;
                RunSummary run = RunSummary::Take(end);
                run.hasFire = held > 0, run.mayRetry = held != 5;
                for (int i = 0; i < held; ++i) run.blessings.push_back(Sprite(PictureOf(AlterType{i})));
                paper->ThisObject().SetActive(true);
                paper->Start(paper->Show(run));
                const std::string file = fmt::format("build/papers/{}_{}_{}.png", Name(language), held, paper->ThisObject().name);
                camp.play.Until([&] { return paper->isOpen; }, 20).Shot(file);
                paper->ThisObject().SetActive(false);
            }
    }
}

}  // namespace
