#pragma once

#include "fuzz/Damage.h"

#include <span>

// A kind of file that the player reads and that may be damaged. A new kind only needs a row in Target.cpp.
struct Target {
    const char* name;
    int share;                    // of the running time, in percent
    std::string (*make)(Random&); // a damaged file
    void (*take)(const std::string& file);

    static std::span<const Target> all();
};
