#include "Lib/AnimationMotion.h"
#include "Lib/BasePlayer.h"
#include "Lib/Player.h"

#include <utility>

using namespace cocos2d;

namespace norv {

namespace {
constexpr int hit = 1, attack = 2, connection = 3;
}

// Corners run from the upper left one on. An area that is mirrored still names its own left side left.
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
    Vertex4 quad(picture.at(left, top), picture.at(right, top), picture.at(right, bottom), picture.at(left, bottom));
    return quad += mRememberedPosition;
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
    return true;
}

// --- all areas of a type ---

void Player::updateTimelineVertListCache(int type) {
    Areas& areas = mAreas[type];
    areas.quads.clear();
    if (const AnimationDirection* direction = getCurrentDirection()) {
        for (const AnimationTimeline& area : direction->getAnimationTimelineList()) {
            if (area.getType() == type && area.getValid()) areas.quads.push_back(getQuad(area));
        }
    }
    areas.rect = Vertex4::getRectMerge(areas.quads);
    mStaleAreas &= ~(1 << type);
}

void Player::clearTimelineVertListCache(int type) {
    mAreas[type].quads.clear();
    mAreas[type].rect = {};
    mStaleAreas &= ~(1 << type);
}

Rect Player::areaRect(int type) {
    const bool hasAreas = !areaQuads(type).empty();
    if (type != attack || !mWallAreaAttack || areaQuads(hit).empty()) return mAreas[type].rect;
    Rect rect = mAreas[hit].rect;
    if (hasAreas) rect.merge(mAreas[attack].rect);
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
