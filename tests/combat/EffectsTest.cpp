#include "characters/Hits.h"
#include "combat/Shots.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "enemies/Monsters.h"
#include "engine/draw/Particles.h"
#include "engine/draw/WorldText.h"
#include "flow/GameManager.h"
#include "world/Item.h"

// What a blow, a hit taken, a step or a kill lets loose. The hero stands in the middle of a room.
namespace {

using S = SynergyType;
using enum AlterType;

class EffectsTest : public MonsterTest {
protected:
    void SetUp() override {
        MonsterTest::SetUp();
        BeginFloor();
    }
    // A slime that stands still, on each free cell.
    void Crowd(int hp) {
        for (int x = 0; x < 7; ++x)
            for (int y = 0; y < 7; ++y)
                if (!arena.At(x, y)->tile->ActiveCharacter()) PutOne({static_cast<float>(x), static_cast<float>(y)}, hp);
    }
    Monster& PutOne(Vec2 cell, int hp) {
        Monster& slime = Put(SpawnEnemyType::Ghoul, cell);
        slime.MaxHP = hp;
        slime.SetHP(hp);
        slime.ShieldRate = 0;
        slime.Stun = true;
        return slime;
    }
    Enemy& At(int x, int y) { return *arena.At(x, y)->tile->ActiveCharacter()->thisEnemy; }
    // From the top: x who was hurt or held, . who was not, H the hero.
    std::string Struck() {
        std::string picture;
        for (int y = 6; y >= 0; --y) {
            for (int x = 0; x < 7; ++x) {
                const Ref<Character> who = arena.At(x, y)->tile->ActiveCharacter();
                const bool isStruck = !who || who->HP() < who->MaxHP || who->Frozen || who->Stone || who->Fire || who->StunTimer > 0;
                picture += who == Ref<Character>(&hero) ? 'H' : isStruck ? 'x' : '.';
            }
            picture += y ? " " : "";
        }
        return picture;
    }
};

}  // namespace

TEST_F(EffectsTest, EachStrikesItsOwnCells) {
    struct Case {
        const char* name;
        std::function<void()> act;
        double seconds;
        const char* struck;
    };
    auto blow = [&](Kind kind) { return [this, kind] { Bless(kind), buffs.PlayerAttack(At(3, 4), false, Direction::Up); }; };
    auto kill = [&](Kind kind) { return [this, kind] { Bless(kind), hero.Direction(Direction::Right), buffs.EnemyDie(At(0, 0)); }; };
    const Case cases[] = {
        {"Nova", [&] { buffs.Nova(hero.ThisNode, 1); }, 0, "....... ....... ..xxx.. ..xHx.. ..xxx.. ....... ......."},
        {"PurpleNova", [&] { buffs.PurpleNova(arena.At(1, 1), 1); }, 0, "....... ....... ....... ...H... xxx.... x.x.... xxx...."},
        {"IceNova", [&] { buffs.IceNova(arena.At(1, 1)); }, 0, "....... ....... ....... ...H... xxx.... xxx.... xxx...."},
        {"CrossBomb", [&] { buffs.CrossBomb(hero.ThisNode, 1); }, 0, "....... ....... ...x... ..xHx.. ...x... ....... ......."},
        {"CrossBombX", [&] { buffs.CrossBombX(hero.ThisNode, 1); }, 0, "....... ....... ..x.x.. ...H... ..x.x.. ....... ......."},
        {"BigBang", [&] { buffs.BigBangNova(arena.At(5, 5), 1); }, 0.2, "....xxx ....xxx ....xxx ...H... ....... ....... ......."},
        {"SurpriseBox", [&] { buffs.SurpriseBox(); }, 0, "xxxxxxx xxxxxxx xxxxxxx xxxHxxx xxxxxxx xxxxxxx xxxxxxx"},
        {"Dynamite", blow(Dynamite), 0.2, "....... ..xxx.. ..x.x.. ..xHx.. ....... ....... ......."},
        {"GodHand", blow(GodHand), 0.3, "...x... ..xxx.. .xx.xx. ..xHx.. ...x... ....... ......."},
        {"Boomerang", blow(Boomerang), 1.1, "....... ....... ...x... ...H... ....... ....... ......."},
        {"SpiritHandAxe", blow(S::SpiritHandAxe), 0.7, "....... ....... ....... ..xH... ....... ....... ......."},
        {"GrandCross", kill(S::GrandCross), 0, "...x... ...x... ...x... xxxHxxx ...x... ...x... ...x..."},
        {"DivineSmite", kill(S::DivineSmite), 0, "....... ....... ....... ...Hxxx ....... ....... ......."},
        {"RearAim", [&] { hero.PrevNode = arena.At(3, 2), buffs.RearAim(); }, 0.3, "....... ....... ....... ...H... ...x... ....... ......."},
        {"FireSword", [&] { buffs.IsFireSwordOn = true, blow(S::FireSword)(); }, 0, "....... ....... ..xxx.. ..xHx.. ....... ....... ......."},
        {"FireSword, downwards", [&] { buffs.IsFireSwordOn = true, Bless(S::FireSword), buffs.PlayerAttack(At(3, 2), false, Direction::Down); }, 0,
         "....... ....... ....... ..xHx.. ..xxx.. ....... ......."},
        {"EnergyCell", [&] { buffs.EnergyCell(); }, 0, "....... ....... ..xxx.. ..xHx.. ..xxx.. ....... ......."},
        {"Athena", [&] { Bless(S::AthenaShield), buffs.CheckAthenaShieldEffect(); }, 0, "xxxxxxx xxxxxxx xxxxxxx xxxHxxx xxxxxxx xxxxxxx xxxxxxx"},
    };
    for (const Case& test : cases) {
        arena.pools.PushAll(PoolCategory::Enemy);
        buffs.ClearBuffDebuff();
        Crowd(10000);
        test.act();
        arena.Pass(test.seconds);
        EXPECT_EQ(Struck(), test.struck) << test.name;
        arena.Pass(2);  // what still flies arrives
    }
}

