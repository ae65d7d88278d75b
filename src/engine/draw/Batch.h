#pragma once

#include <functional>

#include "engine/draw/KeptQuads.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

// Collects what is drawn, in the order in which it lies over each other, and hands it to the graphics device in as few
// calls as that order allows. Places are in units of the running view: the world's while a camera draws, a canvas's
// while the interface does.
class Batch {
public:
    static void View(const Affine& toPixels);  // where units come to lie in the window, from its lower left
    static const Affine& View();
    static void Clip(const Rectangle& pixels);  // of the window; nothing is drawn outside
    static const Rectangle& Clip();
    static void Opacity(float part);           // of all that follows, until it is 1 again

    // How much of a picture is shown: from its left or lower edge, or clockwise from noon; `fromEnd` turns it round.
    struct Fill {
        enum Kind { Whole, Horizontal, Vertical, Radial } kind = Whole;
        float amount = 1;
        bool fromEnd = false;
        static Fill All() { return {}; }
    };

    // A picture around its own origin, or stretched into a rectangle, where its borders keep their size.
    static void Picture(const Sprite& sprite, const Affine& place, Color colour, const Material* material = nullptr);
    static void Picture(const Sprite& sprite, const Affine& place, const Rectangle& into, Color colour,
                        const Material* material = nullptr, const Fill& fill = Fill::All());
    static void Repeat(const Sprite& sprite, const Affine& place, const Rectangle& over, Color colour,
                       const Material* material = nullptr);
    static void Box(const Affine& place, const Rectangle& area, Color colour);

    // For pictures whose parts move alone: first the colours of all that follows, then each part. `box` maps a square
    // from 0 to 1 onto the whole picture.
    static void Paint(Color times, Color plus, const Material* material, const Affine& box);
    static void Part(const Affine& place, const Rectangle& area, const Rectangle& source, int page);
    static void Part(const Affine& place, const SpritePart& part) {
        Part(place, {part.at - part.size / 2, part.size}, part.source, part.page);
    }

    // Corners: lower left, lower right, upper left, upper right.
    struct Corner {
        Vec2 at, source;   // source: of the page, 0 to 1
        Color times;       // the picture's colours are multiplied by this,
        Color plus = clear;  // and then its shape is tinged with this
    };
    static void Quad(const Corner (&corners)[4], int page);

    // Draws, or puts into the picture again what it drew the last time, if all that it looks at has the same sum. The view
    // and the clip rectangle are in it anyway.
    static void Once(KeptQuads& kept, Checksum sum, const std::function<void()>& draw);

    // The start and the end of a picture, called by the screen.
    static void Open();                        // makes what the device needs
    static void Begin(int width, int height);  // of the window, pixels
    static void Clear(Color colour);           // the clip rectangle
    static bool IsAsBefore();                  // what was collected is the picture that was flushed last
    static void Flush();
    static int Calls();                        // to the device, since the last Begin
};
