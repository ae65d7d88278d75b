#include "engine/draw/Screen.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <png.h>

#include <algorithm>
#include <future>

#include "engine/Engine.h"
#include "engine/Error.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Font.h"
#include "engine/draw/Pages.h"
#include "engine/ui/Controls.h"

namespace {

SDL_Window* window = nullptr;
SDL_GLContext device = nullptr;
int width = 540, height = 960;
Rectangle safeArea;         // no size: all of it
bool isPresented = false;   // what was drawn last can no longer be read

const AtStart reset(AtStart::ResetStatics, [] {
    safeArea = {};
    if (!window) width = 540, height = 960;
});

void Check(bool isFine, const char* what) {
    if (!isFine) throw InvalidOperationError(std::string(what) + ": " + SDL_GetError());
}

SDL_Window* NewWindow(int newWidth, int newHeight) {
    SDL_Window* made = SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, newWidth, newHeight,
                                        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    Check(made, "no window");
    return made;
}

void Measure() {
    SDL_GL_GetDrawableSize(window, &width, &height);
    Pages::FitTo(width);
}

}  // namespace

void Screen::Open(int newWidth, int newHeight, bool offscreen) {
    if (window) Close();
    Pages::FitTo(newWidth);
    auto pictures = std::async(std::launch::async, [] {  // the window takes its time, too
        Sprite::Exists("");
        Pages::ReadAhead();
    });
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "no display");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    [[maybe_unused]] static const int driver = SDL_GL_LoadLibrary(nullptr);  // held once more than windows do
    window = NewWindow(newWidth, newHeight);
    device = SDL_GL_CreateContext(window);
    Check(device, "no OpenGL ES 3");
    SDL_GL_SetSwapInterval(offscreen ? 0 : 1);
    Batch::Open();
    pictures.get();
    Measure();
}

void Screen::Close() {
    if (!window) return;
    Fonts::Forget();
    Pages::Close();
    SDL_GL_DeleteContext(device);
    SDL_DestroyWindow(window);
    window = nullptr;
    // The driver stays loaded: it opens faster the next time, and the sanitizers can tell whose memory is left.
}

bool Screen::IsOpen() { return window; }
int Screen::Width() { return width; }
int Screen::Height() { return height; }

void Screen::Resize(int newWidth, int newHeight) {
    width = newWidth, height = newHeight;
    if (!window) return;
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {  // its picture keeps the size it was made with
        SDL_Window* old = std::exchange(window, NewWindow(width, height));
        Check(SDL_GL_MakeCurrent(window, device) == 0, "cannot resize");
        SDL_DestroyWindow(old);
    } else {
        SDL_SetWindowSize(window, width, height);
    }
    Measure();
}

Rectangle Screen::SafeArea() {
    return safeArea.size == Vec2{} ? Rectangle{{}, {static_cast<float>(width), static_cast<float>(height)}} : safeArea;
}
void Screen::SafeArea(const Rectangle& area) { safeArea = area; }

void Screen::Draw() {
    Measure();
    Batch::Begin(width, height);
    Camera::DrawAll();
    Batch::View({});
    Batch::Clip({{}, {static_cast<float>(width), static_cast<float>(height)}});
    Interface::Draw();
    Batch::Flush();
    isPresented = false;
}

void Screen::Present() {
    SDL_GL_SwapWindow(window);
    isPresented = true;
}

int Screen::DrawCalls() { return Batch::Calls(); }

Screen::Picture Screen::Capture(const Rectangle& area) {
    if (!window) return {};
    if (isPresented || isOnDemand) Draw();
    const int x = std::clamp(static_cast<int>(area.min.x), 0, width),
              y = std::clamp(static_cast<int>(area.min.y), 0, height);
    Picture picture{std::clamp(static_cast<int>(area.size.x), 0, width - x),
                    std::clamp(static_cast<int>(area.size.y), 0, height - y),
                    {}};
    const std::size_t row = static_cast<std::size_t>(picture.width) * 4,
                      rows = static_cast<std::size_t>(picture.height);
    picture.rgba.resize(row * rows);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(x, y, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
    for (std::size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
    for (std::size_t i = 0; i < rows / 2; ++i)  // the device counts rows from below
        std::swap_ranges(&picture.rgba[i * row], &picture.rgba[i * row] + row, &picture.rgba[(rows - 1 - i) * row]);
    return picture;
}

bool Screen::Save(const std::string& file) {
    const Picture picture = Capture({{}, {static_cast<float>(width), static_cast<float>(height)}});
    if (picture.rgba.empty()) return false;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<unsigned>(picture.width), image.height = static_cast<unsigned>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    return png_image_write_to_file(&image, file.c_str(), 0, picture.rgba.data(), 0, nullptr);
}
