#include "dungeon/FloorMood.h"

#include <array>

#include "dungeon/Torch.h"
#include "engine/draw/Light.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Tilemap.h"

namespace {

struct Mood {
    std::uint32_t tint, fire;         // of stone; of torches
    float glow = 0.34f;               // of its torches
    const char* wall = "";            // hangs on fronts
    const char* ground = "";          // lies in corners
};
const Mood floors[8] = {{},
    /* B 1F, the guard    */ {0xfff0b4, 0xffcc66, 0.55f, "Deco_Guard", ""},
    /* B 2F, the armoury  */ {0xe4f6b8, 0xff8a3c, 0.34f, "Deco_Swords", "Deco_Coal"},
    /* B 3F, the archive  */ {0xf6d8ff, 0xffc46a, 0.34f, "Deco_Books", "Deco_Paper"},
    /* B 4F, the ossuary  */ {0xc4dcff, 0xe4dcff, 0.34f, "Deco_Skulls", "Deco_Bones"},
    /* B 5F, the wine     */ {0xffd498, 0xffa84a, 0.34f, "Deco_Wine", "Deco_Straw"},
    /* B 6F, the roots    */ {0xa8f09c, 0xd8e88a, 0.34f, "Deco_Roots", "Deco_Mushrooms"},
    /* B 7F, the drains   */ {0x9cecec, 0x8fe8d8, 0.34f, "Deco_Pipe", "Deco_Puddle"}};

// The tint is that of columns here: darker than whoever fights among them.
const std::array stages = std::to_array<Mood>({
    /* gatehouse   */ {0x8c81b2, 0xffb45a},
    /* cellars     */ {0x8c81b2, 0xffb45a},
    /* Bone Halls  */ {0x7389a2, 0x9fdcff, 0.45f},
    /* nest        */ {0x9faf7b, 0xe8e08a, 0.34f},
    /* Sunken      */ {0x548d99, 0x7ff0e0, 0.45f},
    /* garden      */ {0x9c9168, 0xffe08a, 0.45f},
    /* Silent      */ {0x969098, 0xffc48a, 0.45f},
    /* void        */ {0x9c6695, 0xe0a0ff, 0.45f},
    /* palace      */ {0xa88e68, 0xffc860, 0.45f},
    /* ribs        */ {0x8972b2, 0xd08aff, 0.45f, "Deco_Ribs", "Deco_OldRibs"},
    /* roots       */ {0x5a81a6, 0x8ac8ff, 0.45f, "Deco_Burrow", "Deco_Root"},
    /* cages       */ {0x4d877f, 0x7af0c8, 0.45f, "Deco_Gibbet", "Deco_Chains"},
    /* clockwork   */ {0xa1894d, 0xffd070, 0.45f, "Deco_Gears", "Deco_Cog"},
    /* the end     */ {0x4d877f, 0x7af0c8, 0.45f}});

class Decorator {
public:
    explicit Decorator(Object& room) : room(room), ground(*room.Find<Tilemap>()), things(Object::Make("Mood", &room)) {}

    void Put(const char* sprite, float x, float y, int order, bool flips) {
        auto& picture = Object::Make(sprite, &things).Add<SpriteRenderer>();
        picture.ThisObject().LocalPosition({x, y});
        picture.sprite = sprite, picture.flipX = flips;
        picture.SortingLayer("Background"), picture.sortingOrder = order;
    }
    void Hang(const char* sprite, int x, int y, bool flips) { Put(sprite, static_cast<float>(x), static_cast<float>(y) - 0.2f, 3, flips); }
    void Lay(const char* sprite, int x, int y, bool flips) { Put(sprite, static_cast<float>(x), static_cast<float>(y), 2, flips); }

    bool Is(const char* kind, int x, int y) const { return ground.Tile(x, y) && ground.Tile(x, y).Name().find(kind) != std::string::npos; }
    bool IsFree(int x, int y) const {
        for (Object* layer : room.Children())
            for (Object* thing : layer->Children())
                if (layer != &things && thing->name != "Danger" && Distance(thing->LocalPosition(), Vec2{static_cast<float>(x), static_cast<float>(y)}) < 0.9f) return false;
        return true;
    }

private:
    Object& room;
    const Tilemap& ground;
    Object& things;
};

void Kindle(Object& room, const Mood& mood) {
    for (auto& torch : room.AllBelow<Torch>()) {
        for (auto& light : torch->ThisObject().AllBelow<Light>()) light->colour = Color::Hex(mood.fire), light->glow = mood.glow;
        for (auto& flame : torch->ThisObject().AllBelow<SpriteRenderer>()) flame->colour = Lerp(white, Color::Hex(mood.fire), 0.6f);
    }
}

}  // namespace

void ShowStageMood(Object& room, int stage) {
    const Mood& mood = stages[std::min(static_cast<std::size_t>(std::max(stage, 0)), stages.size() - 1)];
    Kindle(room, mood);
    for (auto& picture : room.AllBelow<SpriteRenderer>()) {
        const std::string& thing = picture->sprite.Name();
        if (thing == "Column") picture->colour = Color::Hex(mood.tint);
        if (thing != "Candles") continue;
        for (auto& light : picture->ThisObject().Parent()->AllBelow<Light>()) light->colour = Color::Hex(mood.fire), light->glow = mood.glow * 0.7f;
    }
    if (!*mood.wall || room.Child("Mood")) return;

    // Here and there, without a pattern that the eye would find.
    Decorator decorator(room);
    const Rectangle cells = room.Find<Tilemap>()->Cells();
    int nextOnWall = 2, nextOnGround = 5;
    for (int y = static_cast<int>(cells.min.y); y < cells.Max().y; ++y) {
        for (int x = static_cast<int>(cells.min.x); x < cells.Max().x; ++x) {
            if (decorator.Is("_WallFront_0", x, y) && --nextOnWall < 1 && decorator.IsFree(x, y)) {
                decorator.Hang(mood.wall, x, y, x % 2 == 0);
                nextOnWall = 3;
            } else if (decorator.Is("_Floor_0", x, y) && --nextOnGround < 1 && decorator.IsFree(x, y)) {
                decorator.Lay(mood.ground, x, y, y % 2 == 0);
                nextOnGround = 8 + (x * 3 + y * 5) % 5;
            }
        }
    }
}

void ShowFloorMood(Object& room, int floor) {
    if (floor < 1 || floor > 7 || room.Child("Mood")) return;
    const Mood& mood = floors[floor];
    Kindle(room, mood);
    for (auto& map : room.AllBelow<Tilemap>())
        if (map->ThisObject().name.find("Shadows") != 0) map->colour = Color::Hex(mood.tint);

    Decorator decorator(room);
    for (int aside : {1, 2, 3}) {  // one on each side of the door
        if (!decorator.IsFree(4 - aside, 9) || !decorator.IsFree(4 + aside, 9) || !decorator.Is("Front", 4 - aside, 9) || !decorator.Is("Front", 4 + aside, 9)) continue;
        for (int side : {-1, 1}) decorator.Hang(mood.wall, 4 + side * aside, 9, side > 0);
        break;
    }
    if (*mood.ground)
        for (auto [x, y] : {std::pair{1, 1}, {7, 8}, {7, 3}, {1, 6}})
            if (decorator.IsFree(x, y) && decorator.Is("_Floor", x, y)) decorator.Lay(mood.ground, x, y, x > 4);
}
