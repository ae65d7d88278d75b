#pragma once

#include <cstdint>

// What this thread has taken from the heap by `new` since it began.
struct Allocations {
    std::int64_t count = 0, bytes = 0;
};
extern constinit thread_local Allocations allocations;
