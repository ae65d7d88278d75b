#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <queue>
#include <set>

#include "dungeon/Door.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapSpecial.h"
#include "dungeon/MapStage.h"
#include "dungeon/RoomClass.h"
#include "dungeon/Torch.h"
#include "dungeon/Trap_AbyssDoor.h"
#include "dungeon/Trap_Alter.h"
#include "dungeon/Trap_Box.h"
#include "dungeon/Trap_Fire.h"
#include "enemies/Monster.h"
#include "engine/Asset.h"
#include "engine/Content.h"
#include "engine/Records.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Tilemap.h"
#include "world/Box.h"
#include "world/Footprint.h"

// Whether a room is fair, from its file alone.
namespace {

using std::filesystem::path;
using Cell = std::pair<int, int>;
using Cells = std::set<Cell>;

std::vector<std::string> RoomNames() {
    std::vector<std::string> names;
    path folder = ContentPath("rooms");
    for (auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".tmx") names.push_back(std::filesystem::relative(file.path(), folder).replace_extension().string());
    std::ranges::sort(names);
    return names;
}

Cells Beside(Cell cell) {
    const auto [x, y] = cell;
    return {{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}};
}
int Steps(Cell from, Cell to) { return std::abs(from.first - to.first) + std::abs(from.second - to.second); }

// What a room's file says.
class Plan {
public:
    explicit Plan(const std::string& roomName) : name(roomName), file(Assets::Load("Map/" + name)), room(*file.Template()) {
        const Map& map = *room.Find<Map>();
        const Tilemap& tiles = *room.Find<Tilemap>();
        for (int x = 0; x < map.numOfX; ++x)
            for (int y = 0; y < map.numOfY; ++y)
                if (const Sprite tile = tiles.Tile(x, y)) (tile.Name().find("Wall") == tile.Name().npos && tile.Name().find("Fence") == tile.Name().npos ? floor : walls).insert({x, y});
        for (const char* layer : {"Trap", "Enemy", "Obstacle", "NPC"})
            if (auto things = room.Child(layer))
                for (Object* thing : things->Children()) Add(*thing);
        if (map.entranceDoor) entrance = Place(map.entranceDoor->ThisObject());
        exits.erase(entrance);
        Loading loading;
        const Value xml = ReadXml(loading, ReadContent("rooms/" + name + ".tmx"));
        if (const Value* properties = xml.Part("properties"))
            for (const Value& note : properties->parts) notes.insert(note.Part("name")->text);
    }

    void Finds(Cell at, const std::string& what) const { Finds(Cells{at}, what); }
    void Finds(const Cells& cells, const std::string& what) const {
        std::string places;
        for (auto [x, y] : cells) places += fmt::format(", {} {}", x, y);
        if (!cells.empty()) ADD_FAILURE() << "content/rooms/" << name << ".tmx" << places << ": " << what;
    }

    // Pots may be broken on the way, nothing else.
    Cells Reached(const Cells& without = {}) const {
        Cells reached{entrance};
        for (std::queue<Cell> open({entrance}); !open.empty(); open.pop())
            for (Cell next : Beside(open.front()))
                if (!without.contains(next) && floor.contains(next) && !blocked.contains(next) && reached.insert(next).second) open.push(next);
        return reached;
    }
    // Where he can come to rest: ice carries him on. To fall is no way.
    Cells Stops(Cell from) const {
        Cells stops{from};
        for (std::queue<Cell> open({from}); !open.empty(); open.pop())
            for (Cell next : Beside(open.front())) {
                const int x = next.first - open.front().first, y = next.second - open.front().second;
                Cell at = open.front();
                for (; floor.contains(next) && !blocked.contains(next); next = {at.first + x, at.second + y}) {
                    at = next;
                    if (!ice.contains(at)) break;
                }
                const bool falls = ice.contains(at) && !floor.contains(next) && !walls.contains(next);
                if (!falls && stops.insert(at).second) open.push(at);
            }
        return stops;
    }
    Cell Inside(Cell door) const {
        for (Cell cell : Beside(door))
            if (floor.contains(cell)) return cell;
        return door;
    }
    Cell Wall(Cell door) const { return {Inside(door).first - door.first, Inside(door).second - door.second}; }
    bool IsFree(Cell from, Cell to) const {  // the line between
        if (from.first != to.first && from.second != to.second) return false;
        const int x = (to.first > from.first) - (to.first < from.first), y = (to.second > from.second) - (to.second < from.second);
        for (Cell at{from.first + x, from.second + y}; at != to; at = {at.first + x, at.second + y})
            if (blocked.contains(at) || pots.contains(at) || walls.contains(at)) return false;
        return true;
    }

