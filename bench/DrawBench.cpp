// 10,000 moving sprites of one atlas in a window of 540 x 960, each a picture of 54 pixels shown 24 wide: here, with
// SDL's renderer, with SFML. Beside a frame's time: how often the device is called, and how often memory is asked for.
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/Allocations.h"
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"

#ifdef WITH_SFML
#include <SFML/Graphics.hpp>
#endif

namespace {

constexpr int spriteCount = 10000, width = 540, height = 960, side = 24, picture = 54;
constexpr int atlasSize = 1024;

Vec2 PlaceOf(int sprite, int frame) {
    return {static_cast<float>((sprite * 37 + frame) % (width - side)),
            static_cast<float>((sprite * 91 + frame) % (height - side))};
}

void DrawHere(benchmark::State& state) {
    Screen::Open(width, height, true);
    auto& camera = Object::Make("Camera").Add<Camera>();
    camera.size = height / 2;
    camera.ThisObject().Position({width / 2, height / 2});
    std::vector<Object*> sprites;
    for (int i = 0; i < spriteCount; ++i) {
        auto& sprite = Object::Make("Sprite").Add<SpriteRenderer>();
        sprite.sprite = i % 2 ? "Dungeon_Floor_0" : "Dungeon_Floor_1";
        sprite.ThisObject().LocalScale(side);
        sprites.push_back(&sprite.ThisObject());
    }
    int frame = 0, before = 0;
    auto draw = [&] {
        for (int i = 0; i < spriteCount; ++i) sprites[static_cast<std::size_t>(i)]->Position(PlaceOf(i, frame));
        Screen::Draw();
        glFinish();
        ++frame;
    };
    for (int i = 0; i < 3; ++i) draw();
    before = allocations.count;
    for (auto _ : state) draw();
    state.counters["calls"] = Screen::DrawCalls();
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations.count - before), benchmark::Counter::kAvgIterations);
    for (Object* sprite : sprites) sprite->Destroy();
    camera.ThisObject().Destroy();
    Screen::Close();
}
BENCHMARK(DrawHere)->Unit(benchmark::kMillisecond)->UseRealTime()->MinTime(2);

void DrawWithSdl(benchmark::State& state) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, 0);
    if (!renderer) return state.SkipWithError(SDL_GetError());
    SDL_Texture* atlas =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, atlasSize, atlasSize);
    const std::vector<std::uint32_t> pixels(atlasSize * atlasSize, 0x80ffffff);
    SDL_UpdateTexture(atlas, nullptr, pixels.data(), atlasSize * 4);
    SDL_SetTextureBlendMode(atlas, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(atlas, SDL_ScaleModeLinear);
    int frame = 0;
    for (auto _ : state) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (int i = 0; i < spriteCount; ++i) {
            const Vec2 at = PlaceOf(i, frame);
            const SDL_Rect from{i % 2 * 64, 0, picture, picture};
            const SDL_FRect to{at.x, at.y, side, side};
            SDL_RenderCopyF(renderer, atlas, &from, &to);
        }
        SDL_RenderFlush(renderer);
        glFinish();
        ++frame;
    }
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
BENCHMARK(DrawWithSdl)->Unit(benchmark::kMillisecond)->UseRealTime()->MinTime(2);

void DrawWithSfml(benchmark::State& state) {
#ifdef WITH_SFML
    if (!std::getenv("DISPLAY")) return state.SkipWithError("SFML needs a display: xvfb-run build/bench");
    sf::RenderTexture target;
    target.create(width, height);
    sf::Image image;
    image.create(atlasSize, atlasSize, sf::Color(255, 255, 255, 128));
    sf::Texture atlas;
    atlas.loadFromImage(image);
    atlas.setSmooth(true);
    std::vector<sf::Sprite> sprites;
    for (int i = 0; i < spriteCount; ++i) sprites.emplace_back(atlas, sf::IntRect(i % 2 * 64, 0, picture, picture));
    for (sf::Sprite& sprite : sprites) sprite.setScale(sf::Vector2f(1, 1) * (float{side} / picture));
    int frame = 0;
    for (auto _ : state) {
        target.clear();
        for (int i = 0; i < spriteCount; ++i) {
            const Vec2 at = PlaceOf(i, frame);
            sprites[static_cast<std::size_t>(i)].setPosition(at.x, at.y);
            target.draw(sprites[static_cast<std::size_t>(i)]);
        }
        target.display();
        glFinish();
        ++frame;
    }
#else
    state.SkipWithError("built without SFML (libsfml-dev)");
#endif
}
BENCHMARK(DrawWithSfml)->Unit(benchmark::kMillisecond)->UseRealTime()->MinTime(2);

}  // namespace
