#include "Lib/AnimationMotion.h"
#include "Lib/BasePlayer.h"
#include "Lib/Player.h"

#include <utility>

using namespace cocos2d;

namespace norv {

namespace {
constexpr int hit = 1, attack = 2, connection = 3;
}

// Seen from the player's position. Corners run from the upper left one on. An area that is mirrored still names its own
// left side left.
Vertex4 Player::getQuad(const AnimationTimeline& area) const {
    const Placement& picture = getPlacement();
    const Rect& rect = area.getRect();
    float left = rect.origin.x, right = left + rect.size.width;
    float top = rect.origin.y, bottom = top + rect.size.height;
    if (area.getType() == connection) {
        right = left;
        bottom = top;
    }
    if (picture.flippedX) std::swap(left, right);
    if (picture.flippedY) std::swap(top, bottom);
    return {picture.at(left, top), picture.at(right, top), picture.at(right, bottom), picture.at(left, bottom)};
}

// --- single areas ---

const AnimationTimeline* Player::getTimeline(int id) const {
    const AnimationDirection* direction = getCurrentDirection();
    return direction ? direction->getTimeline(id) : nullptr;
}

bool Player::getTimelineValid(int id) const {
    const AnimationTimeline* area = getTimeline(id);
    return area && area->getValid();
}

bool Player::getTimelineBackside(int id) const {
    const AnimationTimeline* area = getTimeline(id);
    return area && area->getBackside();
}

bool Player::convertToLayerSpaceTimelineVertex4(int id, Vertex4& quad) const {
    const AnimationTimeline* area = getTimeline(id);
    if (!area || !area->getValid()) return false;
    quad = getQuad(*area);
    quad += mRememberedPosition;
    return true;
}

// --- all areas of a type ---

void Player::updateShape(int type) {
    static std::vector<Vertex4> quads;
    quads.clear();
    if (mCurrentDirection) {
        for (const AnimationTimeline& area : mCurrentDirection->getAnimationTimelineList()) {
            if (area.getType() == type && area.getValid()) quads.push_back(getQuad(area));
        }
    }
    Areas& areas = mAreas[type];
    const Rect rect = Vertex4::getRectMerge(quads);
    areas.count = static_cast<int>(quads.size());
    areas.min = rect.origin;
    areas.max = {rect.getMaxX(), rect.getMaxY()};
    areas.others.clear();
    if (!quads.empty()) {
        areas.first = quads[0];
        areas.others.assign(quads.begin() + 1, quads.end());
    }
    mStaleShapes &= ~(1 << type);
}

const Player::Areas& Player::getShape(int type) {
    static const Areas none;
    if (mClearedAreas & 1 << type) return none;
    if (mStaleShapes & 1 << type) updateShape(type);
    return mAreas[type];
}

void Player::addAreaQuads(int type, std::vector<Vertex4>& quads) {
    const Areas& areas = getShape(type);
    if (areas.count == 0) return;
    quads.push_back(areas.first);
    quads.back() += mRememberedPosition;
    if (areas.count == 1) return;
    for (Vertex4 quad : areas.others) quads.push_back(quad += mRememberedPosition);
}

void Player::updateTimelineVertListCache(int type) {
    mClearedAreas &= ~(1 << type);
    mQuads[type].clear();
    addAreaQuads(type, mQuads[type]);
    mStaleAreas &= ~(1 << type);
}

void Player::clearTimelineVertListCache(int type) {
    mQuads[type].clear();
    mClearedAreas |= 1 << type;
    mStaleAreas &= ~(1 << type);
}

bool Player::getOwnRect(int type, Rect* rect) {
    const Areas& areas = getShape(type);
    if (areas.count == 0) return false;
    const Vec2 min = areas.min + mRememberedPosition, size = areas.max + mRememberedPosition - min;
    *rect = {min, {size.x, size.y}};
    return true;
}

bool Player::getAreaRect(int type, Rect* rect) {
    const bool hasOwn = getOwnRect(type, rect);
    Rect hitRect;
    if (type != attack || !mWallAreaAttack || !getOwnRect(hit, &hitRect)) return hasOwn;
    if (hasOwn) hitRect.merge(*rect);
    *rect = hitRect;
    return true;
}

Rect Player::areaRect(int type) {
    Rect rect;
    getAreaRect(type, &rect);
    return rect;
}

std::vector<Vertex4> Player::copyQuads(int type) {
    const std::lock_guard lock(mTimelineMutex);
    std::vector<Vertex4> quads = areaQuads(type);
    if (type == attack && mWallAreaAttack) {
        const std::vector<Vertex4>& others = areaQuads(hit);
        quads.insert(quads.end(), others.begin(), others.end());
    }
    return quads;
}

Rect Player::copyRect(int type) {
    const std::lock_guard lock(mTimelineMutex);
    return areaRect(type);
}

} // namespace norv
