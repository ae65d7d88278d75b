#include "engine/NewId.h"

#include <fmt/format.h>

#include <random>

std::string NewId() {
    static std::random_device chance;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance());
}
