#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Enum.h"
#include "engine/draw/Sprite.h"

// Left, Centre and Right: in the middle of the height.
ENUM(TextAlign, Left, Centre, Right, TopLeft, Top, TopRight, BottomLeft, Bottom, BottomRight);

// How a text is set: font and language decide the letters, made on demand.
struct TextStyle {
    std::string_view font = "Body";
    float size = 8;            // height of a line, units
    float width = 0;           // 0: never wraps
    float spacing = 0;         // between letters, units
    float lineSpacing = 1;
    TextAlign align = TextAlign::Centre;
    bool bold = false, rich = true;
    bool isTyped = false;      // letter by letter: it fills its lines, since one that breaks off early seems to end there
    bool operator==(const TextStyle&) const = default;
};

struct Face;                   // a font file

struct Glyph {
    Vec2 at;                   // on its line, from the text's upper edge and the side it is aligned to
    float size = 0;            // of the letter, units
    float width = 0;           // to the next one
    Face* face = nullptr;
    unsigned index = 0;        // in the face
    float heavy = 0;
    Sprite sprite;             // in place of a letter
    Color colour;
    bool isTinted = false;     // by the text's own colour; false: a tag gave one
    int character = 0;         // index in the text, in characters, tags left out
};

// A set text. Setting an equal text in an equal style costs nothing. Tags: <color=#rrggbb> <color=red> <#rrggbb>
// <size=12> <size=80%> <sprite=3> <b>, each closed by </...> or by the end. Any other stands as it is written.
class TextLayout {
public:
    bool Set(std::string_view text, const TextStyle& style);  // whether anything changed
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    Vec2 Size() const { return size; }
    int Lines() const { return lines; }
    int Characters() const { return characters; }             // shown ones, for typing
    unsigned Version() const { return version; }              // that no other text has

    // Draws it into a rectangle as its style aligns it, or around a point, if the rectangle has no size. `visible`
    // characters of it; -1: all. The outline is as wide as given, in units.
    void Draw(const Affine& place, const Rectangle& into, Color colour, float outline, int visible = -1) const;

private:
    std::string text, font;
    TextStyle style;           // without its font, whose name would not be kept
    int language = -1;         // as Fonts counts them
    std::vector<Glyph> glyphs;
    Vec2 size;
    int lines = 0, characters = 0;
    unsigned version = 0;
};

class Fonts {
public:
    static void Language(std::string_view code);   // "en", "ko", "ja", "zh-CN", ...: whose faces are asked first
    static const std::string& Language();
    static std::vector<std::string> Names();       // of content/fonts.xml
    static bool Exists(std::string_view name);
    static void Forget();                          // the letters that were drawn; the device has gone
    static inline unsigned losses = 0;             // counts up when letters that were drawn are no longer where they were
};
