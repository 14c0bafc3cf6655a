#pragma once

#include <string>

namespace norv {

// The format of numbers in message windows.
struct NumberFormat {
    bool limitsDigits = false; // shows only the last `digits` digits before the point
    int digits = 0;
    bool zeroPadding = false;          // fills up to `digits` digits with zeros
    bool comma = false;                // between thousands
    bool withoutDecimalPlaces = false; // otherwise there are always two, without rounding
};

// Empty for infinity and not-a-number.
std::string formatNumber(double value, const NumberFormat& format);

// The format for numbers beside objects: two decimal places, but none for a whole number that an int can hold.
std::string formatNumber(double value);

// Unlike ==, this finds not-a-number equal to itself.
inline bool isSameNumber(double a, double b) { return a == b || (a != a && b != b); }

} // namespace norv
