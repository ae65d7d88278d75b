#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <queue>
#include <set>

#include "dungeon/Map.h"
#include "dungeon/Torch.h"
#include "dungeon/Trap.h"
#include "engine/Asset.h"
#include "engine/Content.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Tilemap.h"

namespace {

using std::filesystem::path;

std::vector<std::string> RoomNames() {
    std::vector<std::string> names;
    path folder = ContentPath("rooms");
    for (auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".tmx") names.push_back(std::filesystem::relative(file.path(), folder).replace_extension().string());
    std::ranges::sort(names);
    return names;
}

}  // namespace

// From its entrance, or its fire, every free cell and every exit of a room can be reached without breaking anything but
// pots. Boxes are opened by who wants to.
TEST(Rooms, CanBeCrossed) {
    for (const std::string& name : RoomNames()) {
        AssetHandle file = Assets::Load("Map/" + name);
        Object& room = *file.Template();
        const Map& map = *room.Find<Map>();
        const Tilemap& ground = *room.Find<Tilemap>();
        enum Cell { Blocked, Free, Reached };
        std::map<std::pair<int, int>, Cell> cells;
        std::pair<int, int> start{4, 4};
        for (int x = 0; x < map.numOfX; ++x)
            for (int y = 0; y < map.numOfY; ++y)
                if (Sprite tile = ground.Tile(x, y)) cells[{x, y}] = tile.Name().find("Wall") == std::string::npos && tile.Name().find("Fence") == std::string::npos ? Free : Blocked;
        for (Object* layer : room.Children())
            for (Object* thing : layer->Children()) {
                const std::pair place{static_cast<int>(thing->LocalPosition().x), static_cast<int>(thing->LocalPosition().y)};
                const bool isPot = thing->name.starts_with("Pot");
                if (thing->name == "Entrance") start = place;
                if (thing->tag == "PlayerSelect") start = {place.first, place.second - 1};
                if (thing->tag == "PlayerSelect" || thing->tag == "Box" || (thing->tag == "Obstacle" && !isPot)) cells[place] = Blocked;
                if (thing->tag == "Door") EXPECT_EQ(cells[place], Free) << name << ": a door stands in a wall at " << place.first << ' ' << place.second;
            }
        EXPECT_TRUE(room.FindBelow<Trap_Door>()) << name << " has no exit";
        std::queue<std::pair<int, int>> open({start});
        cells[start] = Reached;
        for (; !open.empty(); open.pop()) {
            auto [x, y] = open.front();
            for (auto next : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}}) {
                auto cell = cells.find(next);
                if (cell == cells.end() || cell->second != Free) continue;
                cell->second = Reached;
                open.push(next);
            }
        }
        for (auto& [place, cell] : cells) EXPECT_NE(cell, Free) << name << ": nobody gets to " << place.first << ' ' << place.second;
    }
}

// Nobody waits right behind the door, and no two rooms have the same company.
TEST(Rooms, HaveTheirOwnMonsters) {
    std::map<std::set<std::string>, std::string> companies;
    for (const std::string& name : RoomNames()) {
        AssetHandle file = Assets::Load("Map/" + name);
        const Object& room = *file.Template();
        const Ref<Trap_Door> entrance = room.Find<Map>()->entranceDoor;
        const Ref<Object> monsters = room.Child("Enemy");
        if (!monsters || !entrance || monsters->ChildCount() == 0) continue;
        std::set<std::string> kinds;
        for (Object* monster : monsters->Children()) {
            const Vec2 way = monster->LocalPosition() - entrance->ThisObject().LocalPosition();
            EXPECT_GE(std::abs(way.x) + std::abs(way.y), 3) << name << ": " << monster->name;
            kinds.insert(monster->name.substr(0, monster->name.find(' ')));
        }
        auto [other, isNew] = companies.try_emplace(kinds, name);
        EXPECT_TRUE(isNew) << name << " has the monsters of " << other->second;
    }
}

// Leaves build/rooms/NAME.png: what a room looks like, without anything that moves.
TEST(Rooms, AllAreDrawn) {
    Screen::Open(540, 600, true);
    std::filesystem::create_directories("build/rooms/BossMap");
    for (const std::string& name : RoomNames()) {
        SCOPED_TRACE(name);
        Object& room = Assets::Load("Map/" + name).Template()->CopyInactive();
        for (auto& part : room.AllBelow<Component>())
            if (!dynamic_cast<Renderer*>(&*part) && !dynamic_cast<Light*>(&*part)) part->Enabled(false);
        for (auto& torch : room.AllBelow<Torch>()) torch->SetSkin(0);
        auto& camera = Object::Make("Camera").Add<Camera>();
        camera.ThisObject().Position({4, 4.5f});
        camera.size = 5;
        room.SetActive(true);
        Screen::Draw();
        EXPECT_TRUE(Screen::Save("build/rooms/" + name + ".png"));
        room.Destroy();
        camera.ThisObject().Destroy();
    }
    Screen::Close();
}
