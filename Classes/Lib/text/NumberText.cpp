#include "Lib/text/NumberText.h"

#include "base/Numbers.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace norv {

namespace {

// The digits of a number without its sign. The point stands before the last six digits.
struct Digits {
    char text[320]; // the largest number has 309 digits before the point
    size_t whole;   // digits before the point
    explicit Digits(double value) : whole(std::snprintf(text, sizeof text, "%f", std::abs(value)) - 7) {}
    std::string getWhole() const { return {text, whole}; }
    std::string getPlaces() const { return {text + whole + 1, 2}; }
};

} // namespace

std::string formatNumber(double value, const NumberFormat& format) {
    if (!std::isfinite(value)) return "";
    const Digits print(value);
    std::string text = print.getWhole();
    bool isNegative = value < 0;
    if (format.limitsDigits) {
        const size_t digits = std::clamp(format.digits, 0, static_cast<int>(sizeof print.text));
        if (digits == 0) isNegative = false;
        if (text.size() > digits) text.erase(0, text.size() - digits);
        if (format.zeroPadding) text.insert(0, digits - text.size(), '0');
    }
    if (format.comma) {
        for (size_t place = text.size(); place > 3;) text.insert(place -= 3, ",");
    }
    if (isNegative) text.insert(0, "-");
    if (format.withoutDecimalPlaces) return text;
    return text + (text.empty() ? "" : ".") + print.getPlaces();
}

std::string formatNumber(double value) {
    if (!std::isfinite(value)) return "";
    const Digits print(value);
    const bool isWhole = cocos2d::fitsInt(value) && value == std::trunc(value);
    return (value < 0 ? "-" : "") + print.getWhole() + (isWhole ? "" : "." + print.getPlaces());
}

} // namespace norv
