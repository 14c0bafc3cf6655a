#pragma once

#include "Lib/geometry/CubicSpline.h"

#include <algorithm>
#include <limits>

namespace norv {

// From this tick up to the end, what was read from keys stays as it is.
struct TickRange {
    int start = 0;
    int end = std::numeric_limits<int>::max();

    bool holds(int tick) const { return tick >= start && tick < end; }
    void narrow(TickRange other) {
        start = std::max(start, other.start);
        end = std::min(end, other.end);
    }
};

// The values of keyed records between one key and the next: blend(&Record::mX) gives x.
template<class Record>
struct Blend {
    enum How { none, linear, spline };

    const Record *before, *from, *to, *after; // all but from may be missing
    int how;                                  // of the record it starts from
    float share;                              // of the way

    bool isMoving() const { return to && (how == linear || how == spline); }

    template<class Value>
    float operator()(Value Record::*member) const {
        const auto value = [member](const Record* record) { return static_cast<float>(record->*member); };
        if (!isMoving()) return value(from);
        if (how == linear) return value(from) + (value(to) - value(from)) * share;

        static CubicSpline curve; // keeps its memory
        curve.clear();
        if (before) curve.addPoint(0, value(before));
        curve.addPoint(1, value(from));
        curve.addPoint(2, value(to));
        if (after) curve.addPoint(3, value(after));
        return curve.evaluate(1 + share);
    }
};

} // namespace norv
