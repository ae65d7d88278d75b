#include "Camp.h"
#include "Duel.h"
#include "Robot.h"
#include "TemporaryFolder.h"
#include "characters/HeroTokens.h"
#include "data/AlterTypes.h"
#include "data/HeroPolicies.h"
#include "data/StringManager.h"
#include "dungeon/Tile.h"
#include "engine/Input.h"
#include "engine/Random.h"
#include "engine/ui/Controls.h"
#include "ui/StatPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

namespace {

// Each of them can strike, cast and be struck in both skins, and is free afterwards.
TEST(Heroes, AllCanBePlayed) {
    for (PlayerType type : Kinds<PlayerType>()) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"#######", "#..m..#", "#.m@m.#", "#..m..#", "#######"}, {.level = 5, .skin = Int(type) % 2});
        duel.Strike("Up").Cast("Left").Cast("Up").Strike("Right").Wait(1);
        EXPECT_EQ(duel.hero->playerType, type);
        EXPECT_TRUE(duel.hero->isMoveable && duel.hero->isAttackable && !duel.hero->skillOn && !duel.hero->IsImmotal);
    }
}

// Four presses as quickly as thumbs can: three steps, and a skill that he charges before they have ended.
TEST(Heroes, DoTheSameByKeysPadAndSwipes) {
    enum { Keys, Pad, Swipes };
    for (PlayerType type : Kinds<PlayerType>()) {
        std::string byKeys;
        for (int hand : {Keys, Pad, Swipes}) {
            Duel duel(type, {"#########", "#...m...#", "#.......#", "#...@...#", "#########"}, {.level = 3});
            auto press = [&](const char* way, Vec2 swipe, double seconds) {
                if (hand == Keys) return void(duel.Press(way, seconds).Release(way).Wait(0));
                Vec2 place{270, 500};
                for (auto& [name, at, control] : Interface::Buttons())
                    if (hand == Pad && name == std::string("SwipeButton_") + way) place = at;
                Input::Finger(0, Input::Phase::Began, place);
                if (hand == Swipes) Input::Finger(0, Input::Phase::Moved, place += swipe);
                duel.Wait(seconds);
                Input::Finger(0, Input::Phase::Ended, place);
                duel.Wait(0);
            };
            if (duel.hero->tokens) duel.hero->tokens->Count(4);
            duel.Wait(0.5);
            press("Right", {90, 0}, 0.05);
            press("Left", {-90, 0}, 0.05);
            duel.Wait(0.4);
            Random::Seed(1);
            press("Up", {0, 90}, 0.05);
            press("Up", {0, 90}, duel.hero->GetSkillTime() + (hand == Pad ? 0.1 : 0.8));  // by the pad he charges also while he steps
            duel.Wait(2);
            const int lost = PlayerTypeExtensions::IsLongDistance(type) ? duel.Lost(0) > 0 : duel.Lost(0);  // by the pad he shoots a moment sooner
            const std::string done = fmt::format("at {}, looks {}, foe has lost {}", duel.walk.Place(), Name(duel.hero->Direction()), lost);
            if (hand == Keys) byKeys = done;
            EXPECT_EQ(done, byKeys) << Name(type) << (hand == Pad ? " by the pad" : " by swipes");
        }
    }
}

// However fast he is: a step that comes at once doesn't take the skill from him.
TEST(Heroes, LoseNoSkillToTheNextSwipe) {
    using enum PlayerType;
    for (PlayerType type : {SwordMan, BloodMage, Pirate, Magician, DarkStalker, Berserker}) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"#######", "#..@m.#", "#######"});
        duel.hero->Accuracy = 100;
        duel.hero->AddLevelAttackSpeedBonus(9);
        duel.hero->AnimaitonSpeedInit();
        duel.Press("Right", duel.hero->GetSkillTime() + 0.1).Release("Right");
        for (int i = 0; i < 4; ++i) duel.walk.play->Key("Left").Wait(0.05);
        duel.Wait(1);
        EXPECT_GT(duel.Lost(0), 0);
    }
    Duel duel(SwordMan, {"#######", "#..@m.#", "#######"});
    duel.hero->Accuracy = 100;
    duel.hero->LevelCastingSpeedBonus = 9;
    duel.walk.play->Key("Right");
    duel.Press("Right", 0.25).Release("Right");
    for (int i = 0; i < 12; ++i) duel.walk.play->Key("Left").Wait(0.05);
    duel.Wait(1);
    EXPECT_GT(duel.Lost(0), 2 * duel.Damage()) << "nor to the end of the blow before";
}