TEST_F(EffectsTest, LightningLeapsFromFoeToFoe) {
    Crowd(10000);
    auto struck = [&] { return std::ranges::count(Struck(), 'x'); };
    Bless(S::StaticSword);
    buffs.PlayerAttack(At(3, 4), false, Direction::Up);
    EXPECT_EQ(struck(), 1);
    arena.Pass(0.15);
    EXPECT_EQ(struck(), 2);
    arena.Pass(2);
    EXPECT_EQ(struck(), 6);

    arena.pools.PushAll(PoolCategory::Enemy);
    Enemy &near = PutOne({3, 4}, 100), &far = PutOne({6, 0}, 100);
    buffs.PlayerAttack(near, false, Direction::Up);
    arena.Pass(1);
    EXPECT_EQ(far.HP(), 100) << "four cells are too far";
    EXPECT_LT(near.HP(), 100);

    const int before = near.HP();
    for (int i = 0; i < 10; ++i) buffs.Static(FoeAt(near.ThisNode)), arena.Pass(0.05);
    EXPECT_EQ(near.HP(), before - buffs.Share(buffs.Data().staticAttackDamageRate)) << "one charge at a time";
}

TEST_F(EffectsTest, AStarLeapsOnOnlyFromWhomItHurts) {
    Monster &safe = PutOne({3, 5}, 1000), &next = PutOne({4, 6}, 1000);
    for (bool isSafe : {true, false}) {
        ThrowShuriken(1);
        arena.Pass(0.4);
        safe.IsBlinkTrap = isSafe;               // struck by something else meanwhile
        arena.Pass(1.4);
        EXPECT_EQ(std::pair(safe.HP() == 1000, next.HP() == 1000), std::pair(isSafe, isSafe));
        safe.IsBlinkTrap = false;
    }
}

TEST_F(EffectsTest, AWickKillsMostAndHurtsAround) {
    Bless(BombWick);
    Monster &bearer = PutOne({3, 4}, 10000), &beside = PutOne({4, 5}, 10000), &far = PutOne({5, 6}, 10000);
    const int points = hero.HP();
    buffs.BombWick(bearer);
    arena.Pass(buffs.Data().bombWickTimer - 0.2);
    EXPECT_TRUE(bearer.fuse->IsActive() && bearer.ExistHP());
    EXPECT_TRUE(bearer.MoveDebuff) << "there is time to leave him";
    arena.Pass(0.4);
    EXPECT_FALSE(bearer.ExistHP());
    EXPECT_LT(beside.HP(), 10000);
    EXPECT_EQ(far.HP(), 10000);
    EXPECT_EQ(hero.HP(), points - buffs.Data().bombWickPlayerDamage);

    beside.isBoss = true;
    const int before = beside.HP();
    buffs.BombWick(beside);
    arena.Pass(buffs.Data().bombWickTimer + 0.1);
    EXPECT_EQ(beside.HP(), before - buffs.Share(buffs.Data().bombWickDamageRate));
    beside.isBoss = false;
}

