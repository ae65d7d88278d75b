// What a fight asks of the game's ground: ticks of its behaviours, and copies that come and go. Neither may ask for
// memory once it runs.
#include <benchmark/benchmark.h>

#include "engine/Allocations.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "framework/PoolService.h"
#include "framework/TickScheduler.h"

namespace {

struct Behaviour : Component, IFrameTickable {
    void Tick(float seconds) override { time += seconds; }
    float time = 0;
};
COMPONENT(Behaviour);

void Measure(benchmark::State& state, auto&& step) {
    for (int i = 0; i < 10; ++i) step();
    const auto before = allocations.count;
    for (auto _ : state) step();
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations.count - before), benchmark::Counter::kAvgIterations);
    Hooks::DestroyTogether(std::vector(Hooks::Roots()));
    Hooks::FreeDestroyed();
}

void TickingBehaviours(benchmark::State& state) {
    auto& ticks = Object::Make("Ticks").Add<TickScheduler>();
    for (int i = 0; i < state.range(0); ++i)
        ticks.Register(static_cast<IFrameTickable*>(&Object::Make("Monster").Add<Behaviour>()));
    Measure(state, [&] { Engine::Frame(1 / 60.0); });
}
BENCHMARK(TickingBehaviours)->Arg(2000)->Unit(benchmark::kMicrosecond);

void RentsAndReturns(benchmark::State& state) {
    auto& pools = Object::Make("Pools").Add<PoolService>();
    Object& shot = Object::Make("Shot");
    Object::Make("Picture", &shot).Add<Behaviour>();
    std::vector<Ref<Object>> flying(100);
    Measure(state, [&] {
        for (int i = 0; i < state.range(0); ++i) {
            Ref<Object>& next = flying[static_cast<std::size_t>(i) % flying.size()];
            if (next) pools.Despawn(next);
            next = pools.Spawn(&shot, {1, 2});
        }
    });
}
BENCHMARK(RentsAndReturns)->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