    bool IsSafe(Cell cell) const {  // in the abyss: nobody notices him there
        const Map& map = *room.Find<Map>();
        return !bars.empty() && map.safeAreaStartX <= cell.first && cell.first <= map.safeAreaEndX && map.safeAreaStartY <= cell.second && cell.second <= map.safeAreaEndY;
    }
    bool IsInALine(Cell cell) const {
        return std::ranges::any_of(lines, [&](auto& line) {
            const auto [from, way] = line;
            const Vec2 off = WayOf(way);
            const bool isAhead = static_cast<float>(cell.first - from.first) * off.x + static_cast<float>(cell.second - from.second) * off.y > 0;
            return isAhead && IsFree(from, cell);
        });
    }

    const std::string name;
    AssetHandle file;
    Object& room;
    Cell entrance{4, 4};                                       // the camp has none
    Cells floor, walls, blocked, pots, boxes, exits, harmful, rotten, ice, bars, breakable;
    std::multimap<Cell, Ref<Object>> monsters;
    std::vector<std::pair<Cell, Direction>> lines;             // that arrows fly along
    std::set<std::string> notes;

private:
    static Cell Place(const Object& thing) { return {static_cast<int>(thing.LocalPosition().x), static_cast<int>(thing.LocalPosition().y)}; }

    void Add(Object& thing) {
        const Cell at = Place(thing);
        const std::string& tag = thing.tag;
        const bool isMonster = thing.Find<Enemy>() || thing.Find<Trap_RandomEnemy>(), isDoor = tag == "Door" || tag == "Gate" || tag == "StageClearDoor";
        const bool isPot = thing.name.starts_with("Pot"), lies = tag == "Thorn" || tag == "Frozen" || tag == "Swamp" || tag == "DropFloor" || tag == "SawRail";
        if (isMonster) monsters.insert({at, &thing});
        if (thing.Find<Trap_AbyssDoor>()) bars.insert(at);
        if (thing.Find<DestroyObstacle>()) breakable.insert(at);
        if (isDoor) exits.insert(at);
        if (isPot) pots.insert(at);
        if (tag == "Box") boxes.insert(at);
        if (tag == "DropFloor") rotten.insert(at);
        if (tag == "Frozen") ice.insert(at);
        if (tag == "ThornMonster")
            for (int x : {-1, 0, 1})
                for (int y : {-1, 0, 1}) harmful.insert({at.first + x, at.second + y});
        if (lies && tag != "Frozen" && tag != "Swamp") harmful.insert(at);
        if (auto stand = thing.Find<Footprint>(); stand && stand->size != Vec2{1, 1}) {  // a throne; a cage and a pet box may share a place
            for (int x = 0; x < static_cast<int>(stand->size.x); ++x)
                for (int y = 0; y < static_cast<int>(stand->size.y); ++y) {
                    const Cell cell{at.first + static_cast<int>(stand->lowerLeft.x) + x, at.second + static_cast<int>(stand->lowerLeft.y) + y};
                    if (!floor.contains(cell)) Finds(cell, thing.name + " has no room here");
                    standing.insert(cell), blocked.insert(cell);
                }
            return;
        }
        if (auto master = thing.Find<Enemy>(); master && master->IsAwaited()) return;  // sits on his throne
        if (tag == "" && !isMonster) return;                   // a decoration, or a saw on its rail
        if (tag == "Torch") {
            const std::string& wall = room.Find<Tilemap>()->Tile(at.first, at.second).Name();
            if (wall.find("_WallFront_0") == wall.npos) Finds(at, "a torch needs the bare front of a wall");
            return;
        }
        if (auto trap = thing.Find<Trap_Fire>())
            for (Direction way : trap->direction) lines.push_back({at, way});
        if (walls.contains(at) && tag == "ArrowTrap") return;  // most are built into one
        if (walls.contains(at)) Finds(at, thing.name + " stands in a wall");
        if (!walls.contains(at) && !floor.contains(at) && tag != "AirEnemy") Finds(at, thing.name + " has no ground");
        if (!(lies ? lying : standing).insert(at).second) Finds(at, thing.name + " stands on another thing");
        if (!isMonster && !isDoor && !isPot && !lies && tag != "ThornMonster") blocked.insert(at);
    }
    Cells standing, lying;
};

// The monsters that the book has for a stage.
template <class Page>
std::set<std::string> NamesOn() {
    std::set<std::string> names;
    for (Page monster : Kinds<Page>()) names.emplace(Name(monster));
    return names;
}
const std::set<std::string>& BookPage(int stage) {
    static const std::set<std::string> pages[] = {NamesOn<Stage1_Monster>(), NamesOn<Stage2_Monster>(), NamesOn<Stage3_Monster>(),
        NamesOn<Stage4_Monster>(), NamesOn<Stage5_Monster>(), NamesOn<Stage6_Monster>(), NamesOn<Stage7_Monster>(), NamesOn<Stage8_Monster>(), NamesOn<Stage9_Monster>()};
    return pages[std::clamp(stage, 1, 9) - 1];
}

std::set<std::string> KindsIn(const Object& monster) {
    if (auto enemy = monster.Find<Enemy>()) return {std::string(Name(enemy->enemyType))};
    std::set<std::string> kinds;
    for (auto& entry : monster.Find<Trap_RandomEnemy>()->enemyTypeList) kinds.emplace(Name(entry.enemyType));
    return kinds;
}
bool Shoots(const Object& monster) {
    if (auto random = monster.Find<Trap_RandomEnemy>())  // one of them may
        return std::ranges::any_of(random->enemyTypeList, [](auto& entry) { return Shoots(*Assets::Load("Enemies/" + std::string(Name(entry.enemyType))).Template()); });
    auto shooter = monster.Find<Monster>();
    return shooter && shooter->StrikesFromAfar();
}

}  // namespace

