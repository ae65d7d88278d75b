#include <filesystem>

#include "Bless.h"
#include "Pose.h"
#include "characters/Hits.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"

// For the eyes: each effect in the running game, in four pictures: before, just before the harm, at it, and after.
//     build/tests --gtest_also_run_disabled_tests --gtest_filter='*EffectPictures*'
// writes pictures/Meteor_0.png and so on. ONLY=Meteor in the environment takes that one.
TEST(EffectPictures, DISABLED_Take) {
    using S = SynergyType;
    using enum AlterType;
    Camp camp;
    Screen::Open(540, 960, true);
    Play& play = camp.play;
    EnterFirstRoom(play);

    BuffDebuffManager& buffs = *services.Buffs;
    ObjectPoolManager& pools = *services.ObjectPools;
    Player& hero = *services.Game->CurPlayer();
    auto foeAt = [&](int x, int y) -> Enemy& { return *InTheMiddle(x, y)->tile->ActiveCharacter()->thisEnemy; };
    auto strike = [&](Kind kind) { return [&, kind] { Bless(kind), buffs.PlayerAttack(foeAt(0, 1), false, Direction::Up); }; };
    auto step = [&](Kind kind) { return [&, kind] { Bless(kind); for (int i = 0; i < 20; ++i) hero.PrevNode = InTheMiddle(1, 0), buffs.PlayerMove(); }; };
    auto kill = [&](Kind kind) { return [&, kind] { Bless(kind), buffs.EnemyDie(foeAt(-2, 2)); }; };
    auto hit = [&](Kind kind) { return [&, kind] { Bless(kind); for (int i = 0; i < 20; ++i) buffs.EnemyAttack(foeAt(0, 1)); }; };
    auto hold = [&](Kind kind) { return [&, kind] { Bless(kind); }; };
    const BuffData& data = buffs.Data();
    struct Case { const char* name; std::function<void()> act; double harm; };  // s, from the act to the harm
    const Case cases[] = {
        {"Nova", [&] { buffs.Nova(hero.ThisNode, 5); }, 0}, {"PurpleNova", [&] { buffs.PurpleNova(hero.ThisNode, 5); }, 0},
        {"IceNova", [&] { buffs.IceNova(hero.ThisNode); }, 0}, {"CrossBomb", [&] { buffs.CrossBomb(hero.ThisNode, 5); }, 0},
        {"CrossBombX", [&] { buffs.CrossBombX(hero.ThisNode, 5); }, 0}, {"Bigbang", [&] { buffs.BigBangNova(InTheMiddle(0, 1), 5); }, 0.1},
        {"SurpriseBox", [&] { buffs.SurpriseBox(); }, 0}, {"GodHand", strike(GodHand), 0.14}, {"Boomerang", strike(Boomerang), 0.9},
        {"Bees", [&] { buffs.BeeAttack(foeAt(0, 1)); }, 0.5}, {"Slugs", strike(Slugs), 0.1}, {"SlugsX", strike(SlugsX), 0.1},
        {"HandAxe", strike(HandAxe), 0.25}, {"SpiritHandAxe", strike(S::SpiritHandAxe), 0.5}, {"GhostSword", strike(GhostSword), 0.15},
        {"FireSword", [&] { buffs.IsFireSwordOn = true, strike(S::FireSword)(); pools.PopFromPool(Particles::FireSword, hero.ThisObject().Position()); }, 1},
        {"StaticSword", strike(S::StaticSword), 0.2}, {"Static", [&] { buffs.Static(FoeAt(InTheMiddle(0, 1))); }, 0.1},
        {"Battery", [&] { buffs.EnergyCell(); }, 0.2}, {"Wick", [&] { buffs.BombWick(foeAt(0, 1)); }, data.bombWickTimer},
        {"Doppelganger", strike(S::Doppelganger), 0.3}, {"Burning", [&] { foeAt(0, 1).Burn(5, 5); }, 1}, {"Frozen", [&] { foeAt(0, 1).Freeze(1); }, 0},
        {"Stoned", [&] { foeAt(0, 1).Petrify(1); }, 0}, {"Stunned", [&] { foeAt(0, 1).Daze(1); }, 0},
        {"Meteor", hold(Meteor), data.meteorTimeRate + 1}, {"SupportRequest", hold(S::SupportRequest), data.supportRequestTimeRate + 1},
        {"CarpetBombing", hold(S::CarpetBombing), 5}, {"PreciseAim", hold(PreciseAim), data.preciseAimTime + data.preciseAimAlertTime + 0.2},
        {"Laser", hold(Laser), 4}, {"Lightning", hold(Lightning), data.lightningLoopTime}, {"Ice", hold(Ice), 0.05},
        {"MedusaFace", hold(S::MedusaFace), data.medusaFaceTime}, {"Shuriken", hold(Shuriken), 0.5}, {"Stardust", hold(Stardust), 0.8},
        {"StarPowder", hold(StarPowder), data.starPowderTime + data.starPowderAlertTime}, {"EternalTorch", hold(S::EternalTorch), data.eternalTorchTime},
        {"SecondShadow", hold(SecondShadow), data.secondShadowTime + 0.2}, {"ShadowNinja", hold(S::ShadowNinja), data.secondShadowTime + 1},
        {"HolySeed", step(HolySeed), 1}, {"StardustCloak", step(StardustCloak), 0.2}, {"Mushroom", step(Mushroom), data.mushroomTime},
        {"AbyssMushroom", step(AbyssMushroom), data.abyssMushroomTime}, {"AbyssPlant", hold(PetAbyssPlant), data.PetAbyssPlantTime + data.PetAbyssPlantAlertTime},
        {"RearAim", step(RearAim), 0.2}, {"SuperPlus", step(S::SuperPlus), 0.1}, {"GrandCross", kill(S::GrandCross), 0}, {"DivineSmite", kill(S::DivineSmite), 0},
        {"Bucket", kill(Bucket), 0}, {"SoulCage", [&] { buffs.SoulCageActive({InTheMiddle(-1, 2)->position}); }, 0.5}, {"SoulPiece", hit(SoulPiece), 0.2},
        {"Propolis", hit(S::Propolis), 0.5}, {"Cloud", hit(Cloud), 0}, {"Athena", [&] { Bless(S::AthenaShield), buffs.CheckAthenaShieldEffect(); }, 0},
        {"PoisonBead", [&] { Bless(PoisonBead), buffs.PoisonBead(hero.ThisObject().Position()); }, 0.5}, {"Reflect", [&] { buffs.Reflect(foeAt(0, 1), 5); }, 0},
        {"Valhalla", strike(ValhallaFlag), 0.3}, {"BoundHeart", hold(BoundHeart), 0.3}, {"Javelin", [&] { while (!pools.CountOut(PoolCategory::JavelinSpear)) buffs.JavelinSpear(); }, 0.15},
        {"Execution", [&] { buffs.Execution(); }, 0.1}, {"Obsession", [&] { Bless(Obsession), buffs.ChangeMap(); }, 1}, {"Icelord", hold(S::Icelord), 0.5},
        {"Crowd", [&] {                              // a late fight: is he found, and what will hurt him?
             Bless(Dynamite, Slugs, SlugsX, Boomerang, BeeAttack, Fire, GodHand, CrossBomb, Nova, IceNova, Stardust, Lightning, SoulPiece, S::StaticSword);
             buffs.BombWick(foeAt(-1, 0));
             buffs.SurpriseBox();
             for (auto [x, y] : {std::pair{0, 1}, {1, 1}, {0, -1}}) buffs.PlayerAttack(foeAt(x, y), false, Direction::Up), buffs.EnemyAttack(foeAt(x, y));
             for (int i = 0; i < 5; ++i) buffs.PlayerMove();
         }, 0.15},
    };
    std::filesystem::create_directory("pictures");
    const char* only = std::getenv("ONLY");
    for (auto& [name, act, harm] : cases) {
        if (only && only != std::string(name)) continue;
        buffs.ClearBuffDebuff();
        Pose({{0, 1}, {1, 1}, {-1, 0}, {2, 0}, {-2, 2}, {0, -1}, {1, -2}});
        hero.Direction(Direction::Up);
        hero.SetHP(10);
        play.Wait(0.5);
        const double times[] = {std::max(harm * 0.5, harm - 0.6), harm - 0.04, harm + 0.06, harm + 0.25};
        const double start = Clock::time;
        act();
        for (int i = 0; i < 4; ++i) {
            if (const double left = start + times[i] - Clock::time; left > 0) play.Wait(left);
            play.Shot("pictures/" + std::string(name) + "_" + std::to_string(i) + ".png");
        }
    }
}
