#include "engine/draw/WorldText.h"

COMPONENT(WorldText);

static const TextLayout& SetUp(TextLayout& layout, const WorldText& text) {
    layout.Set(text.text, {.font = text.font, .size = text.size, .width = text.width, .align = text.align});
    return layout;
}

void WorldText::Text(std::string_view value) { text = value; }
Vec2 WorldText::Measure() const { return SetUp(layout, *this).Size(); }
void WorldText::Draw() { SetUp(layout, *this).Draw(ThisObject().ToWorld(), {}, colour, outline); }

// Around its place, however it is aligned.
Rectangle WorldText::Bounds() const {
    const Vec2 reach = Times(Measure() + Vec2{size, size}, ThisObject().Scale());
    return {ThisObject().Position() - reach, reach * 2};
}
