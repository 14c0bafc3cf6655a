#pragma once

#include "Lib/geometry/CubicSpline.h"

#include <algorithm>
#include <limits>

namespace norv {

// The ticks during which values that were read from keys stay the same.
struct TickRange {
    int start = 0;
    int end = std::numeric_limits<int>::max();

    bool holds(int tick) const { return tick >= start && tick < end; }
    void narrow(TickRange other) {
        start = std::max(start, other.start);
        end = std::min(end, other.end);
    }
};

// Values between one keyed record and the next: blend(&Record::mX) gives x.
template<class Record>
struct Blend {
    enum How { none, linear, spline };

    const Record *before, *from, *to, *after; // only `from` always exists
    int how;                                  // the interpolation that the record `from` asks for
    float share;                              // share of the way from `from` to `to`

    bool isMoving() const { return to && (how == linear || how == spline); }

    template<class Value>
    float operator()(Value Record::*member) const {
        const auto value = [member](const Record* record) { return static_cast<float>(record->*member); };
        if (!isMoving()) return value(from);
        if (how == linear) return value(from) + (value(to) - value(from)) * share;

        static CubicSpline curve; // static to keep its memory
        curve.clear();
        if (before) curve.addPoint(0, value(before));
        curve.addPoint(1, value(from));
        curve.addPoint(2, value(to));
        if (after) curve.addPoint(3, value(after));
        return curve.evaluate(1 + share);
    }
};

} // namespace norv
