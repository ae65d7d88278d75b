#include <benchmark/benchmark.h>

#include "engine/Clock.h"
#include "engine/Collider.h"
#include "engine/Component.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"

namespace {

struct Walker : Component {
    void OnTick() override {
        Vec2 position = ThisObject().LocalPosition() + speed * Clock::delta;
        if (position.x < 0 || position.x > 40) speed.x = -speed.x;
        if (position.y < 0 || position.y > 40) speed.y = -speed.y;
        ThisObject().LocalPosition(position);
    }
    Vec2 speed{1, 0.7f};
};
COMPONENT(Walker);

struct Patroller : Component {
    Routine Patrol(double seconds) {
        for (;; ++rounds) {
            co_await Seconds(seconds);
            co_await While([this] { return rounds < 0; });
        }
    }
    int rounds = 0;
};
COMPONENT(Patroller);

// A full fight: the whole frame without drawing.
void Frame(benchmark::State& state) {
    const auto walkers = state.range(0), routines = state.range(1), colliders = state.range(2);
    for (int i = 0; i < walkers; ++i) {
        Object& object = Object::Make("walker");
        object.LocalPosition({static_cast<float>(i * 7 % 40), static_cast<float>(i * 13 % 40)});
        object.Add<Walker>();
        if (i < colliders) object.Add<Collider>();
        if (i < routines) {
            auto& patroller = object.Add<Patroller>();
            patroller.Start(patroller.Patrol(0.05 + i * 0.001));
        }
    }
    for (int i = 0; i < 200; ++i) Engine::Frame(1 / 60.0);
    for (auto _ : state) Engine::Frame(1 / 60.0);
    Hooks::DestroyTogether(std::vector(Hooks::Roots()));
    Hooks::FreeDestroyed();
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond)->ArgNames({"ticks", "routines", "colliders"})
    ->Args({0, 0, 0})->Args({2000, 0, 0})->Args({200, 200, 0})->Args({300, 0, 300})->Args({2000, 200, 300});

void CopyAndDestroy(benchmark::State& state) {
    Object& monster = Object::Make("monster");
    for (int i = 0; i < 5; ++i) Object::Make("part", &monster).Add<Walker>();
    for (auto _ : state) {
        monster.Copy().Destroy();
        Hooks::FreeDestroyed();
    }
    monster.Destroy();
    Hooks::FreeDestroyed();
}
BENCHMARK(CopyAndDestroy);

void SwitchOffAndOn(benchmark::State& state) {
    Object& monster = Object::Make("monster");
    for (int i = 0; i < 5; ++i) Object::Make("part", &monster).Add<Walker>();
    for (auto _ : state) monster.SetActive(false), monster.SetActive(true);
    monster.Destroy();
    Hooks::FreeDestroyed();
}
BENCHMARK(SwitchOffAndOn);

}  // namespace
