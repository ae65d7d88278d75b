#pragma once

#include <array>

#include "engine/Enum.h"

// A value for each kind of an enumeration up to its Total: `ByKind<PlayerType, int> playerLevel;`.
template <class E, class T>
class ByKind {
public:
    static constexpr std::size_t count = static_cast<std::size_t>(E::Total);
    T& operator[](E kind) { return values.at(static_cast<std::size_t>(kind)); }
    const T& operator[](E kind) const { return values.at(static_cast<std::size_t>(kind)); }
    auto begin() { return values.begin(); }
    auto end() { return values.end(); }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }
    void Fill(const T& value) { values.fill(value); }

private:
    std::array<T, count> values{};
};
