#pragma once

#include <cstddef>
#include <cstdint>

// The one source of chance: the same seed and the same input give the same run.
class Random {
public:
    static void Seed(std::uint64_t seed);
    static float Value();                          // 0 to 1, both included
    static int Range(int min, int end);            // `end` is excluded; an empty range gives min
    static float Range(float min, float max);      // both included
    static std::uint32_t Bits();

    template <class List>
    static auto& Of(List& list) { return list[static_cast<std::size_t>(Range(0, static_cast<int>(list.size())))]; }
    template <class List>
    static void Shuffle(List& list) {
        for (std::size_t i = list.size(); i > 1; --i)
            std::swap(list[i - 1], list[static_cast<std::size_t>(Range(0, static_cast<int>(i)))]);
    }
};