TEST(Heroes, ChargeAgainAsSoonAsTheirSkillHasEnded) {
    for (bool isFinger : {false, true}) {
        Duel duel(PlayerType::Berserker, {"#######", "#..@m.#", "#######"});
        const int hp = duel.hero->HP();
        const float charge = duel.hero->GetSkillTime() + 0.1f;
        duel.Press("Right", charge).Release("Right").Wait(0.1);
        EXPECT_TRUE(duel.hero->skillOn);
        if (isFinger) {
            Input::Finger(0, Input::Phase::Began, {200, 500});
            duel.Wait(1);
            Input::Finger(0, Input::Phase::Moved, {300, 500});
            duel.Wait(charge);
            Input::Finger(0, Input::Phase::Ended, {300, 500});
        } else {
            duel.Press("Right", 1 + charge).Release("Right");
        }
        duel.Wait(1);
        EXPECT_EQ(duel.hero->HP(), hp - 2) << "each burst costs one";
    }
}

// Who charges quickly casts again while the last skill still comes to rest.
TEST(Heroes, StrikeWithEachOfTheirSkillsInARow) {
    using enum PlayerType;
    for (PlayerType type : {SwordMan, Magician, Pirate, DarkSwordMan}) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"#######", "#..@m.#", "#######"});
        duel.hero->Accuracy = 100;
        duel.hero->LevelCastingSpeedBonus = 1.5f;
        const int once = duel.Cast("Right").Lost(0);
        for (int i = 0; i < 4; ++i) duel.Press("Right", duel.hero->GetSkillTime() + 0.03).Release("Right").Wait(0.04);
        EXPECT_EQ(duel.Wait(1).Lost(0), 5 * once);
    }
}

// Nothing shines or sounds for a skill that he can't pay: he says what he needs.
TEST(Heroes, SayWhatTheirSkillLacks) {
    using enum PlayerType;
    for (PlayerType type : {Quby, Sylph, ElementalMaster, SoulHunter, Queen, LightningMage, IceWizard, BloodMage}) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"######", "#.@..#", "######"});
        Player& hero = *duel.hero;
        if (type == Queen) hero.tokens->Count(0);
        if (type == BloodMage) hero.SetHP(1);
        if (type == IceWizard) duel.Cast("Right").Wait(3);
        Script::Do("heard");
        duel.Press("Right", hero.GetSkillTime() + 0.1);
        EXPECT_FALSE(hero.thisAnimator->GetBool("Charge") || hero.skillGauge->IsActive());
        duel.Release("Right").Wait(0.3);
        EXPECT_EQ(Script::Do("heard"), "[]");
        EXPECT_TRUE(hero.words->ThisObject().IsActive());
        EXPECT_EQ(hero.words->text, services.Strings->GetString(type == BloodMage ? "LacksBlood" : std::string(Name(type)) + "_Lacks"));
        EXPECT_TRUE(hero.isMoveable && hero.isAttackable);
    }
}

// Who falls is gone beneath the floor, and so is whatever hangs on him.
TEST(Heroes, FallWithAllThatTheyWear) {
    for (PlayerType type : Kinds<PlayerType>()) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"#####", "#.@.#", "#####"}, {.level = 5});
        for (AlterType worn : {AlterType::Halo, AlterType::Satellite, AlterType::GlassCloak, AlterType::Feather}) Bless(worn);
        if (duel.hero->tokens) duel.hero->tokens->Count(3);
        duel.At(3, 1)->tile->TileType = TileType::Empty;
        duel.walk.play->Key("Right").Wait(0.9);
        EXPECT_EQ(duel.hero->thisRenderer->sortingLayer, "Drop");
        for (auto& picture : duel.hero->ThisObject().AllBelow<SpriteRenderer>())
            EXPECT_TRUE(!picture->IsActiveAndEnabled() || picture->colour.a == 0 || picture->sortingLayer == "Drop") << picture->ThisObject().name;
    }
}

// Whose finger still rests on the pad.
TEST(Heroes, LieDeadWithoutTheirCharge) {
    Duel duel(PlayerType::SwordMan, {"######", "#.@..#", "######"});
    duel.Press("Right", 0.4);
    ASSERT_TRUE(duel.hero->skillGauge->IsActive());
    Bless(AlterType::Halo);
    duel.hero->FinishOff();
    EXPECT_FALSE(duel.Wait(0.3).hero->skillGauge->IsActive());
    duel.walk.play->Until([&] { return duel.hero->skillGauge->IsActive(); }, 9);
    EXPECT_TRUE(duel.hero->ExistHP() && duel.hero->thisAnimator->GetBool("Charge")) << "he got up, and charges anew";
}

// So the player sees why he doesn't obey.
TEST(Heroes, AreCoveredByTheStoneTheyTurnTo) {
    Duel duel(PlayerType::SwordMan, {"#####", "#.@.#", "#####"});
    duel.hero->Petrify(1);
    duel.Wait(0.1);
    const SpriteRenderer &body = *duel.hero->thisRenderer, &stone = *duel.hero->StonedRenderer;
    EXPECT_TRUE(stone.IsActiveAndEnabled());
    EXPECT_EQ(stone.ThisObject().layer, body.ThisObject().layer) << "or it is drawn beneath him";
    EXPECT_GT(stone.sortingOrder, body.sortingOrder);
}

