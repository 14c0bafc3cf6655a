#pragma once

#include <atomic>
#include <cstddef>

// What the program has taken from the heap so far, on all threads, if one of its files includes "Allocations.h".
inline std::atomic<size_t> allocations = 0;
