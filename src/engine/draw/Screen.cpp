#include "engine/draw/Screen.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <png.h>

#include <algorithm>
#include <future>

#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Error.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Font.h"
#include "engine/draw/Pages.h"
#include "engine/draw/Window.h"
#include "engine/ui/Controls.h"

namespace {

SDL_Window* window = nullptr;
SDL_GLContext device = nullptr;
int width = 540, height = 960;
Rectangle safeArea;         // no size: all of it
bool isOnDesktop = false;   // where somebody sees it
bool isPresented = false;   // what was drawn last can no longer be read
int shown = 0;              // pictures, since the window opened
constexpr int mostSpared = 30;  // pictures: then the window gets its own anew, should the system have lost it
int spared = mostSpared;    // since one was drawn

const AtStart reset(AtStart::ResetStatics, [] {
    safeArea = {};
    if (!window) width = 540, height = 960;
});

void Check(bool isFine, const char* what) {
    if (!isFine) throw InvalidOperationError(std::string(what) + ": " + SDL_GetError());
}

SDL_Window* NewWindow(const Window::Place& place) {
    SDL_Window* made = Window::Open(place);
    Check(made, "no window");
    return made;
}

void Discard(SDL_Window* closed) {
    SDL_DestroyWindow(closed);
    SDL_FlushEvent(SDL_WINDOWEVENT);  // that it has lost the focus doesn't concern what comes after it
}

void Measure() {
    SDL_GL_GetDrawableSize(window, &width, &height);
    Pages::FitTo(Window::GameWidth(width, height));
}

}  // namespace

void Screen::Open(int newWidth, int newHeight, bool offscreen) {
    if (window) Close();
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "no display");
    isOnDesktop = !offscreen;
    const Window::Place place = isOnDesktop ? Window::FirstPlace() : Window::Place{0, 0, newWidth, newHeight};
    Pages::FitTo(Window::GameWidth(place));
    auto pictures = std::async(std::launch::async, [] { Sprite::Exists(""); });  // reads their names while the window opens
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    [[maybe_unused]] static const int driver = SDL_GL_LoadLibrary(nullptr);  // held once more than windows do
    window = NewWindow(place);
    device = SDL_GL_CreateContext(window);
    Check(device, "no OpenGL ES 3");
    SDL_GL_SetSwapInterval(offscreen ? 0 : 1);
    Batch::Open();
    spared = mostSpared, shown = 0;
    pictures.get();
    Measure();
    if (isOnDesktop) Device::DetectDisplay();
}

void Screen::Close() {
    if (!window) return;
    if (isOnDesktop) Window::Remember();
    Fonts::Forget();
    Pages::Close();
    SDL_GL_DeleteContext(device);
    Discard(window);
    window = nullptr;
    // The driver stays loaded: it opens faster the next time, and the sanitizers can tell whose memory is left.
}

bool Screen::IsOpen() { return window; }
int Screen::Width() { return width; }
int Screen::Height() { return height; }

void Screen::Resize(int newWidth, int newHeight) {
    spared = mostSpared;
    width = newWidth, height = newHeight;
    if (!window) return;
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {  // its picture keeps the size it was made with
        SDL_Window* old = std::exchange(window, NewWindow({0, 0, width, height}));
        Check(SDL_GL_MakeCurrent(window, device) == 0, "cannot resize");
        Discard(old);
    } else {
        SDL_SetWindowSize(window, width, height);
    }
    Measure();
}

Rectangle Screen::SafeArea() {
    return safeArea.size == Vec2{} ? Rectangle{{}, {static_cast<float>(width), static_cast<float>(height)}} : safeArea;
}
void Screen::SafeArea(const Rectangle& area) { safeArea = area; }

void Screen::Draw(bool always) {
    Measure();
    Batch::Begin(width, height);
    Camera::DrawAll();
    Batch::View({});
    Batch::Clip({{}, {static_cast<float>(width), static_cast<float>(height)}});
    Interface::Draw();
    if (!always && isPresented && ++spared < mostSpared && Batch::IsAsBefore()) return;
    spared = 0;
    Batch::Flush();
    isPresented = false;
}

bool Screen::Present() {
    if (isPresented) return false;
    SDL_GL_SwapWindow(window);
    isPresented = true;
    constexpr int patience = 1800;  // pictures
    if (++shown % patience == 0) Pages::ForgetUnseen();
    return true;
}

int Screen::DrawCalls() { return Batch::Calls(); }

void Screen::Introduce(const std::string& title, const Sprite& crest) {
    if (!window || !isOnDesktop) return;
    SDL_SetWindowTitle(window, title.c_str());
    constexpr float size = 128, margin = 8;  // pixels
    Batch::Begin(width, height);
    Batch::Clear({0.094f, 0.071f, 0.149f, 1});
    Batch::Picture(crest, {}, {{margin, margin}, {size - 2 * margin, size - 2 * margin}}, white);
    Batch::Flush();
    isPresented = false;
    Picture icon = Capture({{}, {size, size}});
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

static Screen::Picture ReadPixels(const Rectangle& area) {
    const int x = std::clamp(static_cast<int>(area.min.x), 0, width),
              y = std::clamp(static_cast<int>(area.min.y), 0, height);
    Screen::Picture picture{std::clamp(static_cast<int>(area.size.x), 0, width - x),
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

Screen::Picture Screen::Capture(const Rectangle& area) {
    if (!window) return {};
    if (isPresented || isOnDemand) Draw();
    return ReadPixels(area);
}

Screen::Picture Screen::CaptureWorld(const Rectangle& area) {
    if (!window) return {};
    Measure();
    Batch::Begin(width, height);
    Camera::DrawAll();
    Batch::Flush();
    isPresented = true;  // half a picture: whoever wants the whole one draws again
    return ReadPixels(area);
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
