#include <benchmark/benchmark.h>

#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Hooks.h"
#include "engine/ObjectReader.h"

namespace {

struct Friend : Component {
    FIELD(int, number, 1);
    FIELD(float, speed, 1);
    FIELD(std::string, word, "");
    FIELD(Ref<Friend>, near, nullptr);
    FIELD(Ref<Object>, far, nullptr);
};
COMPONENT(Friend);

// A scene as large as the game's: 3,000 objects, most of them copies of templates, that refer to each other.
void LoadScene(benchmark::State& state) {
    PutContent("templates/BenchSlot.xml", R"(
        <object name="Slot"> <Friend number="3" near="Icon" speed="2"/>
            <object name="Icon"> <Friend word="icon"/> </object> <object name="Text"> <Friend word="text" near="Slot"/> </object>
        </object>)");
    PutContent("scenes/Bench.xml", R"(
        <scene> <object name="Manager"> <Friend near="Last" far="Panel 99/Slot 9"/> </object>
            <repeat count="100" as="p"> <object name="Panel {p}"> <Friend far="Manager" near="Last"/>
                <repeat count="10" as="n"> <use template="BenchSlot" name="Slot {n}"> <Friend far="Manager"/> </use> </repeat>
            </object> </repeat> <object name="Last"> <Friend/> </object>
        </scene>)");
    for (auto _ : state) {
        Loading loading;
        auto roots = ObjectReader::ReadScene(loading, "Bench");
        if (!loading.problems.empty()) state.SkipWithError(loading.problems.front().c_str());
        state.PauseTiming();
        for (Object* root : roots) Hooks::Discard(*root);
        Hooks::FreeDestroyed();
        state.ResumeTiming();
    }
}
BENCHMARK(LoadScene)->Unit(benchmark::kMillisecond);

}  // namespace
