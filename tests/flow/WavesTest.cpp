#include <deque>

#include "Camp.h"
#include "Tuned.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/ArcadeTypes.h"
#include "data/ArcadeWaveData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/Door.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "meta/ArtifactManager.h"

namespace {

using enum ArcadeWaveBuffType;

// The hero has come into the arena.
class Waves : public Camp {
public:
    Waves() {
        Hero().Beside<PlayerMapChange>()->Leave(10, 0, [] { return Arcade().played = ArcadeMode::EnemyWave, true; });
        play.Until([] { return Room().mapIndex == 10 && IsPlaying(); });
        Hero().IsImmotal = true;
    }
    static ArcadeManager& Arcade() { return *services.Arcade; }
    nlohmann::json State() { return play.State()["arcade"]; }

    void Take(ArcadeWaveBuff buff) {
        play.Until([] { return Arcade().isWaveBuffSelect; });
        Arcade().arcadeWaveBuffList[1] = buff;
        play.Until([&] { return play.Shows("Buff_1"); }).Wait(1).Press("Buff_1").Wait(0.1);
    }
    void Begin(ArcadeWaveBuff buff = {AlterChange, 0}) {
        Take(buff);
        Arcade().ArcadeWaveStart();
    }
    // All monsters of the wave have come, and fall with so much time left.
    void Win(float timeLeft = 1.5f) {
        const std::string wave = Arcade().GetWaveName();
        play.Until([] { return Arcade().isWaveStageOnFight; });
        while (Arcade().GetWaveName() == wave && !testing::Test::HasFailure()) {
            for (auto& monster : std::vector(Room().enemyList)) monster->FinishOff();
            Arcade().waveCurTime = timeLeft;
            play.Wait(0);
        }
    }
};

}  // namespace

TEST(Waves, ComeOneAfterTheOther) {
    std::deque<Tuned<ArcadeWaveData>> numbers;
    for (const char* wave : {"Wave1_1", "Wave1_2", "Wave1_3"})
        numbers.emplace_back(wave, ArcadeWaveData{.enemyTypeList = {SpawnEnemyType::Ghoul}, .rate = {1}, .Shard = {3}, .spawnMaxCount = 4, .spawnTime = 6, .nests = 3});
    Waves waves;
    EXPECT_EQ(waves.State()["wave"], "1-1");
    EXPECT_EQ(waves.State()["shards"], 200);
    waves.play.Until([&] { return !waves.State()["offers"].empty(); });
    waves.Arcade().ArcadeWaveStart();
    waves.play.Wait(3);
    EXPECT_TRUE(waves.Room().enemyList.empty()) << "he still chooses";

    waves.Begin();
    waves.play.Wait(0.1);
    EXPECT_EQ(waves.State()["time"], 20 + 4 * 6);
    waves.play.Wait(2.5);
    EXPECT_EQ(waves.Room().enemyList.size(), 3u) << "one from each nest that answers";
    waves.play.Wait(43);
    EXPECT_EQ(waves.State()["wave"], "1-2") << "its time is over";
    EXPECT_EQ(waves.Room().enemyList.size(), 4 * 3u);
    waves.Win();
    EXPECT_EQ(waves.State()["wave"], "1-3");

    waves.play.Wait(20 + 4 * 6 + 3);
    EXPECT_EQ(waves.State()["wave"], "1-3") << "this one must be won";
    waves.Hero().IsImmotal = false;
    for (auto& monster : waves.Room().enemyList) monster->Frozen = true;
    const int life = waves.Hero().HP();
    waves.play.Wait(10);
    EXPECT_EQ(waves.Hero().HP(), life - 2);
    waves.Win(0);
    EXPECT_EQ(waves.State()["wave"], "1-4");
}

TEST(Waves, PayForTheTimeLeft) {
    Waves waves;
    ArcadeManager& arcade = waves.Arcade();
    const struct { std::vector<ArcadeWaveBuff> taken; float left; int paid; } cases[] = {
        {{}, 1.5f, 0}, {{{QuickSweep, 0}, {QuickSweep, 2}}, 9.7f, 18 + 4 + 12}, {{{QuickSweep, 1}}, 9.7f, 18 + 8}};
    waves.Begin();
    arcade.WaveShardDropRate = 0;
    for (auto& [taken, left, paid] : cases) {
        arcade.selectedArcadeWaveBuffList = taken, arcade.waveShardCount = 0;
        waves.Win(left);
        EXPECT_EQ(arcade.waveShardCount, paid);
    }
}