// Everything can be reached without breaking more than pots, and stands on a place of its own. At the entrance nothing can
// happen to somebody who looks first.
TEST(Rooms, AreFair) {
    for (const std::string& name : RoomNames()) {
        const Plan plan(name);
        const Cells reached = plan.Reached(), last = plan.Reached(plan.rotten);
        auto isReached = [&](Cell cell) { return reached.contains(cell); };
        const bool isEnd = name == "BossMap/BossMap_Arc" || name == "BossMap/BossMap_AbyssEye";  // of the run
        if (plan.exits.empty() && !isEnd) plan.Finds(plan.entrance, "there is no exit");
        Cells unreached, cutOff;
        for (Cell cell : plan.floor)
            if (plan.blocked.contains(cell)) continue;
            else if (!isReached(cell)) unreached.insert(cell);
            else if (!last.contains(cell) && !plan.rotten.contains(cell)) cutOff.insert(cell);
        for (Cell box : plan.boxes)  // perhaps there is none, and he stands on its place
            if (!plan.rotten.contains(box) && std::ranges::none_of(Beside(box), [&](Cell cell) { return last.contains(cell); })) cutOff.insert(box);
        plan.Finds(unreached, "nobody gets there");
        plan.Finds(cutOff, "nobody gets there, or away, once the floor has broken");
        const Cells stops = plan.Stops(plan.entrance);
        for (Cell box : plan.boxes)
            if (std::ranges::none_of(Beside(box), [&](Cell cell) { return stops.contains(cell); })) plan.Finds(box, "nobody gets to the box");
        for (Cell stop : plan.ice.empty() ? Cells() : reached)  // somebody in his way stops him anywhere
            for (Cell exit : plan.exits)
                if (!plan.Stops(stop).contains(exit)) plan.Finds(stop, fmt::format("over the ice nobody gets from here to the exit at {} {}", exit.first, exit.second));
        for (Cell exit : plan.exits)
            if (plan.pots.contains(plan.Inside(exit)) || plan.blocked.contains(plan.Inside(exit))) plan.Finds(exit, "something stands before the door");

        for (auto& [cell, monster] : plan.monsters)
            for (Cell goal : plan.rotten)  // a walker strolls one or two steps aside and one or two up or down
                if (const int x = std::abs(goal.first - cell.first), y = std::abs(goal.second - cell.second); monster->tag != "AirEnemy" && std::min(x, y) >= 1 && std::max(x, y) <= 2)
                    plan.Finds(goal, monster->name + " would fall before anybody lures it");

        if (!plan.room.Find<Map>()->entranceDoor) continue;
        const Cell first = plan.Inside(plan.entrance), second{2 * first.first - plan.entrance.first, 2 * first.second - plan.entrance.second};
        for (Cell cell : {first, second})
            if (plan.harmful.contains(cell) || plan.IsInALine(cell)) plan.Finds(cell, "this hurts who has just come in");
        for (auto& [cell, monster] : plan.monsters) {
            if (Steps(cell, plan.entrance) < 3) plan.Finds(cell, monster->name + " waits right behind the door");
            if (Shoots(*monster) && plan.IsFree(cell, plan.entrance)) plan.Finds(cell, monster->name + " shoots who has just come in");
        }
    }
}

