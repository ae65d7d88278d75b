#pragma once

#include <algorithm>

struct SDL_Window;

// The window on a player's desktop: first as high as the screen allows, with the sides of a phone, later as he left it.
class Window {
public:
    struct Place {
        int x = 0, y = 0, width = 540, height = 960;  // without its frame
        bool isFullScreen = false, isMaximized = false;
    };
    static Place FirstPlace();                        // for a new window
    static int GameWidth(int width, int height) { return std::min(width, height * 9 / 16); }  // without the bars at its sides
    static int GameWidth(const Place& place);         // when it has opened
    static SDL_Window* Open(const Place& place);
    static void Remember();                           // before it closes
    static void ToggleFullScreen();
    static void ComeForward();                        // before other windows
    static void Close();                              // as the player asks for it
    static inline bool (*AsksFirst)() = nullptr;      // whether the game asks him something before it ends
};
