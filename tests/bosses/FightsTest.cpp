#include <fmt/format.h>

#include "Duel.h"
#include "bosses/Boss_AbyssMaster.h"
#include "bosses/Boss_Ghost.h"
#include "characters/HeroAttack.h"
#include "combat/Bless.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "flow/ArcadeManager.h"
#include "meta/Infomation.h"
#include "world/CampFire.h"
#include "world/DamageText.h"
#include "world/Danger.h"
#include "world/ObjectPoolManager.h"

namespace {

class BossFights : public testing::TestWithParam<const char*> {
protected:
    const std::string boss = GetParam();
};
INSTANTIATE_TEST_SUITE_P(, BossFights, testing::Values("DarkKnightGeneral", "SlimeKing", "FrogKing", "GhostKing", "Rich", "EnemyBox_Middle", "AbyssMaster", "AbyssEye", "Prince"),
                         [](const auto& boss) { return std::string(boss.param); });

// The others' fights have tables of their own, with the strength that a run has by then.
class AllBosses : public BossFights {};
INSTANTIATE_TEST_SUITE_P(, AllBosses, testing::Values("DarkKnightGeneral", "SlimeKing", "FrogKing", "GhostKing", "Rich", "EnemyBox_Middle", "Gorgon", "MightyGorgon", "VoidKnight", "MightyVoidKnight",
                                                      "WhiteKnightGeneral", "Gaurdian", "MightyGaurdian", "Python", "AbyssMaster", "AbyssEye", "Prince", "Prince_Exiled", "Arc"),
                         [](const auto& boss) { return std::string(boss.param); });

TEST(Bosses, FeelHisSkillToo) {
    for (const char* boss : {"SlimeKing", "FrogKing", "GhostKing"}) {
        Duel duel(boss);
        Player& hero = Camp::Hero();
        const Ref<Enemy> himself = Camp::Room().Beside<MapBossStage>()->boss;
        const int before = himself->HP();
        hero.IsImmotal = true;
        for (int tries = 0; tries < 30 && himself->HP() == before; ++tries, duel.play->Wait(0.3)) {
            const nlohmann::json weak = duel.play->State()["boss"]["weak"];
            if (weak.empty()) continue;
            const int x = weak[0]["x"], y = weak[0]["y"], side = y > 2 ? -1 : 1;
            if (!Camp::At(x, y + side).IsMovableTile()) continue;
            Camp::Stand(x, y + side);
            duel.play->Hold(side < 0 ? "Up" : "Down", hero.GetSkillTime() + 0.1).Wait(0.5);
        }
        EXPECT_LT(himself->HP(), before) << boss;
    }
}

// Nobody is struck out of nowhere, and who only stands there has fallen within a minute.
TEST_P(BossFights, SpareWhoLeavesTheRedCells) {
    Duel duel(boss);
    for (auto& guard : std::vector(Camp::Room().enemyList))
        if (!guard->isBoss) guard->FinishOff();
    if (boss == "AbyssEye") Camp::Stand(2, 2); // it never strikes its doorway
    EXPECT_LE(duel.Play(Duel::Dodges, 40, 1000).hits[boss], 2);
    if (boss == "AbyssEye") Camp::Stand(2, 2);
    EXPECT_EQ(duel.Play(Duel::Stands, 60).lost, 14);
}

// What nobody has any more, but is still there.
std::string Leftovers(const std::set<NodeRef>& blocked) {
    std::string left;
    if (!Danger::All().empty() || Objects::First<DangerMark>()) left += " danger";
    for (const NodeRef& cell : Camp::Room().nodes)
        if (cell->tile->IsBlockedTile() && cell->tile->TileTrigger != TileTrigger::PlayerSelect && !blocked.contains(cell)) left += fmt::format(" a blocked cell {} {} {}", cell->x, cell->y, Name(cell->tile->TileTrigger));
    return left;
}

// Whatever befalls him, in the middle of whatever he does: he goes on, and when he dies all that is his ends. LIVES=100 finds more.
TEST_P(AllBosses, LeaveNothingBehind) {
    const char* lives = std::getenv("LIVES");
    const std::function<void(Enemy&)> events[] = {
        [](Enemy& boss) { boss.Freeze(0.5f); }, [](Enemy& boss) { boss.Daze(0.5f); }, [](Enemy& boss) { boss.Petrify(0.5f); },
        [](Enemy& boss) { boss.ForceMove(boss.ThisNode->GetNode(Random::Range(-1, 2), 0)); },
        [](Enemy& boss) { boss.HP(boss.HP() - 1); },
        [](Enemy&) {                           // the hall is left, and entered again
            Camp::Room().ThisObject().SetActive(false);
            services.ObjectPools->PushAll();
            EXPECT_TRUE(Danger::All().empty());
            Engine::Frame(0.02);
            Camp::Room().ThisObject().SetActive(true);
        }};
    for (int life = 0; life < (lives ? std::atoi(lives) : 1); ++life) {
        SCOPED_TRACE(life);
        Duel duel(boss, life);
        std::set<NodeRef> blocked;
        for (const NodeRef& cell : Camp::Room().nodes)
            if (cell->tile->IsBlockedTile()) blocked.insert(cell);
        Camp::Hero().IsImmotal = true;
        const Ref<Enemy> himself = Camp::Room().Beside<MapBossStage>()->boss;
        for (auto& happens : events) {
            duel.play->Wait(Random::Range(0.1f, 3.0f));
            happens(*himself);
        }
        const std::size_t monsters = Camp::Room().enemyList.size();  // a box goes on by making more, which may be far away
        for (int i = 0; Danger::All().empty() && Camp::Room().enemyList.size() <= monsters; ++i, duel.play->Wait(0.1)) ASSERT_LT(i, 150) << "he doesn't go on";
        duel.play->Wait(Random::Range(0.0f, 2.0f));
        himself->FinishOff();
        if (boss == "AbyssEye") {              // the run is over, and the hall is gone with it
            EXPECT_TRUE(Danger::All().empty());
            continue;
        }
        for (int i = 0; i < 3 || (himself->ThisObject().IsActive() && i < 20); ++i, duel.play->Wait(1))  // some come back
            for (auto& other : std::vector(Camp::Room().enemyList)) other->FinishOff();
        EXPECT_EQ(Leftovers(blocked), "");
        EXPECT_FALSE(himself->ThisObject().IsActive());
    }
}

// By a swordsman without a single blessing, but as strong as who gets there. DUELS=10 tells more of each.
TEST_P(BossFights, CanBeWon) {
    const char* duels = std::getenv("DUELS");
    for (int i = 0; i < (duels ? std::atoi(duels) : 1); ++i) {
        Duel duel(boss, i);
        const Duel::Outcome end = duel.Play(Duel::Fights, 150 + 13 * duel.stage, 14 + 2 * duel.stage);
        EXPECT_TRUE(end.isWon) << i;
        if (duels) printf("%s in %.0f s, lost %d\n", end.isWon ? "won" : "fell", end.seconds, end.lost);
    }
}

TEST(BossTricks, TheSlimeKingFallsApartIntoFour) {
    Duel duel("SlimeKing");
    Camp::Room().enemyList[0]->FinishOff();
    std::size_t young = 0;
    duel.play->Until([&] { return (young = std::max(young, Camp::Room().enemyList.size())) == 4; });
    EXPECT_TRUE(services.Game->bossClear);
    duel.play->Wait(1);
    const int before = services.Progression->bossClear;  // they are a part of him
    for (auto& slime : std::vector(Camp::Room().enemyList)) slime->FinishOff();
    duel.play->Until([&] { return services.Progression->bossClear == before + 1; });
}

int Swamps() {
    return static_cast<int>(std::ranges::count_if(Camp::Room().nodes, [](auto& cell) { return cell->tile->TileType == TileType::Swamp; }));
}

TEST(BossTricks, TheFrogKingFloodsHisHall) {
    for (bool isWave : {false, true}) {
        Duel duel("FrogKing");
        const int before = Swamps();
        duel.Play(Duel::Stands, 12, 1000);
        const int more = Swamps() - before;
        EXPECT_GE(more, 2);
        services.Arcade->played = isWave ? ArcadeMode::EnemyWave : ArcadeMode::Total;  // there the hall serves again
        duel.Play(Duel::Stands, 6, 1000);
        const int stay = Swamps();
        Camp::Room().enemyList[0]->FinishOff();
        EXPECT_EQ(Swamps() < stay, isWave);
        services.Arcade->played = ArcadeMode::Total;
    }
}

TEST(BossTricks, TheGhostKingsHeartWaitsWhereItWasAndLeavesAfterEachBlow) {
    Duel duel("GhostKing");
    const auto weak = [&] { return duel.play->State()["boss"]["weak"]; };
    duel.play->Until([&] { return !weak().empty(); });
    const json before = weak();
    Camp::Room().ThisObject().SetActive(false);
    duel.play->Wait(0.5);
    Camp::Room().ThisObject().SetActive(true);
    duel.play->Wait(0.5);
    EXPECT_EQ(weak(), before);

    Enemy& king = *Camp::Room().enemyList[0];
    EXPECT_FALSE(king.IsAttackAble());
    king.HP(king.HP() - 10);
    EXPECT_EQ(king.HP(), king.MaxHP - 10 - king.MaxHP / 10);
    const Vec2 heart{before[0]["x"], before[0]["y"]};
    const auto numbers = Objects::All<DamageText>();
    EXPECT_TRUE(std::ranges::any_of(numbers, [&](auto& number) { return Distance(number->ThisObject().Position(), heart) < 1; })) << "it is seen where he was struck";
    EXPECT_EQ(Distance(king.ThisNode->position, Camp::Hero().ThisNode->position), 1);
    EXPECT_EQ(weak(), json::array());
    duel.play->Until([&] { return !weak().empty(); });
    EXPECT_NE(weak(), before);
}

// For a moment after each hit his heart is nowhere. What was on its way to it, or is thrown just then, must do without.
TEST(BossTricks, TheGhostKingsHeartGoesWhileOthersAimAtIt) {
    for (PlayerType type : {PlayerType::Dancer, PlayerType::Pirate, PlayerType::Samurai}) {
        SCOPED_TRACE(Name(type));
        Store::SetText("SelectedPlayerType", std::string(Name(type)));
        Store::SetInt("PlayerUnlock_" + std::string(Name(type)), 1);
        Store::SetInt("PlayerLevel_" + std::string(Name(type)), 5);
        Duel duel("GhostKing");
        Player& hero = Camp::Hero();
        hero.MaxHP = 1000, hero.SetHP(1000);
        int hits = 0;
        for (int i = 0; i < 4; ++i) {
            const auto weak = [&] { return duel.play->State()["boss"]["weak"]; };
            duel.play->Until([&] { return !weak().empty(); });
            Camp::Stand(static_cast<int>(weak()[0]["x"]) - 1, weak()[0]["y"]);
            Enemy& king = *Camp::Room().enemyList[0];
            king.SetHP(king.MaxHP);
            if (i % 2) duel.play->Key("Right").Wait(0.5);
            duel.play->Hold("Right", hero.GetSkillTime() + 0.1).Wait(1.5);
            hits += king.HP() < king.MaxHP;
        }
        EXPECT_GE(hits, 2);
    }
}

Enemy& Master() { return *Camp::Room().Beside<MapBossStage>()->boss; }

// Hands protect the guardian, Arc is shut, and the ghost king's heart is elsewhere.
TEST(Bosses, FeelNoEffectWhileNoBlowCanReachThem) {
    for (const char* name : {"Gaurdian", "MightyGaurdian", "Python", "GhostKing", "Arc"}) {
        SCOPED_TRACE(name);
        Duel duel(name);
        BuffDebuffManager& buffs = *services.Buffs;
        Camp::Hero().IsImmotal = true;
        Enemy& master = Master();
        const int before = master.HP();
        Bless(SynergyType::Icelord, AlterType::Satellite);
        for (int i = 0; i < 20; ++i, duel.play->Wait(0.3)) {
            const NodeRef at = master.ThisNode, heart = services.Grid->curMap->ghostCore ? services.Grid->curMap->ghostCore->ThisNode : nullptr;
            const NodeRef below = at->GetNode(0, -1), corner = at->GetNode(1, -1);
            if (!below || !corner || (heart && Distance(heart->position, at->position) < 4)) continue;
            if (below->tile->IsEmptyTile()) Camp::Stand(below->x, below->y);
            buffs.CrossBomb(below, 5), buffs.CrossBombX(corner, 5), buffs.PurpleNova(below, 5, true);
            for (auto& foe : Camp::Room().enemyList)
                if (&*foe != &master) foe->SetHP(foe->MaxHP);  // the hands live on
        }
        EXPECT_EQ(master.HP(), before);
    }
}

// Some halls hold nothing that stands in the way, and have no layer for it.
TEST(Bosses, LeaveTheirFireInTheirHall) {
    for (const char* name : {"Gaurdian", "MightyGaurdian"}) {
        SCOPED_TRACE(name);
        Duel duel(name);
        Master().FinishOff();
        duel.play->Until([] { return !Camp::Room().CampFireList.empty(); }, 10);
        for (auto& fire : Camp::Room().CampFireList) EXPECT_TRUE(fire->ThisObject().IsBelow(Camp::Room().ThisObject()));
    }
}

// To a ghoul they are friends, and the lich's outlive him.
TEST(Bosses, AreBeatenWhoeverServesTheHeroIsLeft) {
    Duel duel("Rich", 2);
    services.Game->SwitchPlayer(PlayerType::Ghoul);
    duel.play->Until([] { return Camp::Room().enemyList.size() >= 3; }, 120);
    Bless(AlterType::Pocket);
    const int won = services.Progression->bossClear(), gold = services.Progression->Gold();
    Master().FinishOff();
    duel.play->Wait(0.5);
    EXPECT_GT(services.Progression->Gold(), gold);
    duel.play->Wait(6);
    EXPECT_GE(Camp::Room().enemyList.size(), 2);
    EXPECT_EQ(services.Progression->bossClear(), won + 1);
    EXPECT_FALSE(Camp::Room().CampFireList.empty());
    for (auto& fire : Camp::Room().CampFireList) {
        fire->FireOn(false);
        EXPECT_TRUE(fire->IsOn());
    }
    duel.play->Wait(1);
    const int paid = services.Progression->Gold();
    for (auto& friendly : std::vector(Camp::Room().enemyList)) friendly->FinishOff();
    duel.play->Wait(6);
    EXPECT_EQ(services.Progression->Gold(), paid) << "he wins once";
    EXPECT_EQ(services.Progression->bossClear(), won + 1);
}

// Who faces him sees it come.
TEST(Bosses, ThrowWhatAMonkCanGuard) {
    Duel duel("AbyssMaster");
    services.Game->SwitchPlayer(PlayerType::Monk);
    duel.play->Wait(0.5);
    auto& master = static_cast<Boss_AbyssMaster&>(Master());
    master.teleportTime = master.skillTime = 1000, master.abyssSpearTime = 2;
    master.ThisObject().SetActive(false);
    master.ThisObject().SetActive(true);
    Player& hero = Camp::Hero();
    hero.ShieldRate = 0;
    hero.MaxHP = 100, hero.SetHP(100);
    for (const char* way : {"Up", "Down"}) {             // he stands above
        Camp::Stand(4, 2);
        hero.isHide = true, hero.curHideTurn = 100;
        duel.play->Until([&] { return Danger::IsAt(hero.ThisNode->position); }, 30);
        const int before = hero.HP();
        EXPECT_EQ(Script::Do(std::string("press ") + way), "ok");
        duel.play->Wait(1.7);
        EXPECT_EQ(Script::Do(std::string("release ") + way), "ok");
        EXPECT_EQ(hero.HP() == before, way == std::string("Up")) << way;
        duel.play->Until([] { return Danger::All().empty(); }, 30).Wait(1);
    }
}

TEST(BossTricks, IceReachesTheGhostKingThroughHisHeart) {
    Duel duel("GhostKing");
    Camp::Hero().IsImmotal = true;
    Enemy& king = *Camp::Room().enemyList[0];
    for (int i = 0; i < 5; ++i) {
        duel.play->Until([&] { return !duel.play->State()["boss"]["weak"].empty(); });
        const NodeRef heart = Camp::Room().ghostCore->ThisNode, body = king.ThisNode;
        for (const NodeRef& cell : {body, heart}) {
            king.Thaw();
            services.Buffs->IceNova(cell);
            EXPECT_EQ(king.Frozen, std::abs(cell->x - heart->x) <= 1 && std::abs(cell->y - heart->y) <= 1);
        }
        king.Thaw();
        king.HP(king.HP() - 1);                // it goes elsewhere
        duel.play->Wait(0.5);
    }
}

TEST(BossTricks, ASlashThroughTheGhostKingHurtsOnlyHisHeart) {
    Store::SetText("SelectedPlayerType", "Samurai");
    Store::SetInt("PlayerUnlock_Samurai", 1);
    Duel duel("GhostKing");
    duel.play->Until([&] { return !duel.play->State()["boss"]["weak"].empty(); });
    Enemy& king = *Camp::Room().enemyList[0];
    const AssetHandle handle = Assets::Load("Enemies/Slime");
    const NodeRef cell = king.ThisNode;
    NodeRef beside;
    for (int x : {-1, 1})
        if (const NodeRef next = cell->GetNode(x, 0); next && next->tile->IsSpawnTile()) beside = next;
    ASSERT_TRUE(beside);
    Enemy& slime = *handle.Template()->Copy(beside->position, 0, &Camp::Room().ThisObject()).Find<Enemy>();
    const int before = king.HP(), slimeHP = slime.HP() + slime.Shield();
    Camp::Hero().Direction(Direction::Up);
    Camp::Hero().thisPlayerAttack->Attack(slime, 1);
    duel.play->Wait(0.1);
    EXPECT_LT(slime.HP() + slime.Shield(), slimeHP);
    EXPECT_EQ(king.HP(), before);
}

}  // namespace