// However many die of one blow, each dies once.
TEST_F(EffectsTest, OneDeathCanEndThemAll) {
    struct Case { std::vector<Kind> kinds; int mostLeft; };
    for (auto& [kinds, mostLeft] : {Case{{Dynamite, Bigbang}, 0}, {{Bigbang, SoulCage}, 0},
                                    {{Bigbang, S::GrandCross, S::SoulExplosion, S::Execution}, 18}}) {  // no blast leaps over the cross
        buffs.ClearBuffDebuff();
        arena.pools.PushAll(PoolCategory::Enemy);
        for (Kind kind : kinds) Bless(kind);
        Crowd(1);
        arena.game.stageKill = 0;
        KillEffects(arena.At(3, 4), {3, 4});
        arena.Pass(10);
        const int living = static_cast<int>(room.enemyList.size());
        EXPECT_LE(living, mostLeft);
        EXPECT_EQ(living + arena.game.stageKill, 48);
    }
}

// Each as often as it promises, and past whom nothing can hurt.
TEST_F(EffectsTest, StepsSetThemOff) {
    const BuffData& data = buffs.Data();
    struct Case { const char* name; Kind kind; double percent; Vec2 foe, safe; };
    const Case cases[] = {{"Nova", Nova, data.novaRate, {4, 3}, {3, 4}},
                          {"PurpleNova", S::PurpleNova, data.purpleNovaRate, {4, 4}, {2, 3}},
                          {"CrossBomb", CrossBomb, 100, {3, 4}, {4, 3}},
                          {"CrossBombX", CrossBombX, 100, {2, 4}, {4, 2}}};
    for (const Case& test : cases) {
        buffs.ClearBuffDebuff();
        arena.pools.PushAll(PoolCategory::Enemy);
        Bless(test.kind);
        Monster &foe = PutOne(test.foe, 10000), &safe = PutOne(test.safe, 10000);
        safe.IsImmotal = true;
        int struck = 0;
        for (int step = 0; step < 1000; ++step) {
            buffs.PlayerMove();
            struck += foe.HP() < 10000;
            foe.SetHP(10000);
            foe.IsBlinkTrap = false;
        }
        EXPECT_NEAR(struck / 10.0, test.percent, 4) << test.name;
        EXPECT_EQ(safe.HP(), 10000) << test.name;
    }
}

TEST_F(EffectsTest, KillsOfHisSetThemOff) {
    for (bool isKilled : {false, true}) {
        Bless(Bigbang);
        Monster &struck = PutOne({3, 4}, isKilled ? 1 : 10000), &beside = PutOne({4, 5}, 10000);
        hero.thisPlayerAttack->Attack(struck, 10);
        arena.Pass(0.5);
        EXPECT_EQ(beside.HP() < 10000, isKilled);
        arena.pools.PushAll(PoolCategory::Enemy);
    }

    Monster &boss = PutOne({3, 4}, 10000), &other = PutOne({4, 5}, 10000);
    boss.isBoss = true;
    for (int i = 0; i < 9; ++i) buffs.Execution();
    EXPECT_TRUE(boss.ExistHP() && !other.ExistHP()) << "a boss isn't put to death";
    boss.isBoss = false;
}

TEST_F(EffectsTest, HitsTakenAreAnswered) {
    auto hit = [&](Enemy& foe, int times) { while (times-- > 0) buffs.EnemyAttack(foe); };
    struct Case { Kind kind; std::function<bool(Monster&)> isSeen; };
    const Case cases[] = {
        {Cloud, [&](Monster&) { return hero.isHide && hero.Shield() > 0; }},
        {Perfume, [&](Monster&) { return hero.Shield() > 0; }},
        {VendingMachine, [&](Monster&) { return !Objects::All<Item>().empty(); }},
        {ReverseIcicle, [&](Monster& foe) { return foe.Frozen; }},
        {BurningHeart, [&](Monster& foe) { return foe.Fire; }},
        {S::PeculiarTaste, [&](Monster&) { return hero.HP() > 1; }},
        {S::Propolis, [&](Monster& foe) { return arena.Pass(0.7), foe.HP() < 1000; }},
    };
    for (const Case& test : cases) {
        buffs.ClearBuffDebuff();
        arena.pools.PushAll(PoolCategory::Enemy);
        hero.SetHP(1), hero.SetShield(0);
        hero.isHide = false;
        Monster& foe = PutOne({3, 4}, 1000);
        hit(foe, 1);
        EXPECT_FALSE(test.isSeen(foe)) << test.kind.index;
        Bless(test.kind);
        hit(foe, 100);
        EXPECT_TRUE(test.isSeen(foe)) << test.kind.index;
    }
}

