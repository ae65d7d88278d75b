#include <algorithm>
#include <charconv>

#include "engine/Engine.h"
#include "engine/ui/Canvas.h"

COMPONENT(Text);

static const AtStart reset(AtStart::ResetStatics, [] { TextTable::Find = nullptr; });

void Read(Loading& loading, const Value& value, TextKey& field) {
    field = TextKey(value.text);
    if (TextTable::Find && !field.empty() && !TextTable::Find(field)) loading.Problem(value, "the text table has no " + field);
}

void Text::Set(std::string_view value) {
    key.clear();
    if (text != value) text = value;
}

void Text::Set(int number) {
    char digits[12];
    Set({digits, std::to_chars(digits, digits + sizeof digits, number).ptr});
}

void Text::Key(std::string_view newKey) {
    key.assign(newKey);
    translated = ~0u;
}

const std::string& Text::Get() const {
    Translate();
    return text;
}

void Text::Translate() const {
    if (key.empty() || translated == TextTable::changes || !TextTable::Find) return;
    translated = TextTable::changes;
    const std::string* found = TextTable::Find(key);
    text = found ? *found : key;
}

TextStyle Text::StyleOf(float width, float scale) const {
    return {.font = font, .size = fontSize * scale, .width = wraps ? width : 0, .spacing = spacing, .lineSpacing = lineSpacing,
            .align = align, .bold = bold, .rich = rich, .isTyped = isTyped};
}

const TextLayout& Text::Layout(float width) const {
    Translate();
    if (layout.Set(text, StyleOf(width))) smallerRoom = {};
    return layout;
}

static bool Fits(const TextLayout& layout, Vec2 room) { return layout.Size().x <= room.x + 0.01f && layout.Size().y <= room.y + 0.01f; }

// The largest of some sizes that fits. What doesn't fit at half its size is squeezed in by Draw.
const TextLayout& Text::Smaller(Vec2 room) const {
    if (smallerRoom == room) return smaller;
    smallerRoom = room;
    float small = 0.5f, large = 1;  // fits, does not fit
    for (int i = 0; i < 5; ++i) {
        const float tried = (small + large) / 2;
        smaller.Set(text, StyleOf(room.x, tried));
        (Fits(smaller, room) ? small : large) = tried;
    }
    smaller.Set(text, StyleOf(room.x, small));
    return smaller;
}

static float WidthOf(const Text& text) {
    auto rect = RectTransform::Of(text.ThisObject());
    return rect ? rect->Rect().size.x : 0;
}

Vec2 Text::PreferredSize() const { return Layout(WidthOf(*this)).Size(); }
int Text::Characters() const { return Layout(WidthOf(*this)).Characters(); }
void Text::VisibleCharacters(int count) { visible = count, isTyped = true; }

void Text::Fit() {
    auto rect = RectTransform::Of(ThisObject());
    if (!rect) return;
    const Vec2 wanted = PreferredSize();
    if (!wraps && rect->anchorMin.x == rect->anchorMax.x) rect->size.x = wanted.x;
    if (rect->anchorMin.y == rect->anchorMax.y) rect->size.y = wanted.y;
}

void Text::Draw(const Affine& place, const Rectangle& rect, Color tint) {
    const TextLayout& whole = Layout(rect.size.x);
    const TextLayout& set = shrinks && wraps && !Fits(whole, rect.size) ? Smaller(rect.size) : whole;
    if (shrinks && set.Size().x > 0 && set.Size().y > 0) {
        const float scale = std::min({1.0f, rect.size.x / set.Size().x, rect.size.y / set.Size().y});
        if (scale < 1) {
            const Vec2 centre = rect.Centre();
            const Affine squeezed{{scale, 0}, {0, scale}, centre * (1 - scale)};
            return set.Draw(place * squeezed, {centre - rect.size / (2 * scale), rect.size / scale}, colour * tint, outline, visible);
        }
    }
    set.Draw(place, rect, colour * tint, outline, visible);
}

void Text::Sum(Checksum& sum, const Rectangle& rect) const {
    sum << Layout(rect.size.x).Version() << colour << outline << visible << shrinks << Fonts::losses;
}
