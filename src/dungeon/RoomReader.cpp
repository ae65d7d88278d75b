#include <fmt/format.h>

#include <algorithm>

#include "engine/Content.h"
#include "engine/ObjectReader.h"

// Rooms are Tiled maps in content/rooms/, which the Tiled editor opens once the tile sets are baked. "Map/Hall_2" is
// Hall_2.tmx.
//
// - The map's class is the kind of room (MapStage, MapBossStage, ...), its properties are that class's fields:
//   entranceDoor = Entrance names an object. But `question` says what the room asks of the player, and `choke` that one of
//   its places has only one way, as an idea: these are for whoever draws, and for the tests.
// - The tile layer "Ground" is painted with Floor_0 for plain floor (looks alike are mixed in) or other floors, WallTop_0
//   for all walls, and nothing for holes. Fronts, edges, shadows and cliffs follow from the neighbours. Cell (0, 0) is the
//   lower left one.
// - Exits stand on floor, in the border or in the wall before it. A wall is drawn behind them, which remains where one is
//   taken away. An altar in the border stands in a niche, and so does the entrance: the hero comes from there, whether a way
//   leads back or not.
// - Object layers are named Trap, Enemy, Obstacle or NPC. An object's class is its template, "Dungeon/Door"; its place is
//   the cell that its upper left corner lies in. Properties set fields: Door.lockType = Gold.
namespace {

constexpr int tileSize = 60;  // pixels in the editor

class RoomReader {
public:
    RoomReader(Loading& loading, const Value& file) : loading(loading), map(file) {}

    Value Read() {
        width = Number(map, "width"), height = Number(map, "height");
        ReadTileSets();
        const Value* ground = Layer("layer", "Ground");
        if (!ground || !ground->Part("data")) {
            loading.Problem(map, "a room needs a tile layer Ground, written as CSV");
            return {};
        }
        ReadTiles(*ground->Part("data"));
        ReadNiches();

        Value room = Element("object", map);
        AddTilemap(room, "Background", 0, [this](int x, int y) { return GroundTile(x, y); });
        room.parts.push_back(Room());
        AddChildTilemap(room, "Edges", "Background", 1, [this](int x, int y) { return EdgeTiles(x, y); });
        AddChildTilemap(room, "Shadows", "Background", 2, [this](int x, int y) { return ShadowTiles(x, y); });
        AddChildTilemap(room, "Cliff", "Drop", 0, [this](int x, int y) { return Names{CliffTile(x, y)}; });  // behind who falls
        for (const Value& layer : map.parts)
            if (layer.name == "objectgroup") room.parts.push_back(Objects(layer));
        return room;
    }

private:
    using Names = std::vector<std::string>;

    static Value Element(const char* name, const Value& at) { return {name, "", at.line, {}, at.file}; }
    static std::string Text(const Value& element, std::string_view name) {
        const Value* part = element.Part(name);
        return part ? part->text : "";
    }
    int Number(const Value& element, std::string_view name) {
        int number = 0;
        std::string text = Text(element, name);  // places may have a fraction
        if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc{}) loading.Problem(element, element.name + " has no " + std::string(name));
        return number;
    }
    const Value* Layer(std::string_view kind, std::string_view name) const {
        auto found = std::ranges::find_if(map.parts, [&](auto& part) { return part.name == kind && Text(part, "name") == name; });
        return found == map.parts.end() ? nullptr : &*found;
    }

    // ---- Tiles ----

    void ReadTileSets() {
        for (const Value& set : map.parts) {
            if (set.name != "tileset") continue;
            std::string source = Text(set, "source");
            Value tileSet = ReadXml(loading, ReadContent("art/" + source.substr(source.rfind('/') + 1)));
            std::size_t first = static_cast<std::size_t>(Number(set, "firstgid"));
            for (const Value& tile : tileSet.parts) {
                if (tile.name != "tile") continue;
                std::size_t id = first + static_cast<std::size_t>(Number(tile, "id"));
                if (names.size() <= id) names.resize(id + 1);
                names[id] = Text(tile, "type");
            }
        }
    }

    void ReadTiles(const Value& data) {
        const char* text = data.text.data();
        const char* end = text + data.text.size();
        while (text < end) {
            unsigned id = 0;
            auto [stop, error] = std::from_chars(text, end, id);
            if (error == std::errc{}) {
                id &= 0x0fffffff;  // without the bits of a turned tile
                seed = 31 * seed + id;
                if (id > 0 && (id >= names.size() || names[id].empty())) loading.Problem(data, fmt::format("no tile {}", id));
                tiles.push_back(id < names.size() ? names[id] : "");
                text = stop;
            }
            ++text;
        }
        if (tiles.size() != static_cast<std::size_t>(width * height))
            loading.Problem(data, fmt::format("a room of {} x {} has {} tiles", width, height, tiles.size()));
        tiles.resize(static_cast<std::size_t>(width * height));
    }

