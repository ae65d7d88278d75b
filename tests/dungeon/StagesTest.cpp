#include <fmt/format.h>

#include <set>

#include "SmallRoom.h"
#include "Traveller.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/AbyssGate.h"
#include "dungeon/Gate.h"
#include "dungeon/MapLobby.h"
#include "dungeon/MapShortcut.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/RoomClass.h"
#include "dungeon/RoomExits.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Trap_Alter.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "engine/Asset.h"
#include "flow/AbyssManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/RunSummary.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "ui/HudPanel.h"
#include "ui/PaperScreen.h"
#include "ui/UIManager.h"
#include "world/CampFire.h"
#include "world/ObjectPoolManager.h"

// The ways through all stages. Where a hall is still to be built, an empty one stands in.
namespace {

class Wanderer {
public:
    Wanderer() {
        const std::string hall = PutRoom("Hall", {"##D##", "#...#", "D...#", "#...#", "##E##"}, -1, "MapBossStage").substr(std::string("Map/").size());
        GridManager& grid = traveller.Grid();
        for (int i = 0; i <= grid.LastStage(); ++i)
            if (auto& halls = const_cast<StageData&>(grid.StageDataOf(i)).mapLevelDatas.at(RoomClass::bosses).mapName; halls.empty()) halls = {hall, hall};
        grid.MapIndexSetting();
        for (MonsterType met : {MonsterType::Gorgon, MonsterType::Gaurdian, MonsterType::VoidKnight, MonsterType::Prince})
            services.MonsterBook->monsterExperience[met] = 1;
    }

    // Goes on until nothing leads on, and tells what he has passed, with the number of rooms: "Start:1 1:7 Hall:1 ..."
    std::string WalkOn(std::size_t branch = 0) {
        std::vector<std::pair<std::string, int>> passed;
        for (int rooms = 0; rooms < 80 && !testing::Test::HasFailure(); ++rooms) {
            const Map& room = traveller.Room();
            const std::string place = room.mapType == MapType::MapBoss ? "Hall" : room.mapIndex > 7 ? std::to_string(traveller.Grid().selectedStage) : room.ThisObject().name;
            if (passed.empty() || passed.back().first != place) passed.push_back({place, 0});
            ++passed.back().second;
            Trap_Door* exit = Next(branch);
            if (!exit || exit->connectMapIndex == 0) break;
            traveller.Go(*exit);
        }
        std::string text;
        for (auto& [place, count] : passed) text += (text.empty() ? "" : " ") + place + ":" + std::to_string(count);
        return text;
    }

    Traveller traveller;

private:
    Trap_Door* Next(std::size_t branch) {
        Map& room = traveller.Room();
        if (room.GateList.size() > branch) return &*room.GateList[branch];
        if (!room.AbyssGateList.empty() && !room.AbyssGateList[0]->IsLock) return &*room.AbyssGateList[0];
        return traveller.Forward();
    }
};

}  // namespace

TEST(Stages, AllBranchesLeadToThePalace) {
    for (std::size_t branch : {0, 1, 2}) {
        Wanderer wanderer;
        wanderer.traveller.Go(*dynamic_cast<MapLobby&>(wanderer.traveller.Room()).exitGate);
        const std::size_t first = 2 * branch + 2;
        EXPECT_EQ(wanderer.WalkOn(branch), fmt::format("Start:1 1:7 Hall:1 Crossroads:1 {}:6 Hall:1 {}:4 Hall:1 8:6 Hall:1", first, first + 1));
    }
}

// A general stands in where a stage has no hall, so that it doesn't end in a room without a way on.
TEST(Stages, GoOnWithoutAHall) {
    Wanderer wanderer;
    const_cast<StageData&>(wanderer.traveller.Grid().StageDataOf(3)).mapLevelDatas.at(RoomClass::bosses).mapName.clear();
    wanderer.traveller.Go(*dynamic_cast<MapLobby&>(wanderer.traveller.Room()).exitGate);
    EXPECT_EQ(wanderer.WalkOn(), "Start:1 1:7 Hall:1 Crossroads:1 2:6 Hall:1 3:5 Hall:1 8:6 Hall:1");
}

