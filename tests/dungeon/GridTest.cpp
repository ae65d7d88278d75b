#include <fmt/format.h>

#include "Camp.h"
#include "SmallRoom.h"
#include "characters/Arena.h"
#include "dungeon/AStar.h"
#include "dungeon/Door.h"
#include "dungeon/Tile.h"
#include "engine/Asset.h"

namespace {

class GridTest : public testing::Test {
protected:
    // Letters of SmallRoom.h, 7 x 7 from the top; O is an obstacle, D an open door.
    void Draw(const std::vector<std::string>& rows) {
        for (int y = 0; y < 7; ++y) {
            for (int x = 0; x < 7; ++x) {
                Tile& tile = *arena.At(x, y)->tile;
                const char letter = rows[static_cast<std::size_t>(6 - y)][static_cast<std::size_t>(x)];
                tile.TileType = letter == '#' ? TileType::Wall : letter == ' ' ? TileType::Empty : TileType::Floor;
                tile.TileTrigger = letter == 'O' ? TileTrigger::Obstacle : letter == 'D' ? TileTrigger::Door : TileTrigger::Empty;
            }
        }
    }
    Arena arena;
    GridManager& grid = arena.grid;
};

}  // namespace

TEST_F(GridTest, KnowsTheCellUnderAPlace) {
    grid.numOfX = arena.room->numOfX = 10;
    grid.numOfY = arena.room->numOfY = 8;
    struct Case { Vec2 place; int index; } cases[] = {
        {{3.5f, 2.2f}, 34}, {{3.49f, 2.5f}, 27}, {{9, 7}, 79}, {{9.2f, 0}, -1}, {{-0.1f, 0}, -1}};
    for (auto& cell : cases) EXPECT_EQ(grid.GetGridIndex(cell.place), cell.index) << cell.place.x << ' ' << cell.place.y;
    grid.NodeInit();
    EXPECT_FALSE(grid.GetNode(-1));
    EXPECT_FALSE(grid.GetNode(80));
    const NodeRef last = grid.GetNode(79);
    EXPECT_FALSE(last->GetRightNode());
    EXPECT_FALSE(last->GetLeftNode(0));
    EXPECT_EQ(last->GetLeftNode(2), grid.GetNode(7, 7));
}

TEST_F(GridTest, ATileSaysWhoMayStepOnIt) {
    using enum TileTrigger;
    struct Case { TileTrigger trigger; TileType type; bool hero, monster, spawn, item; } cases[] = {
        {Empty, TileType::Floor, true, true, true, true},
        {Empty, TileType::Frozen, true, true, true, true},
        {Empty, TileType::DropFloor, true, true, false, false},
        {Empty, TileType::Empty, true, true, false, false},
        {Empty, TileType::Wall, false, false, false, false},
        {Thorn, TileType::Floor, true, true, true, true},
        {Box, TileType::Floor, false, false, false, true},
        {PetBox, TileType::Floor, false, false, false, true},
        {VideoTape, TileType::Floor, false, false, false, true},
        {Door, TileType::Floor, true, false, false, true},
        {ShortCutDoor, TileType::Floor, true, false, false, true}};
    Tile& tile = *arena.At(3, 3)->tile;
    for (auto& cell : cases) {
        SCOPED_TRACE(fmt::format("{} on {}", Name(cell.trigger), Name(cell.type)));
        tile.TileTrigger = cell.trigger;
        tile.TileType = cell.type;
        EXPECT_EQ(tile.IsMovableTile(), cell.hero);
        EXPECT_EQ(tile.IsMovableTileEnemy(), cell.monster);
        EXPECT_EQ(tile.IsSpawnTile(), cell.spawn);
        EXPECT_EQ(tile.IsItemDropTile(), cell.item);
    }
}

