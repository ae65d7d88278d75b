#pragma once

#include <cstdint>
#include <cstring>
#include <type_traits>

// Tells in a number whether something is as it was: Checksum() << place << colour. Only for values without gaps.
class Checksum {
public:
    template <class T>
        requires std::is_trivially_copyable_v<T>
    Checksum& operator<<(const T& value) {
        for (std::size_t at = 0; at < sizeof value; at += sizeof(std::uint64_t)) {
            std::uint64_t part = 0;
            std::memcpy(&part, reinterpret_cast<const char*>(&value) + at, std::min(sizeof part, sizeof value - at));
            sum = (sum ^ part) * 0x9e3779b97f4a7c15;
            sum ^= sum >> 32;
        }
        return *this;
    }
    bool operator==(const Checksum&) const = default;

private:
    std::uint64_t sum = 1;
};
