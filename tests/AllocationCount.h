#pragma once

#include <atomic>
#include <cstddef>

// The number of allocations on all threads so far. It only counts in programs of which one file includes
// "Allocations.h".
inline std::atomic<size_t> allocations = 0;