// Each door leads into the hall that begins its branch, the last into the palace.
TEST(Stages, TheDwarfsPassageSavesAWay) {
    const char* ways[] = {"Crossroads:1 2:6 Hall:1 3:4 Hall:1 8:6 Hall:1", "Hall:1 3:4 Hall:1 8:6 Hall:1", "Hall:1 5:4 Hall:1 8:6 Hall:1",
                          "Hall:1 7:4 Hall:1 8:6 Hall:1", "8:6 Hall:1"};
    const char* told[] = {"By way of the Gorgon", "By way of the Gorgon", "By way of the Guardian", "By way of the Void Knight", "Dwarf's Passage"};
    for (std::size_t door = 0; door < 5; ++door) {
        Wanderer wanderer;
        services.Progression->Gold(350);
        services.DungeonMaster->UseShortCutGold();
        services.DungeonMaster->UseShortCutADReward();
        wanderer.traveller.play.Wait(0.1).Until(&Camp::IsPlaying);
        EXPECT_EQ(services.Progression->Gold(), 50);
        auto& passage = dynamic_cast<MapShortcut&>(wanderer.traveller.Room());
        wanderer.traveller.Go(*passage.doors.at(door));
        EXPECT_EQ(wanderer.WalkOn(), ways[door]);
        EXPECT_EQ(ShownOfRun::Find("Route")->get(RunSummary::Take(RunEnd::StoryEnded)), told[door]);
    }
}

TEST(Stages, TheAbyssEndsBehindItsTwoLastHalls) {
    Wanderer wanderer;
    EnterAbyss(wanderer.traveller.Grid());
    wanderer.traveller.Hero().Beside<PlayerMapChange>()->Leave(2, 0);
    wanderer.traveller.play.Wait(0.1).Until(&Camp::IsPlaying);
    EXPECT_EQ(wanderer.WalkOn(), "AbyssStart:1 9:4 Hall:1 10:4 Hall:1 11:4 Hall:1 12:4 Hall:1 AbyssPassage:1 Hall:2");
}

// Unless a saved run would be forgotten by it: then he is asked.
TEST(Stages, OneSwipeLeadsIntoTheAbyss) {
    for (bool isRunSaved : {false, true}) {
        Traveller traveller;
        EnterAbyss(traveller.Grid());
        traveller.Hero().Beside<PlayerMapChange>()->Leave(2, 0);
        traveller.play.Wait(0.1).Until(&Camp::IsPlaying);
        const int start = traveller.Room().mapIndex;
        const NodeRef gate = traveller.Grid().GetNode(traveller.Room().AbyssGateList.at(0)->ThisObject().Position());
        traveller.Stand(gate->x, gate->y - 1);
        if (isRunSaved) {
            GridManager::AbyssMiddleSaveSelectedStage = 10;
            traveller.play.Key("Up").Until([&] { return traveller.play.Shows("Cancel"); }).Press("Cancel").Wait(2);
            EXPECT_TRUE(traveller.Room().mapIndex == start && GridManager::AbyssMiddleSaveSelectedStage.IsStored());
            traveller.play.Key("Up").Wait(0.5).Press("Confirm");
        } else {
            traveller.play.Key("Up");
        }
        traveller.play.Until([&] { return traveller.Room().mapIndex != start; });
        EXPECT_FALSE(GridManager::AbyssMiddleSaveSelectedStage.IsStored());
    }
}

// Whoever doesn't run the camp, as long as his second life can be ended.
TEST(Stages, AnExiledMasterHasAHallInTheAbyss) {
    Camp camp;
    EnterStage(camp.Grid(), 12);
    for (auto [ruler, level, expected] : {std::tuple{DungeonMaster::Prince, 0, "Princess_Exiled"}, {DungeonMaster::Princess, 3, "Prince_Exiled"}, {DungeonMaster::Prince, 4, ""}}) {
        services.Progression->DungeonMasterType(ruler);
        AbyssManager::AbyssLevel = level;
        std::set<std::string> halls, known{"BossMap/BossMap_Python"};
        if (*expected) known.insert(std::string("BossMap/BossMap_") + expected);
        for (int i = 0; i < 50; ++i) halls.insert(camp.Grid().TryGetDynamicMapName(camp.Grid().GetRandomBossMapIndex()).value());
        EXPECT_EQ(halls, known) << level;
    }
}