// They are for who has won three waves, and then the elite one.
TEST(Waves, ShutTheirAltars) {
    Waves waves;
    const auto open = [&] { return std::ranges::count_if(waves.Room().AlterList, [](auto& altar) { return !altar->IsOff; }); };
    const auto altars = open();
    EXPECT_GT(altars, 0);
    waves.Begin({AttackUp, 0});
    for (int wave = 1; wave <= 3; ++wave) {
        EXPECT_EQ(open(), 0) << wave;
        waves.Win();
    }
    EXPECT_EQ(open(), altars);
    waves.Begin({AttackUp, 1});
    EXPECT_EQ(open(), 0);
    const int shards = waves.Arcade().waveShardCount;
    waves.Win(0);
    EXPECT_GE(waves.Arcade().waveShardCount, shards + 100);
    EXPECT_EQ(open(), altars);
}

// What each is worth, and to whom it is worth something else. By their grades all are worth 5, 7 or 9 here.
TEST(Waves, BuffsStayForTheRun) {
    std::deque<Tuned<ArcadeWaveBuffData>> numbers;
    for (ArcadeWaveBuffType buff : Kinds<ArcadeWaveBuffType>()) numbers.emplace_back(Name(buff), ArcadeWaveBuffData{{5}, {7}, {9}});
    Waves waves;
    ArcadeManager& arcade = waves.Arcade();
    Player& hero = waves.Hero();
    services.Artifacts->artifactShield = 5, services.Artifacts->stoneShield = 2;
    arcade.ArcadeStoneArtifactStatRate = 0;
    auto attack = [&] { return arcade.GetAttackDamage(); };
    auto most = [&] { return hero.GetMaxHP(); };
    auto rate = [&] { return static_cast<int>(std::lround(100 * arcade.ArcadeStoneArtifactStatRate)); };
    const struct { ArcadeWaveBuff buff; std::function<int()> what; int more; } cases[] = {
        {{AttackUp, 0}, attack, 5}, {{AttackUp, 2}, attack, 9}, {{NormalDamageUp, 1}, attack, 7}, {{BossDamageUp, 1}, attack, 0},
        {{HPUp, 1}, most, 7}, {{HPUp, 1}, [&] { return hero.HP(); }, 7}, {{StoneStat, 2}, rate, 9}, {{StoneStat, 2}, [&] { return hero.Shield(); }, 1},
        {{ShardUp, 2}, [&] { return arcade.waveShardCount; }, 9}, {{AlterChange, 2}, [&] { return arcade.waveShardCount; }, 9},
        {{ShardDropRate, 1}, [&] { return static_cast<int>(arcade.WaveShardDropRate); }, 7},
        {{SpeedUp, 0}, [&] { return static_cast<int>(std::lround(100 * (arcade.ArcadeAttackSpeedPlus + arcade.ArcadeMoveSpeedPlus))); }, 10},
        {{BuffAttackUp, 2}, attack, 0}, {{RandomAlter, 1}, [&] { return static_cast<int>(services.Buffs->run.slots.size()); }, 1}};
    for (auto& [buff, what, more] : cases) {
        const int before = what();
        arcade.isWaveBuffSelect = true;
        arcade.SelectWaveBuff(buff);
        EXPECT_EQ(what(), before + more) << ArcadeManager::GetWaveBuffName(buff) << ": " << ArcadeManager::GetWaveBuffText(buff);
        arcade.SelectWaveBuff(buff);
        EXPECT_EQ(what(), before + more) << "the choice was made";
    }
    EXPECT_EQ(arcade.selectedArcadeWaveBuffList.size(), std::size(cases));
    arcade.isEliteWave = true;
    EXPECT_EQ(attack(), 5 + 9 + 7);
    services.Game->SwitchPlayer(PlayerType::DarkSwordMan);
    EXPECT_EQ(ArcadeManager::GetWaveBuffText({HPUp, 0}), services.Strings->GetString("BuffShieldInfo", 5)) << "he has no health";
}

TEST(Waves, CardsWaitWhileHeLooksAround) {
    Waves waves;
    Play& play = waves.play;
    waves.Arcade().selectedArcadeWaveBuffList = {{AttackUp, 0}, {HPUp, 1}};
    play.Until([&] { return play.Shows("PutAside"); }).Wait(1).Key("Escape").Wait(0.3);
    EXPECT_FALSE(play.Shows("Buff_1"));
    waves.Arcade().ArcadeWaveStart();
    EXPECT_NE(waves.State()["offers"], nlohmann::json::array());
    play.Press("Choose").Wait(1).Press("Taken").Wait(0.5);
    EXPECT_FALSE(play.Shows("Buff_1")) << "he looks at what he has";
    play.Press("Leave").Wait(0.5);
    waves.Take({AttackUp, 2});
    EXPECT_FALSE(play.Wait(0.3).Shows("Choose"));
    play.Press("Taken").Wait(0.5).Press("Leave").Wait(0.3);
    EXPECT_EQ(waves.Arcade().selectedArcadeWaveBuffList.size(), 3u);
    waves.Arcade().ArcadeWaveStart();
    EXPECT_GT(play.Wait(0.1).State()["arcade"]["time"], 0);
}