// Floors ask a question. They have two exits, so that one can be special, on two sides, and two ways to each.
TEST(Rooms, OfAStageLeaveAChoice) {
    std::set<std::string> floors;
    for (auto& [stage, data] : AllRecords<StageData>())
        for (std::size_t level = 0; level < RoomClass::middleBosses; ++level)
            for (auto& name : data.mapLevelDatas.at(level).mapName) floors.insert(name);
    for (const std::string& name : floors) {
        const Plan plan(name);
        if (!plan.notes.contains("question")) plan.Finds(plan.entrance, "it has no question");
        if (plan.exits.size() != 2) plan.Finds(plan.entrance, fmt::format("it has {} exits", plan.exits.size()));
        else if (plan.Wall(*plan.exits.begin()) == plan.Wall(*plan.exits.rbegin())) plan.Finds(*plan.exits.begin(), "both exits are in one wall");
        Cells start{plan.Inside(plan.entrance), plan.entrance};  // out of the safe area one way is enough: he can wait until it is free
        for (Cell cell : plan.floor)
            if (plan.IsSafe(cell) || std::ranges::any_of(plan.bars, [&](Cell bars) { return Steps(cell, bars) < 2; })) start.insert(cell);
        for (Cell exit : plan.exits) {
            Cells chokes;
            for (Cell cell : plan.Reached())
                if (!plan.notes.contains("choke") && !start.contains(cell) && !Cells{plan.Inside(exit), exit}.contains(cell) && !plan.Reached({cell}).contains(exit)) chokes.insert(cell);
            plan.Finds(chokes, fmt::format("all ways to the exit at {} {} lead through here", exit.first, exit.second));
        }
    }
}

// Bars shut behind who leaves the safe area, and a monster that stays inside could never be felled. So it has one way out, where
// nobody gets by him, and beside the doorway one place: a golden ghoul, which may appear anywhere, stands in his way there.
TEST(Rooms, ShutNoMonsterInTheSafeArea) {
    for (const std::string& name : RoomNames()) {
        const Plan plan(name);
        if (plan.bars.empty()) continue;
        if (plan.bars.size() > 1) plan.Finds(plan.bars, "two ways lead into the safe area");
        Cells within = plan.Reached(plan.bars), open, breakable;
        within.erase(plan.entrance);
        if (plan.room.Find<MapStage>() && within.size() > 1) plan.Finds(within, "a golden ghoul has room beside him in the safe area");
        for (Cell cell : within) {
            if (!plan.IsSafe(cell)) open.insert(cell);
            for (Cell next : Beside(cell))
                if (plan.breakable.contains(next)) breakable.insert(next);
        }
        plan.Finds(open, "this is no part of the safe area");
        plan.Finds(breakable, "who breaks this opens a second way into the safe area");
        for (Cell cell : plan.floor)
            if (plan.IsSafe(cell) && cell != plan.entrance && !within.contains(cell) && !plan.blocked.contains(cell)) plan.Finds(cell, "nobody would notice him here, in the midst of them");
    }
}