TEST(Stages, AFightAgainstTimeCostsAnAltar) {
    for (bool isWon : {false, true}) {
        Traveller traveller;
        const AssetHandle fight = Assets::Load(PutRoom("Fight", {"##D##", "#A.A#", "#...#", "#...#", "##E##"}, -1, "MapAbyssSpecialEnemy"));
        traveller.Grid().abyssSpecialEnemyMaps = {fight.Template()->Find<Map>()};
        traveller.Grid().MapIndexSetting();
        services.Abyss->AbyssLevel = 20;
        traveller.Hero().Beside<PlayerMapChange>()->Leave(traveller.Grid().abyssSpecialEnemyMaps[0]->mapIndex, 1);
        traveller.play.Wait(0.1).Until(&Camp::IsPlaying);
        Map& room = traveller.Room();
        const auto altars = room.AlterList;  // a broken one leaves it
        auto clock = [] { return services.Ui->Hud().arcadeWaveTimerText; };
        EXPECT_FALSE(clock()->ThisObject().IsActive());
        const Ref<Enemy> slime = services.ObjectPools->PopFromPool(SpawnEnemyType::Slime, {1, 1}, &room.ThisObject())->Find<Enemy>();
        slime->Frozen = true;
        traveller.play.Wait(2);
        EXPECT_EQ(clock()->Get().substr(0, 18), " <color=white>0:10") << "a level adds a tenth of a second";
        traveller.play.Wait(6);
        EXPECT_EQ(clock()->Get().substr(0, 16), " <color=red>0:04");
        Camp::Hero().SetHP(0), Camp::Hero().SetShield(0);
        traveller.play.Wait(6);
        EXPECT_EQ(clock()->Get().substr(0, 16), " <color=red>0:04") << "he is asked whether he gets up";
        Camp::Hero().SetHP(1);
        if (isWon) {                           // only a friend of his is left
            services.Game->SwitchPlayer(PlayerType::Ghoul);
            services.ObjectPools->PopFromPool(SpawnEnemyType::Ghoul, {3, 1}, &room.ThisObject());
            slime->ThisObject().SetActive(false), std::erase(room.enemyList, slime);
        }
        traveller.play.Wait(6);
        EXPECT_FALSE(clock()->ThisObject().IsActive());
        EXPECT_EQ(altars.at(0)->IsBreak, !isWon);
        EXPECT_FALSE(altars.at(1)->IsBreak);
    }
    EXPECT_EQ(CountdownText(65.999f), "1:05<size=60%>:99</size>");
}

// Floors, walls, edges, cliffs and what lies beyond: none is forgotten.
TEST(Stages, EachPlaceHasItsOwnColours) {
    for (const char* key : {"TileSkinIndex", "CampfireSkinIndex"}) Store::SetInt(key, 2);
    Store::SetInt("ArcadeClear_RageModeAbyss", 1);
    Wanderer wanderer;
    auto palettes = [&] {
        std::set<std::string> seen;
        auto see = [&seen](const Sprite& tile) { seen.insert(tile.Name().substr(0, tile.Name().find('_'))); };
        for (auto& layer : wanderer.traveller.Room().ThisObject().AllBelow<Tilemap>())
            for (auto& cell : layer->cells) see(cell.tile);
        for (auto& row : services.PaletteSwap->beyond->AllBelow<SpriteRenderer>()) see(row->sprite);
        seen.erase("Shadow"), seen.erase("Dusk");
        return seen;
    };
    EXPECT_EQ(palettes(), std::set<std::string>{"CampSkin2"});
    EXPECT_EQ(wanderer.traveller.Room().CampFireList.at(0)->animator->Beside<SpriteRenderer>()->sprite.Name(), "CampFire_Skin2");
    constexpr const char* places[] = {"Dungeon", "Dungeon", "Crypt", "Nest", "Sunken", "Garden", "Silent", "Void", "Palace", "Abyss", "Lair", "Deep", "Works"};
    for (int stage = 1; stage < 13; ++stage) {
        EnterStage(wanderer.traveller.Grid(), stage);
        wanderer.traveller.Hero().Beside<PlayerMapChange>()->Leave(wanderer.traveller.Grid().GetRandomMapIndex(), 1);
        wanderer.traveller.play.Wait(0.1).Until(&Camp::IsPlaying);
        EXPECT_EQ(palettes(), std::set<std::string>{places[stage]}) << stage;
        EXPECT_EQ(services.PaletteSwap->beyond->Child(0).Find<SpriteRenderer>()->colour, wanderer.traveller.Room().tileMap->colour) << stage;
    }
}

// Red must be free on its floor. Its walls still tell where it is.
TEST(Stages, AHallHasItsOwnFloorAndTheRimsOfItsStage) {
    for (auto [hall, rim] : {std::pair{"DarkKnightGeneral_Crypt", "Crypt_"}, {"Gaurdian", "Garden_"}, {"Python", "Works_"}}) {
        Camp camp;
        ASSERT_EQ(Script::Do(std::string("enter BossMap/BossMap_") + hall), "ok");
        camp.play.Until([] { return Camp::Grid().isBossMap; });
        const Object& room = Camp::Room().ThisObject();
        for (auto& cell : room.Find<Tilemap>()->cells) EXPECT_TRUE(cell.tile.Name().starts_with("Boss_")) << cell.tile.Name();
        int rims = 0;
        for (auto& layer : room.AllBelow<Tilemap>())
            for (auto& cell : layer->cells) rims += cell.tile.Name().starts_with(rim);
        EXPECT_GT(rims, 20) << hall;
    }
}