TEST_F(GridTest, PathsGoRoundWhatIsInTheWay) {
    Draw({"#######",
          "#..O..#",
          "#..O..#",
          "#..O  D",
          "#.....#",
          "#  #..#",
          "#######"});
    auto length = [&](std::pair<int, int> from, std::pair<int, int> to, bool isFlying) {
        auto path = (isFlying ? AStar::FindPathAir : AStar::FindPath)(arena.At(from.first, from.second), arena.At(to.first, to.second), 0);
        return static_cast<int>(path.size());
    };
    EXPECT_EQ(length({1, 5}, {1, 5}, false), 1);
    EXPECT_EQ(length({2, 3}, {3, 2}, false), 3);
    EXPECT_EQ(length({2, 4}, {4, 4}, false), 0) << "behind a hole";
    EXPECT_EQ(length({2, 4}, {4, 4}, true), 7) << "which those with wings cross";
    EXPECT_EQ(length({5, 2}, {6, 3}, true), 0) << "an empty doorway";
    Player& hero = arena.Enter("SwordMan", {6, 3});
    arena.At(6, 3)->tile->TryOccupy(hero);
    EXPECT_EQ(length({5, 2}, {6, 3}, true), 3) << "a hero who stands in it can be reached";
    arena.Place({3, 2}, 10);
    EXPECT_EQ(length({2, 2}, {4, 2}, false), 0) << "a monster fills the gap";
}

TEST_F(GridTest, TheHeroArrivesOnTheNearestFreeCell) {
    Draw({"#######",
          "#.....#",
          "#.....#",
          "#.....#",
          "#.....#",
          "#.....#",
          "#######"});
    Player& hero = arena.Enter("SwordMan", {1, 1});
    auto arrival = [&](int x, int y) {
        NodeRef node = grid.TryClaimPlayerArrivalNode(hero, grid.GetNode(x, y));
        if (node) node->tile->Release(hero);
        return node ? fmt::format("{} {}", node->x, node->y) : "none";
    };
    EXPECT_EQ(arrival(3, 3), "3 3");
    arena.Place({3, 3}, 10);
    EXPECT_EQ(arrival(3, 3), "2 3") << "left first";
    arena.At(2, 3)->tile->TileTrigger = TileTrigger::VideoTape;
    EXPECT_EQ(arrival(3, 3), "3 4") << "then up";
    for (auto& node : arena.room->nodes) node->tile->TileType = TileType::Wall;
    EXPECT_EQ(arrival(3, 3), "none");
}

// A knight looks up, from 3 3. Where the blow comes from, what else is so, and whether it lands.
TEST_F(GridTest, AGuardParriesWhatHeSees) {
    Player& hero = arena.Enter("SwordMan", {1, 1});
    Enemy& knight = arena.PlaceMonster({3, 3}, 50);
    knight.ThisObject().name = "DarkKnight";
    knight.Direction(Direction::Up);
    Tile& tile = *arena.At(3, 3)->tile;
    ASSERT_EQ(tile.ActiveCharacter(), Ref<Character>(&knight));
    const int enemies = 1 << Layers::Number("Enemy"), birds = 1 << Layers::Number("AirEnemy");
    auto& buffs = arena.buffs;
    struct Case { const char* name; int x, y, layers; std::function<void()> given; bool lands; } cases[] = {
        {"from the front", 3, 5, enemies, [] {}, false},
        {"from behind", 3, 2, enemies, [] {}, true},
        {"from the side", 2, 3, enemies, [] {}, true},
        {"meant for others", 3, 2, birds, [] {}, false},
        {"his first block", 3, 2, enemies, [&] { knight.FirstBlock = true; }, false},
        {"is the only one", 3, 2, enemies, [] {}, true},
        {"from nearby", 3, 4, enemies, [] {}, false},
        {"from a corner that he shuts", 3, 4, enemies, [&] { for (auto [x, y] : {std::pair{2, 4}, {4, 4}, {3, 5}}) arena.At(x, y)->tile->TileType = TileType::Wall; }, true},
        {"through the guard", 3, 5, enemies, [&] { Bless(SynergyType::GuardBreaker); }, true},
        {"nothing hurts him", 3, 2, enemies, [&] { knight.IsImmotal = true; }, false}};
    for (auto& blow : cases) {
        blow.given();
        EXPECT_EQ(tile.IsAttackableTile(arena.At(blow.x, blow.y), blow.layers, 100), blow.lands) << blow.name;
        EXPECT_EQ(knight.HP(), 50);
    }
    knight.IsImmotal = false;
    for (auto [look, x, y] : {std::tuple{Direction::Up, 3, 5}, {Direction::Left, 1, 3}}) {
        knight.Direction(look);
        EXPECT_TRUE(tile.IsAttackableTile(arena.At(x, y), enemies)) << "shots break a guard, too, wherever he looks";
    }
    buffs.ClearBuffDebuff();
    hero.DefencedAttackRate = 0.5f;
    EXPECT_FALSE(tile.IsAttackableTile(arena.At(1, 3), enemies, 100)) << "a part gets through";
    EXPECT_EQ(knight.HP(), 50 - hero.GetDamage() / 2);
}

