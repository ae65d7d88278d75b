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
    Rectangle source;  // of the page, 0 to 1, from the picture's lower left to its upper right: the height is negative
    Vec2 at, size;     // centre and size, in units from the sprite's origin
    Vec2 hinge;        // it turns around this when it moves alone
};

struct SpriteData {
    std::string name;
    std::vector<SpritePart> parts;
    Vec2 size, pivot{0.5f, 0.5f};                    // the pivot: where in the size the origin lies, 0 to 1
    Rectangle bounds;                                // of all parts, which may reach out of the size
    float left = 0, bottom = 0, right = 0, top = 0;  // borders that do not stretch, in units
    bool isMissing = false;                          // the atlas lacks it
    bool HasBorders() const { return left + bottom + right + top > 0; }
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
    static Sprite Painted(std::string_view name, int width, int height, const void* rgba);  // made now; the next of this name takes its place

    const std::string& Name() const;             // "" for none
    Vec2 Size() const;
    void Prepare() const;                        // now, so that no frame is late when it is first shown
    const SpriteData* operator->() const { return data; }
    explicit operator bool() const { return data != nullptr; }
    bool operator==(const Sprite&) const = default;

private:
    const SpriteData* data = nullptr;
};
void Read(Loading& loading, const Value& value, Sprite& field);
