#include "engine/draw/Window.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>

#include "engine/Engine.h"
#include "engine/Saved.h"

namespace {

constexpr int leastWidth = 270, leastHeight = 480;  // what is smaller can't be read
constexpr int titleBar = 40;  // pixels, with room to spare: some desktops place the window, some its frame

Saved<std::string> lastPlace{"Window"};
SDL_Window* window = nullptr;
Window::Place place;  // as it is, or was before it filled the screen

SDL_Rect UsableScreen(int screen) {
    SDL_Rect usable{0, 0, 540, 960};
    SDL_GetDisplayUsableBounds(screen, &usable);
    return usable;
}

bool Fits(const SDL_Rect& screen) {
    return place.x >= screen.x && place.y >= screen.y && place.x + place.width <= screen.x + screen.w &&
           place.y + place.height <= screen.y + screen.h;
}

void NotePlace() {
    if (SDL_GetWindowFlags(window) & (SDL_WINDOW_FULLSCREEN | SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED)) return;
    SDL_GetWindowPosition(window, &place.x, &place.y);
    int top = 0, left = 0;  // a new window's frame comes to where it is asked for, not its content
    SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
    place.x -= left, place.y -= top;
    SDL_GetWindowSize(window, &place.width, &place.height);
}

}  // namespace

Window::Place Window::FirstPlace() {
    int filled = 0;
    if (std::sscanf(lastPlace().c_str(), "%d %d %d %d %d", &place.x, &place.y, &place.width, &place.height, &filled) == 5) {
        place.isFullScreen = filled == 1, place.isMaximized = filled == 2;
        for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
            if (Fits(UsableScreen(i)) && place.width > 100 && place.height > 100) return place;
    }
    const SDL_Rect screen = UsableScreen(0);
    const int height = screen.h - titleBar, width = std::min(height * 9 / 16, screen.w);
    return place = {screen.x + (screen.w - width) / 2, screen.y + titleBar / 2, width, height, place.isFullScreen, place.isMaximized};
}

int Window::GameWidth(const Place& opened) {
    SDL_Rect size{opened.x, opened.y, opened.width, opened.height};
    if (opened.isFullScreen) SDL_GetDisplayBounds(std::max(SDL_GetRectDisplayIndex(&size), 0), &size);
    return GameWidth(size.w, size.h);
}

SDL_Window* Window::Open(const Place& wanted) {
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // or it can't be told from a system that shuts down
    window = SDL_CreateWindow("", wanted.x, wanted.y, wanted.width, wanted.height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                                  (wanted.isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : wanted.isMaximized ? SDL_WINDOW_MAXIMIZED : 0));
    if (window) SDL_SetWindowMinimumSize(window, std::min(wanted.width, leastWidth), std::min(wanted.height, leastHeight));
    return window;
}

void Window::Remember() {
    if (!window) return;
    NotePlace();
    const Uint32 state = SDL_GetWindowFlags(window);
    const int filled = state & SDL_WINDOW_FULLSCREEN ? 1 : state & SDL_WINDOW_MAXIMIZED ? 2 : 0;
    lastPlace = fmt::format("{} {} {} {} {}", place.x, place.y, place.width, place.height, filled);
    window = nullptr;
}

void Window::ToggleFullScreen() {
    if (!window) return;
    NotePlace();
    static bool wasMaximized = false;  // or it would come back small
    const Uint32 state = SDL_GetWindowFlags(window);
    const bool isFull = state & SDL_WINDOW_FULLSCREEN;
    if (!isFull) wasMaximized = state & SDL_WINDOW_MAXIMIZED;
    SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (isFull && wasMaximized) SDL_MaximizeWindow(window);
}

void Window::ComeForward() {
    if (!window) return;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Window::Close() {
    if (!AsksFirst || !AsksFirst()) return Engine::Quit();
    ComeForward();  // it may have been closed from the desktop's list
}