    void ReadNiches() {
        std::string entrance;
        ForEachProperty(map, [&](const std::string& name, const std::string& value) {
            if (name == "entranceDoor") entrance = value;
        });
        for (const Value& layer : map.parts) {
            for (const Value& object : layer.parts) {
                if (object.name != "object") continue;
                const bool isEntrance = !entrance.empty() && Text(object, "name") == entrance;
                if (TypeOf(object).starts_with("Dungeon/Alter_") || isEntrance) niches.push_back(CellOf(object));
                else if (TypeOf(object) == "Dungeon/Door") doors.push_back(CellOf(object));
                if (TypeOf(object) == "Dungeon/Torch") torches.push_back(CellOf(object));
            }
        }
    }

    const std::string& At(int x, int y) const {  // y upwards
        static const std::string nothing;
        return x < 0 || y < 0 || x >= width || y >= height ? nothing : tiles[static_cast<std::size_t>((height - 1 - y) * width + x)];
    }
    static bool Has(const std::string& tile, const char* part) { return tile.find(part) != tile.npos; }
    static bool Holds(const std::vector<std::pair<int, int>>& cells, int x, int y) { return std::ranges::find(cells, std::pair{x, y}) != cells.end(); }
    bool IsExit(int x, int y) const {
        const bool isInBorder = x == 0 || y == 0 || x == width - 1 || y == height - 1;
        return (isInBorder || Holds(doors, x, y)) && IsWalkable(x, y) && !Holds(niches, x, y);
    }
    bool IsWalkable(int x, int y) const { return Has(At(x, y), "Floor") || Has(At(x, y), "Road"); }
    bool IsGround(int x, int y) const { return (IsWalkable(x, y) && !IsExit(x, y)) || Has(At(x, y), "Fence"); }
    bool IsWall(int x, int y) const { return Has(At(x, y), "Wall") || IsExit(x, y); }
    bool IsHole(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height && At(x, y).empty(); }
    bool IsOpen(int x, int y) const { return IsGround(x, y) || IsHole(x, y); }  // walls end there
    static std::string Palette(const std::string& tile) { return tile.substr(0, tile.find('_')); }

    // The same each time in this room, and without a pattern that the eye would find.
    int Chance(int x, int y, int count) const {
        unsigned hash = static_cast<unsigned>(x) * 374761393u + static_cast<unsigned>(y) * 668265263u + seed;
        hash = (hash ^ hash >> 13) * 1274126177u;
        return static_cast<int>((hash ^ hash >> 16) % static_cast<unsigned>(count));
    }

    Names GroundTile(int x, int y) const {
        const std::string& tile = At(x, y);
        if (Has(tile, "WallTop_0")) return {WallTile(x, y)};
        if (Has(tile, "_Road_0")) return {fmt::format("{}_Road_{}", Palette(tile), Chance(x, y, 2))};
        if (!Has(tile, "_Floor_0")) return {tile};
        static constexpr const char* floors[] = {"0", "0", "0", "1", "2"};
        static constexpr const char* rare[] = {"Crack_0", "Crack_1", "Moss_0", "Moss_1"};
        const auto kind = static_cast<std::size_t>(Chance(x, y, 40));
        return {Palette(tile) + "_Floor_" + (kind < std::size(rare) ? rare[kind] : floors[kind % std::size(floors)])};
    }
    std::string WallTile(int x, int y) const {
        int front = Holds(torches, x, y) ? 0 : Chance(x, y, 8);  // no window behind one
        return Palette(At(x, y)) + (IsOpen(x, y - 1) ? fmt::format("_WallFront_{}", front < 6 ? 0 : front - 5) : fmt::format("_WallTop_{}", Chance(x, y, 4)));
    }
    Names EdgeTiles(int x, int y) const {
        Names edges;
        if (IsExit(x, y)) edges.push_back(WallTile(x, y));
        if (!IsWall(x, y)) return edges;
        // A front shows its top as a narrow cap.
        std::string side = Palette(At(x, y)) + (IsOpen(x, y - 1) ? "_Cap" : "_Edge"), palette = Palette(At(x, y));
        if (IsOpen(x - 1, y)) edges.push_back(side + "Left");
        if (IsOpen(x + 1, y)) edges.push_back(side + "Right");
        if (IsOpen(x, y + 1)) edges.push_back(palette + "_EdgeTop");
        auto isFront = [&](int column) { return IsWall(column, y) && IsOpen(column, y - 1); };
        if (isFront(x)) edges.push_back(palette + "_Rim");
        if (isFront(x)) return edges;  // beside a front the top ends, too
        if (isFront(x - 1)) edges.push_back(palette + "_JoinLeft");
        if (isFront(x + 1)) edges.push_back(palette + "_JoinRight");
        return edges;
    }
    Names ShadowTiles(int x, int y) const {
        Names shadows;
        if (IsGround(x, y) && IsWall(x, y + 1)) shadows.push_back("Shadow_Top");
        if (IsGround(x, y) && IsWall(x - 1, y)) shadows.push_back("Shadow_Left");
        if (y > 0 && IsGround(x, y) && IsWall(x + 1, y)) shadows.push_back("Shadow_Right");  // nobody would see it in the dusk below
        // The room's frame falls back into the dark.
        if (x == 0) shadows.push_back("Dusk_Left");
        if (x == width - 1) shadows.push_back("Dusk_Right");
        if (y == 0) shadows.push_back("Dusk_Bottom");
        return shadows;
    }
    std::string CliffTile(int x, int y) const {
        return At(x, y).empty() && IsGround(x, y + 1) ? fmt::format("{}_Cliff_{}", Palette(At(x, y + 1)), Chance(x, y, 2)) : "";
    }

