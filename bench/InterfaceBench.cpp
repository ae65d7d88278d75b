#include <benchmark/benchmark.h>

#include "../tests/SleepingManagers.h"
#include "data/StringManager.h"
#include "engine/Asset.h"
#include "engine/Hooks.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

// The display with 100 more elements, and as many hidden popups as the game has. What the graphics device does is left out.
static void Interface_Picture(benchmark::State& state) {
    Screen::Open(540, 960, true);
    const SleepingManagers managers;
    Object::Make("Texts").Add<StringManager>();
    Object& ui = Assets::Template("Panels/UIManager").Copy();
    for (int i = 0; i < 88; ++i) Assets::Template("Panels/Alram").CopyInactive(&ui);
    std::vector<Text*> texts;
    for (int i = 0; i < 50; ++i) {
        auto place = [&]<class T>(std::type_identity<T>) -> T& {
            Object& object = Object::Make("Element", &ui);
            auto& rect = object.Add<RectTransform>();
            rect.size = {20, 8}, rect.at = {static_cast<float>(i % 7 * 20 - 60), static_cast<float>(i / 7 * 12 - 40)};
            return object.Add<T>();
        };
        place(std::type_identity<Image>{}).sprite = "UI_Button";
        texts.push_back(&place(std::type_identity<Text>{}));
        texts.back()->Set(i * 1000);
    }
    int number = 0;
    for (auto _ : state) {
        if (state.range(0)) for (Text* text : texts) text->Set(1000 + ++number % 9000);
        Batch::Begin(540, 960);
        Interface::Draw();
    }
    Hooks::DestroyTogether(std::vector(Hooks::Roots()));
    Screen::Close();
}
BENCHMARK(Interface_Picture)->ArgName("all texts new")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

static void Interface_Topmost(benchmark::State& state) {
    const SleepingManagers managers;
    Object& ui = Assets::Template("Panels/UIManager").Copy();
    for (int i = 0; i < 88; ++i) Assets::Template("Panels/Alram").CopyInactive(&ui);
    for (auto _ : state) benchmark::DoNotOptimize(Interface::Topmost({270, 480}));
    Hooks::DestroyTogether(std::vector(Hooks::Roots()));
}
BENCHMARK(Interface_Topmost)->Unit(benchmark::kMicrosecond);
