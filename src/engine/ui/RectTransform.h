#pragma once

#include "engine/Component.h"

// The place of an interface element: anchored to its parent's rectangle, in canvas units (144 across). Where the two
// anchors of an axis are equal, `size` is its size there; where they differ, it stretches, and `size` is added to it.
//
// In files the anchors can be named: anchor="TopLeft", "Top", "Centre", "Stretch", "StretchTop", ...
//
// The object's own place follows from this one. Who moves the object, a tween say, moves `at` with it.
class RectTransform : public Component {
public:
    FIELD(Vec2, anchorMin, Vec2{0.5f, 0.5f});
    FIELD(Vec2, anchorMax, Vec2{0.5f, 0.5f});
    FIELD(Vec2, pivot, Vec2{0.5f, 0.5f});
    mutable FIELD(Vec2, at, Vec2{0, 0});  // of the pivot, from the same share of the way between the anchors
    FIELD(Vec2, size, Vec2{0, 0});

    Vec2 AnchoredPosition() const;
    void AnchoredPosition(Vec2 position);
    Vec2 SizeDelta() const { return size; }
    void SizeDelta(Vec2 value);
    Rectangle Rect() const;            // in its own space; follows parents at once, also in the frame of a change
    Rectangle WorldRect() const;       // in its canvas's space
    bool Contains(Vec2 canvasPoint) const;
    void Anchors(Vec2 min, Vec2 max);

    void OnCreated() override;

    static RectTransform* Of(const Object& object);  // or null; quick
    void Place() const;                // brings the object to where the anchors, `at` and the parent put it
    void PlaceIn(const Rectangle* outer) const;       // for who knows the parent's rectangle, or that there is none
    Rectangle RectIn(const Rectangle* outer) const;
    void PutAt(Vec2 point);            // the pivot, in the parent's space

    // The place that a row or column gives it, from the parent's upper left corner. It is taken only when it has changed,
    // so that a tween can move the element meanwhile. What stretches across keeps its anchors there.
    enum Flow { Both, Across, Down };
    void Slot(Vec2 corner, Vec2 wholeSize, Flow flow);

private:
    struct Inputs {                    // of the last placing
        Vec2 anchor, at, place;
        const Object* parent = nullptr;
        bool isKnown = false;
    };
    RectTransform* Above() const;
    mutable Inputs last;
    Vec2 slot{-1e9f, 0};
};

Rectangle BoxAround(const Rectangle& area, const Affine& place);  // upright, after a turn
