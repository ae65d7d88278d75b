#pragma once

#include "engine/Component.h"
#include "engine/Layers.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

// What animators change in the picture alone: code owns the transform, the flip and the colour, and compares them.
struct Pose {
    Vec2 offset, scale{1, 1};
    float rotation = 0;                    // about the feet
    Color tint{1, 1, 1, 1};
    float flash = 0;                       // towards white, 0 to 1
    struct Part { std::string_view name; float rotation = 0; Vec2 offset; float scale = 1; };
    std::vector<Part> parts;
    Sprite sprite;                         // shown in place of the renderer's own
};

// Where a picture was a moment ago, behind it: all of it in the world, or one part of it on the object.
struct Echo {
    Pose pose;
    std::optional<Affine> place;
    float alpha;
    Color colour;
    std::string_view only;
};

// Anything drawn in the world, in the order of sorting layer, order, and then a fixed one.
class Renderer : public Component {
public:
    FIELD(KnownName<&Layers::HasSorting>, sortingLayer, "Default");
    FIELD(int, sortingOrder, 0);

    virtual void Draw() = 0;               // adds its quads to the running batch, see Batch.h
    virtual Rectangle Bounds() const = 0;  // in the world; what no camera sees is not drawn
    void SortingLayer(std::string_view name) { sortingLayer = name; }
    std::int64_t SortingKey() const;
    struct Shown { std::int64_t key; Renderer* renderer; };
    static const std::vector<Shown>& InOrder();  // all that are on, back to front

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    Ref<Renderer> leader;                  // where there is one, orders count from its own

private:
    const std::uint32_t birth = ++births;  // what was made later lies over its equals
    static inline std::uint32_t births = 0;
};

class SpriteRenderer : public Renderer {
public:
    FIELD(Sprite, sprite, nullptr);
    FIELD(Color, colour, white);
    FIELD(bool, flipX, false);
    FIELD(bool, flipY, false);
    FIELD(MaterialRef, material, nullptr);
    FIELD(Vec2, drawSize, Vec2{0, 0});     // stretched to it by its borders, or repeated; 0: as it is
    FIELD(Color, outline, clear);          // around the whole shape, however it is posed

    void Alpha(float alpha) { colour.a = alpha; }
    const Sprite& ShownSprite() const { return pose.sprite ? pose.sprite : sprite; }
    void Draw() override;
    Rectangle Bounds() const override;

    Affine Place() const;                  // of the picture as it is drawn, in the world
    Pose pose;                             // the animator's
    std::vector<Echo> echoes;              // likewise

private:
    void DrawPose(Affine place, const Pose& posed, Color times, Color plus, const Material* with,
                  std::string_view only = {}) const;
};
