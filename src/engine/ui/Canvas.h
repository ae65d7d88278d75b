#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Font.h"
#include "engine/ui/RectTransform.h"

// The root of interface elements. They are drawn, and hit, in the order of their siblings, a parent before its
// children. A canvas inside a canvas has an order of its own. A window wider than the design gets bars at its sides.
class Canvas : public Component {
public:
    FIELD(float, width, 144);          // canvas units across
    FIELD(float, leastHeight, 256);    // a flatter window shows this height, and bars
    FIELD(int, order, 0);
    FIELD(bool, inSafeArea, false);

    Vec2 ToCanvas(Vec2 screen) const;  // from window pixels
    Vec2 ToScreen(Vec2 canvas) const;
    Vec2 Size() const;                 // in canvas units
    float Scale() const;               // pixels of a unit
    static std::vector<Canvas*> InOrder();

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
    virtual void Draw(const Rectangle& rect, Color tint) = 0;  // quads in the element's own space
    Ref<RectTransform> Rect() const { return Beside<RectTransform>(); }
};

class Image : public Graphic {
public:
    FIELD(Sprite, sprite, "White");
    FIELD(bool, preserveAspect, false);
    FIELD(std::string, fill, "");      // "": whole; "Horizontal", "Vertical", "Radial": `fillAmount` of it
    FIELD(float, fillAmount, 1);
    FIELD(bool, fillFromEnd, false);

    void Draw(const Rectangle& rect, Color tint) override;
    void NativeSize();
};

class Text : public Graphic {
public:
    FIELD(std::string, text, "");
    FIELD(std::string, font, "Body");
    FIELD(float, fontSize, 8);
    FIELD(TextAlign, align, TextAlign::Centre);
    FIELD(bool, bold, false);
    FIELD(bool, wraps, true);
    FIELD(bool, rich, true);
    FIELD(bool, shrinks, false);       // to fit its rectangle
    FIELD(float, outline, 0.8f);
    FIELD(float, spacing, 0);
    FIELD(float, lineSpacing, 1);
    FIELD(std::string, key, "");       // of the text table, shown in the chosen language

    void Set(std::string_view value);  // equal text costs nothing
    void Set(int number);
    const std::string& Get() const { return text; }
    Vec2 PreferredSize() const;        // known in the same frame
    int Characters() const;
    void VisibleCharacters(int count); // for typing; -1: all
    void Draw(const Rectangle& rect, Color tint) override;

private:
    mutable TextLayout layout;
    int visible = -1;
};
