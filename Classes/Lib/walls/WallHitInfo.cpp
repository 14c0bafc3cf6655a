#include "Lib/walls/WallHitInfo.h"

#include <cmath>
#include <limits>
#include <stdexcept>

using namespace cocos2d;

namespace norv {

void WallHitInfo::initHit(Object* owner) {
    constexpr float far = 10000;
    leftLimit = min.x - far;
    rightLimit = max.x + far;
    bottomLimit = min.y - far;
    topLimit = max.y + far;
    size = {max.x - min.x, max.y - min.y};
    object = owner;
}

void WallHitInfo::adjustHit() {
    leftLimit = std::min(leftLimit, center.x);
    rightLimit = std::max(rightLimit, center.x);
    bottomLimit = std::min(bottomLimit, center.y);
    topLimit = std::max(topLimit, center.y);
}

std::unique_ptr<WallHitInfoGroup> WallHitInfoGroup::create(Object* object) {
    auto group = std::make_unique<WallHitInfoGroup>();
    group->init(object);
    return group;
}

bool WallHitInfoGroup::init(Object* object) {
    mRect = {};
    mCenter = mBoundMin = mBoundMax = {};
    mObject = object;
    return true;
}

void WallHitInfoGroup::append(const Vertex4& area) {
    const Rect rect = area.getRect();
    WallHitInfo& info = mList.emplace_back();
    info.id = static_cast<int>(mList.size()) - 1;
    info.min = {rect.getMinX(), rect.getMinY()};
    info.max = {rect.getMaxX(), rect.getMaxY()};
    info.center = {rect.getMidX(), rect.getMidY()};
    info.area = area;
    info.initHit(mObject);
    info.size = rect.size;
}

void WallHitInfoGroup::addWallHitInfo(const Vertex4& area) {
    append(area);
    mergeRect();
}

void WallHitInfoGroup::addWallHitInfo(const std::vector<Vertex4>& areas) {
    for (const Vertex4& area : areas) append(area);
    mergeRect();
}

void WallHitInfoGroup::addWallHitInfo(const WallHitInfo& info) {
    mList.push_back(info);
    mergeRect();
}

void WallHitInfoGroup::addWallHitInfo(const std::vector<WallHitInfo>& infos) {
    mList.insert(mList.end(), infos.begin(), infos.end());
    mergeRect();
}

void WallHitInfoGroup::remove() {
    mList.clear();
    init(mObject);
}

void WallHitInfoGroup::mergeRect() {
    if (mList.empty()) return;
    mRect = mList[0].area.getRect();
    for (const WallHitInfo& info : mList) mRect.merge(info.area.getRect());

    constexpr float step = std::numeric_limits<float>::epsilon();
    const Vec2 max(mRect.getMaxX(), mRect.getMaxY());
    mBoundMin = mRect.origin;
    mBoundMax = {std::max(mBoundMin.x, max.x - max.x * step), std::max(mBoundMin.y, max.y - max.y * step)};
    const Vec2 middle = mBoundMin * 0.5f + mBoundMax * 0.5f;
    mCenter = {std::floor(middle.x), std::floor(middle.y)};
}

WallHitInfo& WallHitInfoGroup::getWallHitInfo(int index) {
    if (index < 0 || index >= static_cast<int>(mList.size())) throw std::out_of_range("invalid vector<T> subscript");
    return mList[index];
}

WallHitInfo& WallHitInfoGroup::findWallHitInfo(int id) {
    for (WallHitInfo& info : mList) {
        if (info.id == id) return info;
    }
    static WallHitInfo none;
    return none = {};
}

} // namespace norv
