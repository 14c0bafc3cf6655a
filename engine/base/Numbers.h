#pragma once

#include <limits>

namespace cocos2d {

// Whether an int can hold the number once its fraction is cut off; false for not-a-number.
inline bool fitsInt(double value) {
    return value > std::numeric_limits<int>::min() - 1.0 && value < std::numeric_limits<int>::max() + 1.0;
}

// Cuts the fraction off. A plain cast is undefined for numbers that no int can hold.
inline int truncateToInt(double value, int otherwise = 0) {
    return fitsInt(value) ? static_cast<int>(value) : otherwise;
}

// Whether the set has the bit of this number. A number without a bit, such as -1 for "none", is in no set.
constexpr bool hasBit(unsigned int set, int number) { return number >= 0 && number < 32 && (set >> number & 1); }

} // namespace cocos2d
