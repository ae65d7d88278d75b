#include "engine/NewId.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cerrno>
#include <cstdint>
#include <system_error>

// std::random_device took a tenth of a millisecond for each.
std::string NewId() {
    std::uint64_t parts[2];
    if (getentropy(parts, sizeof parts) != 0) throw std::system_error(errno, std::generic_category(), "no chance to be had");
    return fmt::format("{:016x}{:016x}", parts[0], parts[1]);
}
