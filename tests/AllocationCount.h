#pragma once

#include <cstddef>

// What the program has taken from the heap so far, if one of its files includes "Allocations.h".
inline size_t allocations = 0;
