#pragma once

#include "fuzz/Damage.h"

#include <span>

// Something that the player reads and others may have damaged. A new kind needs a row in Target.cpp and nothing else.
struct Target {
    const char* name;
    int share;                    // of the time, in percent
    std::string (*make)(Random&); // a damaged file
    void (*take)(const std::string& file);

    static std::span<const Target> all();
};