TEST_F(EffectsTest, AFallenHeroTakesOthersAlong) {
    Bless(Dynamite);
    Monster &killer = PutOne({3, 4}, 1000), &other = PutOne({2, 2}, 1000);
    hero.SetHP(1), hero.SetShield(0);
    Harm(hero, {.damage = 5, .by = &killer});
    EXPECT_FALSE(hero.ExistHP());
    EXPECT_LT(killer.HP(), 1000);
    EXPECT_LT(other.HP(), 1000);
}

// All that takes its time ends with the room, and gives back what it borrowed.
TEST_F(EffectsTest, NothingFollowsHimToTheNextRoom) {
    Monster& foe = PutOne({3, 4}, 10000);
    auto shown = [] {
        return std::ranges::count_if(Objects::All<ParticleSystem>(), [](auto& one) { return one->ThisObject().IsActive() && one->loop; });
    };
    const auto before = shown();
    auto act = [&] {
        buffs.BeeAttack(foe), buffs.Boomerang(foe), buffs.SoulCageActive({2, 2}), buffs.BigBangNova(foe.ThisNode, 5), buffs.GodHand(arena.At(3, 5));
        Bless(PoisonBead);
        buffs.PoisonBead({0, 0});
        buffs.BombWick(foe);
    };
    for (double moment : {0.0, 0.05, 0.3, 0.62, 0.95}) {
        act();
        arena.Pass(moment);
        room.ThisObject().SetActive(false);
        const int left = foe.HP();
        arena.Pass(4);
        EXPECT_EQ(foe.HP(), left) << moment;
        EXPECT_EQ(shown(), before) << moment;
        EXPECT_FALSE(foe.fuse->ActiveSelf() || foe.IsBigBangDamaged) << moment;
        room.ThisObject().SetActive(true);
        foe.Stun = true;
    }
}

// What can't be read isn't shown: hits in a row are one number, and only so many effects of a kind are seen. Marks always are.
TEST_F(EffectsTest, AFullRoomStaysReadable) {
    Monster& foe = PutOne({3, 2}, 1000);
    auto numbers = [&] { return arena.pools.CountOut(PoolCategory::DamageText); };
    for (int damage : {5, 7}) Hurt(foe, damage);
    ASSERT_EQ(numbers(), 1);
    const Ref<WorldText> number = Objects::All<WorldText>().back();
    EXPECT_EQ(number->text, "12");
    EXPECT_GT(number->ThisObject().Position().x, 3.5f) << "it doesn't cover the hero, who stands above";
    arena.Pass(0.3);
    Hurt(foe, 1);
    EXPECT_EQ(numbers(), 2);

    for (auto [kind, seen] : {std::pair{Particles::Thunder, 12}, {Particles::Nova, 4}, {Particles::AllyAlert, 30}}) {
        arena.pools.PushAll();
        for (int i = 0; i < 30; ++i) arena.pools.PopFromPool(kind, {1, 1});
        EXPECT_EQ(arena.pools.CountOut(PoolCategory::Particle), seen) << Name(kind);
    }
}

TEST_F(EffectsTest, GoldFromBlowsHasALimit) {
    for (int i = 0; i < 50; ++i) buffs.GoldDrop(arena.At(1, 1), MaidasHand), buffs.GoldDrop(arena.At(1, 1), GoldenBoots);
    EXPECT_EQ(Objects::All<Item>().size(), 62u);
}

// With all that a hero can hold, a long fight against a full room goes well, and nothing is left of it.
TEST_F(EffectsTest, AllTogether) {
    auto lent = [] { return std::ranges::count_if(Objects::All<ParticleSystem>(), [](auto& one) { return one->ThisObject().IsActive(); }); };
    const auto before = lent();
    for (AlterType kind : Kinds<AlterType>()) if (kind != CreditCard && kind != Fortress) Bless(kind);
    for (S kind : Kinds<S>()) Bless(kind);
    for (int second = 0; second < 30; ++second) {
        if (second % 5 == 0) Crowd(60);
        hero.SetHP(1), hero.SetShield(5);
        for (const Ref<Enemy>& foe : std::vector(room.enemyList)) {
            if (!foe->ExistHP()) continue;
            if (foe->ThisNode->x % 2) buffs.PlayerAttack(*foe, false, Direction::Left);
            else buffs.EnemyAttack(*foe);
        }
        buffs.PlayerMove();
        arena.Pass(1);
    }
    buffs.ClearBuffDebuff();
    arena.pools.PushAllMapObjects();
    arena.Pass(5);
    EXPECT_EQ(lent(), before);
}