TEST(Waves, CardsSpareWhoStillSwipes) {
    Waves waves;
    Play& play = waves.play;
    play.Until([&] { return play.Shows("Buff_1"); });
    for (int i = 0; i < 3; ++i) play.Drag(270, 700, 390, 700, 0.08).Wait(0.3);
    EXPECT_TRUE(waves.Arcade().selectedArcadeWaveBuffList.empty());
    play.Wait(0.5).Press("Buff_1").Wait(0.1);
    EXPECT_EQ(waves.Arcade().selectedArcadeWaveBuffList.size(), 1u);
}

TEST(Waves, OfferThreeOthersOnce) {
    Waves waves;
    ArcadeManager& arcade = waves.Arcade();
    arcade.selectedArcadeWaveBuffList = {{QuickSweep, 0}, {BuffAttackUp, 0}};
    std::map<int, int> grades;
    for (int i = 0; i < 1000; ++i) {
        std::vector<ArcadeWaveBuff> seen(arcade.arcadeWaveBuffList.begin(), arcade.arcadeWaveBuffList.end());
        arcade.isWaveBuffSelect = true, arcade.isBuffChagne = false;
        arcade.SetWaveBuff();
        for (const ArcadeWaveBuff& buff : arcade.arcadeWaveBuffList) {
            EXPECT_FALSE(std::ranges::count(seen, buff) || std::ranges::count(arcade.selectedArcadeWaveBuffList, buff));
            seen.push_back(buff), ++grades[buff.level];
        }
        const auto offered = arcade.arcadeWaveBuffList;
        arcade.SetWaveBuff();
        EXPECT_EQ(arcade.arcadeWaveBuffList, offered);
    }
    EXPECT_NEAR(grades[1], 660, 90);
    EXPECT_NEAR(grades[2], 240, 60);
}

// A white card can become one even here, and nothing lies behind the door yet.
TEST(Waves, AMasterKeyDoesNotOpenTheArena) {
    Waves waves;
    services.Buffs->ActivateSynergy(SynergyType::MasterKey);
    waves.play.Wait(2);
    for (auto& door : waves.Room().DoorList) EXPECT_FALSE(door->isUnLock);
}

TEST(Waves, LeadToArcAlsoWhenNobodyCanCome) {
    for (bool isWalledIn : {false, true}) {
        Waves waves;
        if (isWalledIn)
            for (auto& node : waves.Room().nodes)
                if (node->tile->IsEmptyTile() && node->x != 4) node->tile->SetTrigger(TileTrigger::Obstacle, &waves.Room().ThisObject());
        if (isWalledIn) Camp::Stand(4, 6), waves.At(4, 5).SetTrigger(TileTrigger::Obstacle, nullptr), waves.At(4, 4).SetTrigger(TileTrigger::Obstacle, nullptr);
        const Ref<Map> arena = &waves.Room();
        auto go = [&](Trap_Door& door) {
            waves.Hero().Beside<PlayerMapChange>()->StartMapChange(door);
            waves.play.Wait(0.5).Until(&Camp::IsPlaying);
        };
        auto expectAbove = [](const char* palette) {
            for (auto& row : services.PaletteSwap->beyond->AllBelow<SpriteRenderer>()) {
                const std::string masonry = row->sprite.Name();
                EXPECT_TRUE(masonry.starts_with(palette) || masonry.starts_with("Dusk")) << masonry << " goes on above the room";
            }
        };
        for (const char* boss : {"MightyGorgon", "MightyVoidKnight", "MightyGaurdian", "Arc"}) {
            expectAbove("Arcade");
            if (boss != std::string("Arc")) {
                waves.Begin();
                for (int i = 0; i < 3; ++i) waves.Win();
                waves.Begin();
                waves.Win();
            }
            EXPECT_TRUE(waves.Arcade().IsWaveModeBossRoomUnLock);
            waves.Take({ShardUp, 0});
            go(*waves.Room().DoorList.front());
            ASSERT_TRUE(waves.Room().ThisObject().name.ends_with(boss)) << waves.State();
            expectAbove("Boss");
            if (boss == std::string("Arc")) break;
            waves.play.Until([] { return !Camp::Room().enemyList.empty(); }, 30);
            while (!waves.Arcade().isBossClear && !testing::Test::HasFailure()) {
                for (auto& monster : std::vector(waves.Room().enemyList)) monster->FinishOff();
                waves.play.Wait(0.1);
            }
            go(*waves.Room().DoorList.front());
            EXPECT_EQ(Ref(&waves.Room()), arena);
        }
    }
}
