#include "engine/Allocations.h"

#include <cstdlib>
#include <new>

constinit thread_local Allocations allocations;

#if !__has_feature(address_sanitizer)  // it has an allocator of its own
void* operator new(std::size_t size) {
    ++allocations.count;
    allocations.bytes += static_cast<std::int64_t>(size);
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
#endif
