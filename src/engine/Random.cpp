#include "engine/Random.h"

static std::uint64_t state = 0x853c49e6748fea9b;

void Random::Seed(std::uint64_t seed) {
    state = 0;
    Bits();
    state += seed;
    Bits();
}

std::uint32_t Random::Bits() {  // PCG: small, quick, and the same on every machine
    std::uint64_t old = state;
    state = old * 6364136223846793005ull + 1442695040888963407ull;
    auto shifted = static_cast<std::uint32_t>(((old >> 18u) ^ old) >> 27u);
    auto turn = static_cast<std::uint32_t>(old >> 59u);
    return (shifted >> turn) | (shifted << ((32 - turn) & 31));
}

float Random::Value() { return static_cast<float>(Bits() >> 8) / 16777215.0f; }

int Random::Range(int min, int end) {
    if (end <= min) return min;
    auto span = static_cast<std::uint64_t>(static_cast<std::int64_t>(end) - min);
    return static_cast<int>(min + static_cast<std::int64_t>(Bits() * span >> 32));
}

float Random::Range(float min, float max) { return min + (max - min) * Value(); }
