#pragma once

#include "AllocationCount.h"

#include <cstdlib>
#include <new>

// Counts the program's allocations. Include it in one file of a test program. The address sanitizer brings an allocator
// of its own; nothing is counted then.

#ifndef __SANITIZE_ADDRESS__
// Not inlined, because the compiler would then see memory of malloc given to delete, and warn.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size ? size : 1);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif
