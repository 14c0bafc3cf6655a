#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"

#include <utility>

using namespace cocos2d;

namespace norv {

namespace {
constexpr int hit = 1, attack = 2, connection = 3;
}

// The area's corners from the player's position, beginning with the upper left one. A mirrored area still names its own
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
    thread_local std::vector<Vertex4> quads;
    quads.clear();
    mShapes[type].clear();
    if (mCurrentDirection) {
        for (const AnimationTimeline& area : mCurrentDirection->getAnimationTimelineList()) {
            if (area.getType() == type && area.getValid()) quads.push_back(getQuad(area));
        }
    }
    const int bit = 1 << type;
    mStaleShapes &= ~bit;
    mExistingAreas &= ~bit;
    mUprightAreas &= ~bit;
    if (quads.empty()) return;

    mExistingAreas |= bit;
    Bounds& bounds = mBounds[type] = {quads[0][0], quads[0][0]};
    for (const Vertex4& quad : quads) {
        for (int i = 0; i < 4; ++i) {
            bounds.min = {std::min(bounds.min.x, quad[i].x), std::min(bounds.min.y, quad[i].y)};
            bounds.max = {std::max(bounds.max.x, quad[i].x), std::max(bounds.max.y, quad[i].y)};
        }
    }
    const auto& [min, max] = bounds;
    const bool isUpright = quads[0] == Vertex4({min.x, max.y}, max, {max.x, min.y}, min);
    if (quads.size() == 1 && isUpright) {
        mUprightAreas |= bit;
    } else {
        mShapes[type] = quads;
    }
}

void Player::addOtherAreaQuads(int type, std::vector<Vertex4>& quads) const {
    for (Vertex4 quad : mShapes[type]) quads.push_back(quad += mRememberedPosition);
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

bool Player::getAttackRect(Rect* rect) {
    const bool hasOwn = getOwnRect(attack, rect);
    Rect hitRect;
    if (!getOwnRect(hit, &hitRect)) return hasOwn;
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
