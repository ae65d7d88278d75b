#include "engine/draw/Sprite.h"

#include <nlohmann/json.hpp>

#include "engine/Content.h"
#include "engine/Error.h"
#include "engine/Log.h"
#include "engine/draw/Pages.h"
#include "engine/draw/Screen.h"

namespace {

struct NameHash : std::hash<std::string_view> {
    using is_transparent = void;
};
using Sprites = std::unordered_map<std::string, SpriteData, NameHash, std::equal_to<>>;

Vec2 Pair(const nlohmann::json& numbers) { return {numbers[0], numbers[1]}; }

Rectangle BoundsOf(const std::vector<SpritePart>& parts) {
    Vec2 min{1e9f, 1e9f}, max = -min;
    for (const SpritePart& part : parts) {
        Vec2 low = part.at - part.size / 2, high = part.at + part.size / 2;
        min = {std::min(min.x, low.x), std::min(min.y, low.y)};
        max = {std::max(max.x, high.x), std::max(max.y, high.y)};
    }
    return {min, max - min};
}

// A plain box of 1 x 1, all of it one point of the white spot that each page begins with.
SpriteData White() {
    SpriteData data{.name = "White",
                    .parts = {{"body", 0, {{0.002f, 0.002f}, {}}, {}, {1, 1}, {0, -0.5f}}},
                    .size = {1, 1},
                    .bounds = {}};
    data.bounds = BoundsOf(data.parts);
    return data;
}

Sprites ReadAtlas() {
    Sprites sprites;
    std::string text;
    try {
        text = ReadContent("art/atlas.json");
    } catch (const KeyNotFoundError& error) {
        Log::Error(error.what());  // a game without its pictures still plays
    }
    const auto atlas = nlohmann::json::parse(text.empty() ? "{\"pages\": [], \"sprites\": {}}" : text);
    std::vector<Vec2> sizes;
    for (const auto& page : atlas["pages"]) {
        Pages::AddFile(ContentPath("art/" + page["file"].get<std::string>()));
        sizes.push_back({page["width"], page["height"]});
    }
    sprites.reserve(atlas["sprites"].size());
    for (const auto& [name, from] : atlas["sprites"].items()) {
        SpriteData& sprite = sprites[name];
        sprite.name = name;
        sprite.size = Pair(from["size"]);
        if (from.contains("pivot")) sprite.pivot = Pair(from["pivot"]);
        if (from.contains("border") && !from["border"].empty()) {
            const auto& border = from["border"];
            sprite.left = border[0], sprite.top = border[1], sprite.right = border[2], sprite.bottom = border[3];
            for (const auto& part : from["parts"]) Pages::KeepSharp(part["page"]);
        }
        for (const auto& part : from["parts"]) {
            const auto& rect = part["rect"];
            const int page = part["page"];
            const Vec2 unit = sizes.at(static_cast<std::size_t>(page));
            const float x = rect[0], y = rect[1], width = rect[2], height = rect[3];
            sprite.parts.push_back({part["name"],
                                    page,
                                    {{x / unit.x, (y + height) / unit.y}, {width / unit.x, -height / unit.y}},
                                    Pair(part["at"]),
                                    Pair(part["size"]),
                                    Pair(part.contains("hinge") ? part["hinge"] : part["at"])});
        }
        sprite.bounds = BoundsOf(sprite.parts);
    }
    sprites.insert_or_assign("White", White());
    return sprites;
}

Sprites& All() {
    static Sprites sprites = ReadAtlas();
    return sprites;
}

}  // namespace

bool Sprite::Exists(std::string_view name) {
    auto found = All().find(name);
    return found != All().end() && !found->second.isMissing;
}

// Its page is large enough for all to come. A picture that is larger loses its edges.
Sprite Sprite::Painted(std::string_view name, int width, int height, const void* rgba) {
    constexpr int side = 1024;
    auto [found, isNew] = All().try_emplace(std::string(name));
    SpriteData& sprite = found->second;
    if (isNew) sprite = {.name = std::string(name), .parts = {{"body", Pages::Add(side, side, Pages::Kind::Colours), {}, {}, {1, 1}, {}}}, .size = {1, 1}, .bounds = {}};
    SpritePart& part = sprite.parts[0];
    const int columns = std::min(width, side), rows = std::min(height, side);
    const float across = static_cast<float>(columns) / side, down = static_cast<float>(rows) / side;
    const int corner = (height - rows) / 2 * width + (width - columns) / 2;
    Pages::Write(part.page, 0, 0, columns, rows, static_cast<const std::uint32_t*>(rgba) + corner, width);
    part.source = {{0, down}, {across, -down}};
    sprite.bounds = BoundsOf(sprite.parts);
    return name;
}

Sprite::Sprite(std::string_view name) {
    if (name.empty()) return;
    auto found = All().find(name);
    if (found == All().end()) {
        Log::Error("no picture " + std::string(name));
        found = All().emplace(name, White()).first;
        found->second.name = name;
        found->second.isMissing = true;
    }
    data = &found->second;
}

const std::string& Sprite::Name() const {
    static const std::string none;
    return data ? data->name : none;
}
Vec2 Sprite::Size() const { return data ? data->size : Vec2{}; }

void Sprite::Prepare() const {
    if (!data || !Screen::IsOpen() || Screen::isOnDemand) return;
    for (const SpritePart& part : data->parts) Pages::Expect(part.page);
}

void Read(Loading& loading, const Value& value, Sprite& field) {
    if (!value.text.empty() && !Sprite::Exists(value.text)) loading.Problem(value, "no picture " + value.text);
    else field = value.text;
}
