#include <benchmark/benchmark.h>

#include "engine/Component.h"

namespace {

struct Pot : Mortal { int hp = 3; };

// What a checked reference costs beside a plain pointer.
void UseThroughPointer(benchmark::State& state) {
    Pot& pot = *new Pot;
    Pot* pointer = &pot;
    for (auto _ : state) {
        benchmark::DoNotOptimize(pointer);
        benchmark::DoNotOptimize(pointer->hp);
    }
}
BENCHMARK(UseThroughPointer);

void UseThroughRef(benchmark::State& state) {
    Ref<Pot> ref = new Pot;
    for (auto _ : state) {
        benchmark::DoNotOptimize(ref);
        benchmark::DoNotOptimize(ref->hp);
    }
}
BENCHMARK(UseThroughRef);

}  // namespace
