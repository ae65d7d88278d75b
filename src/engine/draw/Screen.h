#pragma once

#include <string>
#include <vector>

#include "engine/Math.h"

class Sprite;

// The window's picture.
class Screen {
public:
    static void Open(int width, int height, bool offscreen);  // on a desktop the player's window has a size of its own
    static void Close();
    static bool IsOpen();
    static int Width();
    static int Height();
    static void Resize(int width, int height);
    static void Introduce(const std::string& title, const Sprite& crest);  // to the desktop
    static Rectangle SafeArea();                    // pixels, from the lower left
    static void SafeArea(const Rectangle& area);    // for tests and previews
    static void Draw(bool always = true);           // all cameras, then all canvases; a step of the frame. Else only what is new
    static bool Present();                          // if something was drawn: whether it was
    static inline bool isOnDemand = false;          // drawn only for who saves or captures it: a script plays faster
    static bool Save(const std::string& file);      // PNG of what was drawn last
    struct Picture { int width = 0, height = 0; std::vector<unsigned char> rgba; };  // rows from the top
    static Picture Capture(const Rectangle& area);  // at the end of a frame
    static Picture CaptureWorld(const Rectangle& area);  // without the interface
    static int DrawCalls();                         // of the last frame
};
