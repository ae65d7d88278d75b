#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/Store.h"

namespace {

const std::string folder = std::filesystem::temp_directory_path() / "store-bench";

const std::vector<std::string>& Keys() {
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> keys;
        for (int i = 0; i < 1000; ++i) keys.push_back("AchieveCount_Kind" + std::to_string(i));
        return keys;
    }();
    return keys;
}

void Open() {
    std::filesystem::remove_all(folder);
    Store::Open(folder);
    for (auto& key : Keys()) Store::SetInt(key, 1);
    Store::Save();
}

void StoreRead(benchmark::State& state) {
    Open();
    for (std::size_t i = 0; auto _ : state) benchmark::DoNotOptimize(Store::GetInt(Keys()[i++ % 1000]));
    Store::Close();
}
BENCHMARK(StoreRead);

void StoreFrameOf20Writes(benchmark::State& state) {
    Open();
    for (int value = 1; auto _ : state) {
        ++value;
        for (std::size_t i = 0; i < 20; ++i) Store::SetInt(Keys()[i], value);
        Store::EndFrame();
    }
    Store::Close();
}
BENCHMARK(StoreFrameOf20Writes)->Iterations(10'000);

void StoreSave(benchmark::State& state) {  // as long as the disk takes
    Open();
    for (int value = 1; auto _ : state) {
        Store::SetInt(Keys()[0], ++value);
        Store::Save();
    }
    Store::Close();
}
BENCHMARK(StoreSave)->Iterations(200)->UseRealTime();

}  // namespace
