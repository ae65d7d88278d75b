#pragma once

#include "engine/draw/Font.h"
#include "engine/draw/SpriteRenderer.h"

// Rich text in the world: signs, speech, damage numbers.
class WorldText : public Renderer {
public:
    FIELD(std::string, text, "");
    FIELD(KnownName<&Fonts::Exists>, font, "Body");
    FIELD(float, size, 0.4f);          // height of a line, units
    FIELD(Color, colour, white);
    FIELD(TextAlign, align, TextAlign::Centre);
    FIELD(float, outline, 0.04f);
    FIELD(float, width, 0);            // wraps there; 0: never

    void Text(std::string_view value);
    Vec2 Measure() const;
    void Draw() override;
    Rectangle Bounds() const override;

private:
    mutable TextLayout layout;
};
