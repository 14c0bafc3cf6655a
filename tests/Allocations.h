#pragma once

#include "AllocationCount.h"

#include <cstdlib>
#include <new>

// Counts what the program takes from the heap. For one file of a test program. With the address check, which brings an
// allocator of its own, nothing is counted.

#ifndef __SANITIZE_ADDRESS__
// Not inlined: the compiler would see malloc's memory given to delete, and free's taken from new, and warn.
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
