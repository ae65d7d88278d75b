#pragma once

#include "engine/Component.h"

// The place of an interface element: anchored to its parent's rectangle, in canvas units (144 across). Where the two
// anchors of an axis are equal, `size` is its size there; where they differ, it stretches, and `size` is added to it.
//
// In files the anchors can be named: anchor="TopLeft", "Top", "Centre", "Stretch", "StretchTop", ...
class RectTransform : public Component {
public:
    FIELD(Vec2, anchorMin, Vec2{0.5f, 0.5f});
    FIELD(Vec2, anchorMax, Vec2{0.5f, 0.5f});
    FIELD(Vec2, pivot, Vec2{0.5f, 0.5f});
    FIELD(Vec2, at, Vec2{0, 0});       // of the pivot, from the anchors' centre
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
};