    void AddTilemap(Value& object, const char* sortingLayer, int order, const auto& tilesAt) {
        Value& tilemap = object.parts.emplace_back(Element("Tilemap", map));
        SetAttribute(tilemap, "sortingLayer", sortingLayer);
        SetAttribute(tilemap, "sortingOrder", std::to_string(order));
        Value cells = Element("cells", map);
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                for (const std::string& name : tilesAt(x, y)) {
                    if (name.empty()) continue;
                    Value cell = Element("cell", map);
                    SetAttribute(cell, "x", std::to_string(x));
                    SetAttribute(cell, "y", std::to_string(y));
                    SetAttribute(cell, "tile", name);
                    cells.parts.push_back(std::move(cell));
                }
            }
        }
        tilemap.parts.push_back(std::move(cells));
    }

    // One cell can have several, so each is a layer of its own.
    void AddChildTilemap(Value& room, const char* name, const char* sortingLayer, int order, const auto& tilesAt) {
        std::size_t most = 0;
        for (int i = 0; i < width * height; ++i) most = std::max(most, tilesAt(i % width, i / width).size());
        for (std::size_t layer = 0; layer < most; ++layer) {
            Value child = Element("object", map);
            SetAttribute(child, "name", layer ? fmt::format("{} {}", name, layer) : name);
            AddTilemap(child, sortingLayer, order, [&](int x, int y) {
                Names all = tilesAt(x, y);
                return layer < all.size() ? Names{all[layer]} : Names{};
            });
            room.parts.push_back(std::move(child));
        }
    }

    // ---- What is in it ----

    // In the editor's words, an element's properties.
    static void ForEachProperty(const Value& element, const auto& take) {
        if (const Value* properties = element.Part("properties"))
            for (const Value& property : properties->parts) take(Text(property, "name"), Text(property, "value"));
    }

    Value Room() {
        std::string kind = Text(map, "class");
        Value room = Element(kind.empty() ? "Map" : kind.c_str(), map);
        SetAttribute(room, "numOfX", std::to_string(width));
        SetAttribute(room, "numOfY", std::to_string(height));
        ForEachProperty(map, [&](const std::string& name, const std::string& value) {
            if (name != "question" && name != "choke") SetAttribute(room, name, value);
        });
        return room;
    }

    static std::string TypeOf(const Value& object) {
        const std::string type = Text(object, "type");
        return type.empty() ? Text(object, "class") : type;
    }
    std::pair<int, int> CellOf(const Value& object) { return {Number(object, "x") / tileSize, height - 1 - Number(object, "y") / tileSize}; }

    Value Objects(const Value& layer) {
        Value group = Element("object", layer);
        SetAttribute(group, "name", Text(layer, "name"));
        for (const Value& object : layer.parts) {
            if (object.name != "object") continue;
            Value use = Element("use", object);
            SetAttribute(use, "template", TypeOf(object));
            if (auto name = Text(object, "name"); !name.empty()) SetAttribute(use, "name", name);
            const auto [x, y] = CellOf(object);
            SetAttribute(use, "at", fmt::format("{} {}", x, y));
            ForEachProperty(object, [&](const std::string& name, const std::string& value) {
                auto dot = name.find('.');
                SetAttribute(dot == name.npos ? use : ComponentOf(use, name.substr(0, dot)), name.substr(dot + 1), value);
            });
            group.parts.push_back(std::move(use));
        }
        return group;
    }

    Loading& loading;
    const Value& map;
    int width = 0, height = 0;
    unsigned seed = 0;    // another for each room
    Names names, tiles;  // by number in the file; by cell, from the upper left
    std::vector<std::pair<int, int>> niches, doors, torches;
};

Value ReadRoom(Loading& loading, const Value& file) { return RoomReader(loading, file).Read(); }

const ObjectFiles rooms("Map/", "rooms/", ".tmx", &ReadRoom);

}  // namespace
