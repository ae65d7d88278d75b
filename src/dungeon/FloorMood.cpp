#include "dungeon/FloorMood.h"

#include "dungeon/Torch.h"
#include "engine/draw/Light.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Tilemap.h"

namespace {

struct Mood {
    std::uint32_t tint, torch;        // of stone; of fire
    const char* wall;                 // hangs on fronts
    const char* ground;               // lies in corners
    float glow = 0.34f;               // of its torches
};
const Mood moods[8] = {{},
    /* B 1F, the guard    */ {0xfff0b4, 0xffcc66, "Deco_Guard", "", 0.55f},
    /* B 2F, the armoury  */ {0xe4f6b8, 0xff8a3c, "Deco_Swords", "Deco_Coal"},
    /* B 3F, the archive  */ {0xf6d8ff, 0xffc46a, "Deco_Books", "Deco_Paper"},
    /* B 4F, the ossuary  */ {0xc4dcff, 0xe4dcff, "Deco_Skulls", "Deco_Bones"},
    /* B 5F, the wine     */ {0xffd498, 0xffa84a, "Deco_Wine", "Deco_Straw"},
    /* B 6F, the roots    */ {0xa8f09c, 0xd8e88a, "Deco_Roots", "Deco_Mushrooms"},
    /* B 7F, the drains   */ {0x9cecec, 0x8fe8d8, "Deco_Pipe", "Deco_Puddle"}};

}  // namespace

void ShowFloorMood(Object& room, int floor) {
    if (floor < 1 || floor > 7 || room.Child("Mood")) return;
    const Mood& mood = moods[floor];
    Object& decoration = Object::Make("Mood", &room);
    auto put = [&](const char* sprite, float x, float y, int order, bool flips) {
        auto& picture = Object::Make(sprite, &decoration).Add<SpriteRenderer>();
        picture.ThisObject().LocalPosition({x, y});
        picture.sprite = sprite, picture.flipX = flips;
        picture.SortingLayer("Background"), picture.sortingOrder = order;
    };
    for (auto& map : room.AllBelow<Tilemap>())
        if (map->ThisObject().name.find("Shadows") != 0) map->colour = Color::Hex(mood.tint);
    for (auto& torch : room.AllBelow<Torch>()) {
        for (auto& light : torch->ThisObject().AllBelow<Light>()) light->colour = Color::Hex(mood.torch), light->glow = mood.glow;
        for (auto& flame : torch->ThisObject().AllBelow<SpriteRenderer>()) flame->colour = Lerp(white, Color::Hex(mood.torch), 0.6f);
    }
    // Beside each torch, and in the corners of the ground.
    std::vector<int> taken;
    if (auto traps = room.Child("Trap"))
        for (Object* thing : traps->Children())
            if (thing->LocalPosition().y > 8.5f) taken.push_back(static_cast<int>(std::lround(thing->LocalPosition().x)));
    const Tilemap& ground = *room.Find<Tilemap>();
    auto isFree = [&](int x) {
        return std::ranges::find(taken, x) == taken.end() && ground.Tile(x, 9) && ground.Tile(x, 9).Name().find("Front") != std::string::npos;
    };
    for (int aside : {1, 2, 3}) {  // one on each side of the door
        if (!isFree(4 - aside) || !isFree(4 + aside)) continue;
        for (int side : {-1, 1}) put(mood.wall, static_cast<float>(4 + side * aside), 8.8f, 3, side > 0);
        break;
    }
    auto isFloor = [&](int x, int y) {
        for (Object* layer : room.Children())
            for (Object* thing : layer->Children())
                if (layer != &decoration && thing->name != "Danger" && Distance(thing->LocalPosition(), Vec2{static_cast<float>(x), static_cast<float>(y)}) < 0.9f) return false;
        return ground.Tile(x, y) && ground.Tile(x, y).Name().find("_Floor") != std::string::npos;
    };
    if (*mood.ground)
        for (auto [x, y] : {std::pair{1, 1}, {7, 8}, {7, 3}, {1, 6}})
            if (isFloor(x, y)) put(mood.ground, static_cast<float>(x), static_cast<float>(y), 2, x > 4);
}
