#pragma once

#include <string>

namespace norv {

// How a message window writes a number.
struct NumberFormat {
    bool limitsDigits = false; // to the last ones before the point
    int digits = 0;
    bool zeroPadding = false;          // up to that many digits
    bool comma = false;                // between thousands
    bool withoutDecimalPlaces = false; // else there are always two, cut off
};

// Empty for what is no finite number.
std::string formatNumber(double value, const NumberFormat& format);

// As numbers beside objects are written: with two decimal places, or none for a whole number that an int can hold.
std::string formatNumber(double value);

// Unlike ==, two that are no numbers are the same.
inline bool isSameNumber(double a, double b) { return a == b || (a != a && b != b); }

} // namespace norv