// What the monster book says of a stage is true (it knows no ghosts), and no two rooms of a list have the same company. No room was forgotten.
TEST(Rooms, BelongToTheirStages) {
    std::set<std::string> known, met;
    const std::string scene = ReadContent("scenes/Game.xml") + ReadContent("scenes/2.Tutorial.xml");
    for (std::size_t at = scene.find("Map/"); at != scene.npos; at = scene.find("Map/", at + 1)) known.insert(scene.substr(at + 4, scene.find_first_of(",\"", at) - at - 4));
    int stage = 0;
    for (auto& [stageName, data] : AllRecords<StageData>()) {
        for (auto& level : data.mapLevelDatas) {
            std::map<std::multiset<std::string>, std::string> companies;
            for (const std::string& name : level.mapName) {
                known.insert(name);
                if (name.starts_with("BossMap/")) continue;
                const Plan plan(name);
                std::multiset<std::string> company;
                for (auto& [cell, monster] : plan.monsters) {
                    for (const std::string& kind : KindsIn(*monster)) {
                        met.insert(kind);
                        if (!BookPage(stage).contains(kind) && monster->tag != "GhostEnemy") plan.Finds(cell, fmt::format("a {} in {}", kind, stageName));
                    }
                    company.insert(monster->name.substr(0, monster->name.find(' ')));
                }
                const auto [other, isNew] = companies.try_emplace(company, name);
                if (!isNew) plan.Finds(plan.entrance, "the monsters of " + other->second);
            }
        }
        ++stage;
    }
    for (const char* ghost : {"Ghost", "RedGhost"}) EXPECT_TRUE(met.contains(ghost)) << ghost;
    for (const std::string& name : RoomNames())
        if (!name.starts_with("BossMap/")) EXPECT_TRUE(known.contains(name)) << name << " is in no list";
}

// Whom the player has freed may wait beside any altars that nobody has to fight for.
TEST(Rooms, OfAltarsHaveAPlaceForGuests) {
    for (const std::string& name : RoomNames()) {
        const AssetHandle file = Assets::Load("Map/" + name);
        const auto room = file.Template()->Find<MapSpecial>();
        if (room && !dynamic_cast<MapAbyssSpecialEnemy*>(&*room)) EXPECT_TRUE(room->monsterScholar && room->darkShaman) << name;
    }
}

// Nests and treasures are worth their trouble: in the palace, two altars let him choose there.
TEST(Rooms, OfNestsAndTreasuresBless) {
    constexpr int palace = 8;
    int stage = 0;
    for (auto& [stageName, data] : AllRecords<StageData>()) {
        if (stage++ > palace) break;
        for (std::size_t kind : {3, 4})
            for (const std::string& name : data.mapLevelDatas.at(kind).mapName)
                if (const Plan plan(name); plan.room.AllBelow<Trap_Alter>().size() != 2) plan.Finds(plan.entrance, "there are no two altars");
    }
}

// Leaves build/rooms/NAME.png: what a room looks like, without anything that moves. Each is taken when its file has changed.
TEST(Rooms, AllAreDrawn) {
    Screen::Open(540, 600, true);
    std::filesystem::create_directories("build/rooms/BossMap");
    for (const std::string& name : RoomNames()) {
        SCOPED_TRACE(name);
        const path file = "build/rooms/" + name + ".png";
        std::error_code isMissing;
        const auto taken = std::filesystem::last_write_time(file, isMissing);
        auto isOlder = [&](const std::string& source) { return std::filesystem::last_write_time(ContentPath(source)) < taken; };
        if (!isMissing && isOlder("rooms/" + name + ".tmx") && isOlder("art/atlas.json")) continue;
        Object& room = Assets::Load("Map/" + name).Template()->CopyInactive();
        for (auto& part : room.AllBelow<Component>())
            if (!dynamic_cast<Renderer*>(&*part) && !dynamic_cast<Light*>(&*part)) part->Enabled(false);
        for (auto& torch : room.AllBelow<Torch>()) torch->SetSkin(0);
        for (auto& box : room.AllBelow<Trap_Box>()) {
            auto& picture = box->ThisObject().Add<SpriteRenderer>();
            picture.sprite = "Box_Bronze", picture.SortingLayer("Character");
        }
        auto& camera = Object::Make("Camera").Add<Camera>();
        const Map& map = *room.Find<Map>();
        camera.ThisObject().Position({static_cast<float>(map.numOfX - 1) / 2, static_cast<float>(map.numOfY - 1) / 2});
        camera.size = std::max(static_cast<float>(map.numOfY), static_cast<float>(map.numOfX) / 0.9f) / 2;  // half its height
        room.SetActive(true);
        Screen::Draw();
        EXPECT_TRUE(Screen::Save(file));
        room.Destroy();
        camera.ThisObject().Destroy();
    }
    Screen::Close();
}
