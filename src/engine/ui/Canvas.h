#pragma once

#include "engine/Checksum.h"
#include "engine/draw/Font.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/RectTransform.h"

// The root of interface elements. They are drawn, and hit, in the order of their siblings, a parent before its
// children. A canvas inside a canvas can have another order than it. A window wider than the design gets bars at its sides.
//
// The canvas's space has its origin in the middle, and is the world's space for all objects on it.
class Canvas : public Component {
public:
    FIELD(float, width, 144);          // canvas units across
    FIELD(float, leastHeight, 256);    // a flatter window shows this height, and bars
    FIELD(int, order, 0);
    FIELD(bool, inSafeArea, false);    // reaches no further than that

    Vec2 ToCanvas(Vec2 screen) const;  // from window pixels
    Vec2 ToScreen(Vec2 canvas) const;
    Vec2 Size() const;                 // in canvas units
    float Scale() const;               // pixels of a unit
    Rectangle Area() const;            // of the window, in pixels
    Rectangle Whole() const;           // what it can show, in canvas units: beyond the safe area, but not on the bars
    static const std::vector<Canvas*>& InOrder();  // back to front
    static Canvas* Of(const Object& element);      // the outermost above it, which has the size; or null

    void OnEnabled() override;
    void OnDisabled() override;
};

// Fades a part of the interface, stops its buttons, lets touches through: three separate switches. Groups multiply.
class CanvasGroup : public Component {
public:
    FIELD(float, alpha, 1);
    FIELD(bool, interactable, true);
    FIELD(bool, blocksTouches, true);
    FIELD(bool, ignoreParents, false);
};

// What is drawn on a canvas: images and texts.
class Graphic : public Component {
public:
    FIELD(Color, colour, white);
    FIELD(MaterialRef, material, nullptr);
    FIELD(bool, takesTouches, false);

    void Alpha(float alpha) { colour.a = alpha; }
    virtual void Draw(const Affine& place, const Rectangle& rect, Color tint) = 0;  // the rectangle lies in its own space
    virtual void Sum(Checksum& sum, const Rectangle& rect) const = 0;               // all else that Draw looks at
    Ref<RectTransform> Rect() const { return Beside<RectTransform>(); }
};

// The game's text table. A text with a key shows what stands there, and again after a change of the language.
struct TextKey : std::string {
    using std::string::string;
    TextKey(std::string text) : std::string(std::move(text)) {}
};
void Read(Loading& loading, const Value& value, TextKey& field);
struct TextTable {
    static inline const std::string* (*Find)(std::string_view key) = nullptr;  // null for an unknown key
    static inline std::uint32_t changes = 0;                                   // counts up with each change of the language
};

class Image : public Graphic {
public:
    FIELD(Sprite, sprite, "White");
    FIELD(bool, preserveAspect, false);
    FIELD(std::string, fill, "");      // "": whole; "Horizontal", "Vertical", "Radial": `fillAmount` of it
    FIELD(float, fillAmount, 1);
    FIELD(bool, fillFromEnd, false);

    void Draw(const Affine& place, const Rectangle& rect, Color tint) override;
    void Sum(Checksum& sum, const Rectangle& rect) const override;
};

class Text : public Graphic {
public:
    mutable FIELD(std::string, text, "");
    FIELD(KnownName<&Fonts::Exists>, font, "Body");
    FIELD(float, fontSize, 8);
    FIELD(TextAlign, align, TextAlign::Centre);
    FIELD(bool, bold, false);
    FIELD(bool, wraps, true);
    FIELD(bool, rich, true);
    FIELD(bool, shrinks, false);       // to fit its rectangle, with its lines broken anew
    FIELD(bool, fits, false);          // its rectangle follows the text: the height, and the width of one that doesn't wrap
    FIELD(float, outline, 0.8f);
    FIELD(float, spacing, 0);
    FIELD(float, lineSpacing, 1);
    FIELD(TextKey, key, "");           // of the text table, shown in the chosen language

    void Set(std::string_view value);  // equal text costs nothing
    void Set(int number);
    void Key(std::string_view newKey);
    const std::string& Get() const;
    Vec2 PreferredSize() const;        // known in the same frame
    int Characters() const;
    void VisibleCharacters(int count); // for typing; -1: all
    void Draw(const Affine& place, const Rectangle& rect, Color tint) override;
    void Sum(Checksum& sum, const Rectangle& rect) const override;

    void Fit();                        // now, not before the next picture

private:
    const TextLayout& Layout(float width) const;
    const TextLayout& Smaller(Vec2 room) const;
    void Translate() const;
    TextStyle StyleOf(float width, float scale = 1) const;
    mutable TextLayout layout, smaller;
    mutable Vec2 smallerRoom;          // for which the smaller one is set; none after a change
    mutable std::uint32_t translated = ~0u;
    int visible = -1;
    bool isTyped = false;              // ever
};