// The edge of the picture doesn't cut them when he walks on to the wall.
TEST(Heroes, KeepTheirWordsInTheRoom) {
    Duel duel(PlayerType::SwordMan, {"#########", "#...@...#", "#########"});
    WorldText& words = *duel.hero->words;
    duel.hero->Say(services.Strings->GetString("SwampHolds"));
    for (int step = 0; step < 3; ++step) duel.walk.play->Key("Left").Wait(0.35);
    EXPECT_EQ(duel.walk.Place(), "1 1");
    EXPECT_TRUE(words.ThisObject().IsActive());
    EXPECT_GE(words.ThisObject().Position().x - words.Measure().x / 2, -0.51f);
    services.Game->SwitchPlayer(PlayerType::Samurai);
    services.Game->SwitchPlayer(PlayerType::SwordMan);
    EXPECT_FALSE(words.ThisObject().IsActive()) << "they don't wait for him";
}

// A key that stays down is but a step to who has no skill, or is hidden by it.
TEST(Heroes, StepAfterAPressThatChargesNothing) {
    for (PlayerType type : {PlayerType::Poor, PlayerType::Theif}) {
        Duel duel(type, {"######", "#@...#", "######"});
        if (type == PlayerType::Theif) duel.Cast("Right");
        duel.Press("Right", duel.hero->GetSkillTime() + 0.1);
        EXPECT_FALSE(duel.hero->skillGauge->IsActive()) << Name(type);
        duel.Release("Right").Wait(0.6);
        EXPECT_EQ(duel.walk.Place(), "2 1") << Name(type);
    }
}

// Whatever breaks it off, at whatever moment: he can go on, is seen and can be hurt, and time runs as ever.
TEST(Heroes, AreFreeAfterASkillThatWasCutOff) {
    for (PlayerType type : Kinds<PlayerType>()) {
        Duel duel(type, {"#######", "#.....#", "#..@m.#", "#.....#", "#..m..#", "#######"}, {.level = 5});
        Player& hero = *duel.hero;
        const std::pair<const char*, std::function<void()>> cuts[] = {
            {"stunned", [&] { hero.Daze(0.3f); }},
            {"turned to stone", [&] { hero.Petrify(0.3f); }},
            {"another skin", [&] { services.Progression->ShowSkin(hero, 1 - hero.skinIndex); }},
            {"put away", [&] { hero.ThisObject().SetActive(false), hero.ThisObject().SetActive(true); }},
        };
        for (auto& [name, cut] : cuts) {
            SCOPED_TRACE(std::string(Name(type)) + ", " + name);
            for (auto& foe : duel.foes) foe->SetHP(Duel::life);
            if (hero.tokens) hero.tokens->Count(3);
            duel.Press("Up", hero.GetSkillTime() + 0.1).Release("Up").Wait(Random::Range(0.0f, 0.5f));
            cut();
            duel.Wait(3);
            EXPECT_TRUE(hero.isMoveable && hero.isAttackable);
            EXPECT_FALSE(hero.skillOn || hero.IsImmotal || hero.Frozen || hero.Stone || hero.Stun);
            EXPECT_FALSE(hero.isHide && hero.curHideTurn == 0 && type != PlayerType::DarkStalker);
            EXPECT_EQ(Clock::timeScale, 1);
            const NodeRef before = hero.ThisNode;
            for (const char* key : {"Left", "Down", "Right", "Up"}) duel.walk.Key(key).Steps(2);
            EXPECT_NE(hero.PrevNode, before) << "he can walk";
        }
    }
}

// A beginner is as quick as he is: only what he has won since is more, or less.
TEST(Heroes, BeginWithTheirWholePace) {
    Camp camp;
    auto& stats = services.Ui->Get<StatPanel>();
    for (PlayerType type : Kinds<PlayerType>()) {
        services.Game->SwitchPlayer(type);
        camp.play.Wait(0.1);
        stats.Refresh();
        camp.play.Wait(1.5);                     // the change from the hero before him isn't marked any more
        stats.Refresh();
        EXPECT_EQ(stats.attackSpeedText->Get(), "100%") << Name(type);
        EXPECT_EQ(stats.moveSpeedText->Get(), "100%") << Name(type);
    }
}

// ---- Another one takes his place at the fire ----

