#include "Lib/geometry/Incline.h"

#include "Lib/tiles/Slope.h"

using namespace cocos2d;

namespace norv {

namespace {

// Slopes that both lead away to the same side form a tip, which stops objects as the end of a single slope does.
const Slope* ifOpposite(const Slope* joined, bool leadsOn, const Slope& slope) {
    return joined && leadsOn && joined->getDegree() * slope.getDegree() < 0 ? joined : nullptr;
}

} // namespace

Incline::Incline(const Slope& slope) : mirrored(slope.getType() == Slope::kTypeDown), slope(slope) {
    low = see(mirrored ? slope.getWorldEndPoint() : slope.getWorldStartPoint());
    high = see(mirrored ? slope.getWorldStartPoint() : slope.getWorldEndPoint());
}

float Incline::heightAt(float x) const { return low.y + (high.y - low.y) * ((x - low.x) / (high.x - low.x)); }

bool Incline::isCrossed(Vec2 a, Vec2 b, Vec2* point) const {
    Vec2 crossing;
    return intersectSegments({low, high}, {a, b}, point ? point : &crossing);
}

bool Incline::isCrossedBy(const Box& box) const {
    return isCrossed({box.left, box.top}, {box.right, box.top}) ||
           isCrossed({box.left, box.bottom}, {box.right, box.bottom}) ||
           isCrossed({box.left, box.bottom}, {box.left, box.top}) ||
           isCrossed({box.right, box.bottom}, {box.right, box.top});
}

// Beside an end, the extended line doesn't matter, because a box may stand there on a wall at the height of that end.
// Past the low end and lower than it, an object may lie under the slope that follows there.
bool Incline::isAbove(const Box& box) const {
    if (!isVertical() && box.bottom >= high.y - play) return true;
    if (!isVertical() && isHigherThan(box)) return false;
    // The box stands on the far side of the peak.
    if (const Slope* turn = box.left >= high.x ? getTurnAtTop() : nullptr) {
        const Incline other(*turn);
        return other.isUpperSide(other.see(see(box.center())));
    }
    const Slope* follows = mirrored ? slope.getConnectEndSlope() : slope.getConnectStartSlope();
    if (follows && !isVertical() && box.center().x < low.x && box.bottom < low.y - play) {
        const Incline other(*follows);
        if (!other.isVertical()) return other.isUpperSide(other.see(see(box.center())));
    }
    return isUpperSide(box.center());
}

// --- what follows at the ends ---

const Slope* Incline::getNextUp() const {
    const Slope* next = mirrored ? slope.getConnectStartSlope() : slope.getConnectEndSlope();
    const bool canMove = mirrored ? slope.getCanMoveStartSlope() : slope.getCanMoveEndSlope();
    return next && canMove && next->getDegree() * slope.getDegree() > 0 && !next->isPassable(true) ? next : nullptr;
}

const Slope* Incline::getNextDown() const {
    const Slope* next = mirrored ? slope.getConnectEndSlope() : slope.getConnectStartSlope();
    const bool canMove = mirrored ? slope.getCanMoveEndSlope() : slope.getCanMoveStartSlope();
    return next && canMove && next->getDegree() * slope.getDegree() > 0 ? next : nullptr;
}

const Slope* Incline::getTurnAtTop() const {
    return mirrored ? ifOpposite(slope.getConnectStartSlope(), slope.getCanMoveStartSlope(), slope)
                    : ifOpposite(slope.getConnectEndSlope(), slope.getCanMoveEndSlope(), slope);
}

const Slope* Incline::getTurnAtBottom() const {
    return mirrored ? ifOpposite(slope.getConnectEndSlope(), slope.getCanMoveEndSlope(), slope)
                    : ifOpposite(slope.getConnectStartSlope(), slope.getCanMoveStartSlope(), slope);
}

// --- ways along slopes ---

// Continuing slopes only lead further up or further down, so even a way over many slopes ends.
Vec2 Incline::move(float distance, Vec2 point) const {
    if (distance > 0 ? point.x >= high.x : point.x <= low.x) return point + Vec2(distance, 0);
    const Vec2 end = point + (high - low).getNormalized() * distance;
    if (distance > 0 && end.y > high.y) {
        const float rest = high.distance(end);
        const Slope* next = getNextUp();
        return next ? Incline(*next).move(rest, high) : high + Vec2(rest, 0);
    }
    if (distance < 0 && end.y < low.y) {
        const float rest = low.distance(end);
        if (const Slope* next = getNextDown()) return Incline(*next).move(-rest, low);
        if (!getTurnAtBottom()) return low - Vec2(rest, 0);
    }
    return end;
}

// The result is the mean of both parts of the way, each led along the slope. The next slope gets the whole way again.
// Games rely on both.
Vec2 Incline::move(Vec2 way, Vec2 point) const {
    constexpr float close = 0.0001f;
    const Vec2 along = (high - low).getNormalized();
    const bool endsX = way.x > 0 ? high.x <= point.x + close : low.x >= point.x - close;
    const bool endsY = way.y > 0 ? high.y <= point.y + close : low.y >= point.y - close;
    const Vec2 byX = endsX ? Vec2(way.x, 0) : along * way.x;
    const Vec2 byY = endsY ? Vec2(0, way.y) : along * way.y;
    const Vec2 step = way.x != 0 && way.y != 0 ? (byX + byY) / 2 : byX + byY;
    const Vec2 end = point + step;
    if (end.y > high.y && (way.x > 0 || way.y > 0)) {
        if (const Slope* next = getNextUp()) return Incline(*next).move(step, high);
        return {way.y > 0 && way.x != 0 ? end.x : high.x, way.y != 0 ? end.y : high.y};
    }
    if (end.y < low.y && (way.x < 0 || way.y < 0)) {
        if (const Slope* next = getNextDown()) return Incline(*next).move(step, low);
        if (isLevel()) return {end.x, high.y};
        if (!getTurnAtBottom()) return low + way * (low.distance(end) / step.length());
    }
    return end;
}

} // namespace norv
