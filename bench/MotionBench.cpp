#include <benchmark/benchmark.h>

#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Collider.h"
#include "engine/Hooks.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "engine/draw/SpriteRenderer.h"

namespace {

std::vector<Ref<Object>> MakeCrowd(int count) {  // in a room of 9 by 16 tiles
    std::vector<Ref<Object>> crowd;
    for (int i = 0; i < count; ++i) {
        Object& object = Object::Make("Monster");
        object.Position({Random::Range(0.f, 9.f), Random::Range(0.f, 16.f)});
        crowd.push_back(&object);
    }
    return crowd;
}

void Clear() {
    Tweens::KillAll();
    Tweens::Update();
    Hooks::DestroyTogether(std::vector(Hooks::Roots()));
    Contacts::Step();
    Hooks::FreeDestroyed();
}

void AThousandTweens(benchmark::State& state) {
    auto crowd = MakeCrowd(1000);
    for (auto& object : crowd) Tween::LocalMove(*object, {4, 4}, 0.3f).SetLoops(-1, true);
    for (auto _ : state) {
        Clock::time += 0.016;
        Tweens::Update();
    }
    Clear();
}
BENCHMARK(AThousandTweens)->Unit(benchmark::kMicrosecond);

void AskingWhetherItMoves(benchmark::State& state) {
    auto crowd = MakeCrowd(1000);
    for (auto& object : crowd) Tween::LocalMove(*object, {4, 4}, 0.3f).SetLoops(-1, true);
    std::size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Tweens::IsTweening(crowd[++i % crowd.size()]));
    Clear();
}
BENCHMARK(AskingWhetherItMoves);

void ThreeHundredFighters(benchmark::State& state) {
    auto crowd = MakeCrowd(300);
    for (auto& object : crowd) {
        object->Add<SpriteRenderer>();
        object->Add<Animator>().SetController("Monster");
    }
    Clock::delta = 0.016f;
    int frame = 0;
    for (auto _ : state) {
        ++Clock::frame;
        if (++frame % 60 == 0)
            for (auto& object : crowd) object->Find<Animator>()->SetBool("Attack", true);
        Animators::Update();
    }
    Clear();
}
BENCHMARK(ThreeHundredFighters)->Unit(benchmark::kMicrosecond);

void ContactsOf300Moving(benchmark::State& state) {
    auto crowd = MakeCrowd(300);
    for (auto& object : crowd) object->Add<Collider>().Size({0.6f, 0.6f});
    for (auto _ : state) {
        for (auto& object : crowd) object->Position(object->Position() + Vec2{Random::Range(-0.05f, 0.05f), Random::Range(-0.05f, 0.05f)});
        Contacts::Step();
    }
    Clear();
}
BENCHMARK(ContactsOf300Moving)->Unit(benchmark::kMicrosecond);

}  // namespace