TEST(Heroes, OneStandsInTheCampWhoeverIsChosen) {
    Camp camp;
    EXPECT_EQ(services.Sound->playerSkill.size(), Kinds<PlayerType>().size());
    const char* keys[] = {"Up", "Down", "Left", "Right"};
    for (int i = 0; i < 1000; ++i) {
        const PlayerType type = Random::Of(Kinds<PlayerType>());
        services.Game->SwitchPlayer(type);
        Player& hero = Camp::Hero();
        ASSERT_EQ(hero.playerType, type);
        ASSERT_EQ(std::ranges::count_if(services.Game->playerList, [](auto& one) { return one && one->ThisObject().IsActive(); }), 1);
        ASSERT_TRUE(hero.ThisNode && hero.ThisNode->tile->ActiveCharacter() == Ref<Character>(&hero)) << Name(type);
        ASSERT_EQ(Store::GetText("SelectedPlayerType"), Name(type));
        const char* key = hero.ThisNode->y > 5 ? "Down" : keys[Random::Range(0, 4)];  // he stays away from the gate
        if (Random::Range(0, 3) == 0) camp.play.Hold(key, Random::Range(0.0f, 1.2f));
        else camp.play.Key(key);
        camp.play.Wait(Random::Range(0.0f, 0.3f));
    }
}

// Who goes by the dwarf's passage sets out with the health that he has at home.
TEST(Heroes, PractiseAtHomeForNothing) {
    Camp camp;
    for (PlayerType type : Kinds<PlayerType>()) {
        services.Game->SwitchPlayer(type);
        Player& hero = Camp::Hero();
        const int life = hero.HP() + hero.Shield();
        camp.play.Hold("Left", hero.GetSkillTime() + 0.1).Wait(1);
        EXPECT_EQ(hero.HP() + hero.Shield(), life) << Name(type);
    }
}

TEST(Heroes, AreThereAgainHoweverTheGameEnded) {
    TemporaryFolder folder;
    const std::string game = folder.path + "/game", asItWas = folder.path + "/as it was";
    std::filesystem::create_directory(game);
    Store::Open(game);
    {
        Camp camp;
        services.Game->SwitchPlayer(PlayerType::Monk);
        std::filesystem::copy(game, asItWas);  // no frame has passed
    }
    Store::Close();
    Store::Open(asItWas);
    Camp camp;
    EXPECT_EQ(Camp::Hero().playerType, PlayerType::Monk);
}

TEST(Heroes, ADamagedSaveStillBringsSomebodyWhoCanPlay) {
    const std::pair<const char*, std::function<void()>> saves[] = {
        {"an unknown hero", [] { Store::SetText("SelectedPlayerType", "Juggler"); }},
        {"a level that there isn't", [] { Store::SetText("SelectedPlayerType", "Monk"), Store::SetInt("PlayerLevel_Monk", 99); }},
        {"a skin that there isn't", [] { Store::SetText("SelectedPlayerType", "Poor"), Store::SetInt("PlayerSkin_Poor", 7), Store::SetText("PlayerSkinOwn_Poor", "Rags:1"); }},
    };
    for (auto& [name, write] : saves) {
        SCOPED_TRACE(name);
        Store::Close();
        write();
        Camp camp;
        const NodeRef start = Camp::Hero().ThisNode;
        camp.play.Key("Left").Wait(0.5).Key("Up").Wait(0.5);
        EXPECT_NE(Camp::Hero().ThisNode, start);
        EXPECT_LE(Camp::Hero().Level(), 5);
    }
}

// Takes half a minute: for after a change of numbers, with --gtest_also_run_disabled_tests.
TEST(Heroes, DISABLED_AllGetThroughTheFirstStageInAboutTheSameTime) {
    double swordMans = 0;
    for (PlayerType type : Kinds<PlayerType>()) {
        const std::string name(Name(type));
        double fastest = 1000;
        for (std::uint64_t seed = 1; seed <= 4; ++seed) {
            Store::Close();
            BeginBeyondTheGuides();
            Store::SetText("SelectedPlayerType", name);
            Store::SetInt("PlayerUnlock_" + name, 1);
            Play play("Bootstrap", Play::Without, seed);
            play.Until([&] { return play.State().value("playing", false); });
            Robot robot(play);
            robot.isSkilled = true;
            robot.ActUntil([](const json& state) { return !IsIn(state, "Camp"); }, 100);
            const double start = Clock::unscaledTime;
            const bool isThere = robot.ActUntil([](const json& state) { return IsIn(state, "BossMap") || IsIn(state, "Camp"); }, 1000);
            if (isThere && IsIn(play.State(), "BossMap")) fastest = std::min(fastest, Clock::unscaledTime - start);
            play.Wait(2);
        }
        if (type == PlayerType::SwordMan) swordMans = fastest;
        const double share = fastest / swordMans;
        std::printf("%-16s %4.0f s  %.2f\n", name.c_str(), fastest, share);
        EXPECT_GT(share, 0.5) << name;
        EXPECT_LT(share, type == PlayerType::Poor ? 3 : 2) << name;
    }
}

}  // namespace
