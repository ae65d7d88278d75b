#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Fields.h"
#include "engine/Math.h"

// A picture of the atlas by name, made of one part or several ("body", "weapon"), so that one can move alone.
struct SpritePart {
    std::string name;
    int page = 0;
    Rectangle source;  // of the page, 0 to 1
    Vec2 at, size;     // centre and size, in units from the sprite's origin
};

struct SpriteData {
    std::string name;
    std::vector<SpritePart> parts;
    Vec2 size;
    float left = 0, bottom = 0, right = 0, top = 0;  // borders that do not stretch, in units
};

// Names a picture: cheap to copy and compare. Empty: none. A name that the atlas lacks is reported once and drawn as a
// bright box.
class Sprite {
public:
    Sprite() = default;
    Sprite(std::nullptr_t) {}
    Sprite(std::string_view name);
    Sprite(const char* name) : Sprite(std::string_view(name)) {}
    Sprite(const std::string& name) : Sprite(std::string_view(name)) {}
    static bool Exists(std::string_view name);

    const std::string& Name() const;             // "" for none
    Vec2 Size() const;
    const SpriteData* operator->() const { return data; }
    explicit operator bool() const { return data != nullptr; }
    bool operator==(const Sprite&) const = default;

private:
    const SpriteData* data = nullptr;
};
void Read(Loading& loading, const Value& value, Sprite& field);
