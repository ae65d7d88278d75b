#include "dungeon/FloorMood.h"

#include "dungeon/GridManager.h"
#include "dungeon/Torch.h"
#include "engine/draw/Light.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Tilemap.h"

namespace {

class Decorator {
public:
    explicit Decorator(Object& room) : room(room), ground(*room.Find<Tilemap>()), things(Object::Make("Mood", &room)) {}

    void Put(const Sprite& sprite, float x, float y, int order, bool flips) {
        if (!sprite) return;  // not every place has something for its walls and for its ground
        auto& picture = Object::Make(sprite.Name(), &things).Add<SpriteRenderer>();
        picture.ThisObject().LocalPosition({x, y});
        picture.sprite = sprite, picture.flipX = flips;
        picture.SortingLayer("Background"), picture.sortingOrder = order;
    }
    void Hang(const Sprite& sprite, int x, int y, bool flips) { Put(sprite, static_cast<float>(x), static_cast<float>(y) - 0.2f, 3, flips); }
    void Lay(const Sprite& sprite, int x, int y, bool flips) { Put(sprite, static_cast<float>(x), static_cast<float>(y), 2, flips); }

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

void Kindle(Object& room, const StageLook& look) {
    for (auto& torch : room.AllBelow<Torch>()) {
        for (auto& light : torch->ThisObject().AllBelow<Light>()) light->colour = look.fire, light->glow = look.glow;
        for (auto& flame : torch->ThisObject().AllBelow<SpriteRenderer>()) flame->colour = Lerp(white, look.fire, 0.6f);
    }
}

}  // namespace

void ShowStageMood(Object& room, const StageLook& look) {
    Kindle(room, look);
    for (auto& picture : room.AllBelow<SpriteRenderer>()) {
        const std::string& thing = picture->sprite.Name();
        if (thing == "Column") picture->colour = look.stone;
        if (thing != "Candles") continue;
        for (auto& light : picture->ThisObject().Parent()->AllBelow<Light>()) light->colour = look.fire, light->glow = look.glow * 0.7f;
    }
    if ((!look.wall && !look.ground) || room.Child("Mood")) return;

    // Here and there, without a pattern that the eye would find.
    Decorator decorator(room);
    const Rectangle cells = room.Find<Tilemap>()->Cells();
    int nextOnWall = 2, nextOnGround = 5;
    for (int y = static_cast<int>(cells.min.y); y < cells.Max().y; ++y) {
        for (int x = static_cast<int>(cells.min.x); x < cells.Max().x; ++x) {
            const bool isOverNiche = x == static_cast<int>(cells.min.x) || x + 1 == static_cast<int>(cells.Max().x);  // whoever stands there would hide it
            if (!isOverNiche && decorator.Is("_WallFront_0", x, y) && --nextOnWall < 1 && decorator.IsFree(x, y)) {
                decorator.Hang(look.wall, x, y, x % 2 == 0);
                nextOnWall = 3;
            } else if (decorator.Is("_Floor_0", x, y) && --nextOnGround < 1 && decorator.IsFree(x, y)) {
                decorator.Lay(look.ground, x, y, y % 2 == 0);
                nextOnGround = 8 + (x * 3 + y * 5) % 5;
            }
        }
    }
}

void ShowFloorMood(Object& room, const StageLook& look) {
    if (room.Child("Mood")) return;
    Kindle(room, look);
    for (auto& map : room.AllBelow<Tilemap>())
        if (map->ThisObject().name.find("Shadows") != 0) map->colour = look.stone;

    Decorator decorator(room);
    auto isBare = [&](int x) { return decorator.IsFree(x, 9) && decorator.Is("Front", x, 9) && !decorator.Is("_WallFront_2", x, 9); };  // no window
    for (int aside : {1, 2, 3}) {  // one on each side of the door
        if (!isBare(4 - aside) || !isBare(4 + aside)) continue;
        for (int side : {-1, 1}) decorator.Hang(look.wall, 4 + side * aside, 9, side > 0);
        break;
    }
    for (auto [x, y] : {std::pair{1, 1}, {7, 8}, {7, 3}, {1, 6}})
        if (decorator.IsFree(x, y) && decorator.Is("_Floor", x, y)) decorator.Lay(look.ground, x, y, x > 4);
}