// ---- The route ----

TEST(Route, PassesTheRoomsOfAStage) {
    Camp camp;
    GridManager& grid = camp.Grid();
    std::map<int, int> levels;
    std::set<int> rooms;
    for (int left = grid.GetStageCount(); left > 0; --left) {
        EXPECT_EQ(grid.GetCurStageCount(), left);
        const int room = grid.GetRandomMapIndex();
        grid.containMapIndexList.push_back(room);
        ++levels[services.Game->floorLevel];
        rooms.insert(room);
    }
    const auto& counts = grid.CurStageData().mapSpread.mapCount;
    for (std::size_t level = 0; level < counts.size(); ++level) EXPECT_EQ(levels[static_cast<int>(level)], counts[level]) << "level " << level;
    EXPECT_GE(rooms.size(), 5u) << "none comes twice before as many were passed as its level has";
    EXPECT_TRUE(grid.TryGetDynamicMapName(grid.GetRandomMapIndex())->starts_with("BossMap/"));
}

// A room with three doors, entered with so many rooms still to pass.
TEST(Route, DoorsLeadOnAsFarAsTheStageHasRooms) {
    struct Case { int stage, left; float specialRate; std::size_t exits; const char* name; bool isBoss; float rateAfter; } cases[] = {
        {1, 8, 0, 1, "one way on", false, 10},
        {1, 4, 30, 1, "the chance of a special door grows", false, 40},
        {1, 4, 100, 3, "with a special door all stay", false, 20},
        {1, 1, 100, 1, "the last one leads to the boss", true, 100},
        {0, 5, 0, 1, "a beginner's first", false, 10},
        {0, 1, 100, 1, "and his boss", true, 100}};
    Camp camp;
    GridManager& grid = camp.Grid();
    const AssetHandle side = Assets::Load(PutRoom("Side", {"###", "#.#", "#E#"}, -1, "MapSpecial"));
    const AssetHandle hall = Assets::Load(PutRoom("Hall", {"##D##", "D...D", "##E##"}));
    grid.specialMaps = {side.Template()->Find<Map>()};
    for (auto& given : cases) {
        SCOPED_TRACE(given.name);
        grid.selectedStage = given.stage;
        grid.MapIndexSetting();
        grid.curMapSpread.mapCount = {given.left, 0, 0, 0, 0};
        grid.specialMapRate = given.specialRate;
        Map& room = *grid.InstantiateInactiveMap(*hall.Template())->Find<Map>();
        grid.Initialize(room);
        std::size_t exits = 0, special = 0;
        for (auto& door : room.DoorList) {
            if (door.Id() == room.entranceDoor.Id()) continue;
            ++exits;
            const bool isSpecial = grid.TileAt(door->ThisObject())->TileTrigger == TileTrigger::SpecialDoor;
            special += isSpecial;
            EXPECT_EQ(door->lockType, isSpecial ? LockType::Silver : LockType::Bronze);
            const auto name = grid.TryGetDynamicMapName(door->connectMapIndex);
            EXPECT_EQ(bool(name), !isSpecial);
            if (name) EXPECT_EQ(name->starts_with("BossMap"), given.isBoss);
        }
        EXPECT_EQ(exits, given.exits);
        EXPECT_EQ(special, exits > 1 ? 1u : 0u);
        EXPECT_EQ(grid.specialMapRate, given.rateAfter);
    }
}
