#include "data/ObjectData.h"
#include "data/TimelineInfoData.h"
#include "graph/Node.h"
#include "Lib/animation/AnimationDirection.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/AreaData.h"
#include "Lib/geometry/Box.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectVisible.h"

using namespace cocos2d;

namespace norv {

namespace {

using Timeline = data::TimelineInfoData;

const LineVector<AnimationTimeline> noTimelines;

} // namespace

// The areas and connection points of the frame on show; none for a disabled object.
const LineVector<AnimationTimeline>& Object::getTimelines() const {
    const AnimationDirection* direction = mPlayer && !getDisabled() ? mPlayer->getCurrentDirection() : nullptr;
    return direction ? direction->getAnimationTimelineList() : noTimelines;
}

const AnimationTimeline* Object::findTimeline(int id) const {
    for (const AnimationTimeline& timeline : getTimelines()) {
        if (timeline.getId() == id) return &timeline;
    }
    return nullptr;
}

// Hit areas attack as well while an invincible setting says so.
bool Object::isOfType(const AnimationTimeline& timeline, int type) const {
    if (timeline.getType() == type) return true;
    if (type == Timeline::All) return timeline.getType() != Timeline::Connection;
    return type == Timeline::Attack && timeline.getType() == Timeline::Hit &&
           mObjectVisible->isWallAreaAttackWhenInvincible();
}

// --- quads ---

void Object::getTimelineList(int type, std::vector<Vertex4>& quads) {
    quads.clear();
    if (!mPlayer || getDisabled() || type < Timeline::Wall || type > Timeline::Attack) return;
    mPlayer->addAreaQuads(type, quads);
    if (type == Timeline::Attack && mObjectVisible->isWallAreaAttackWhenInvincible()) {
        mPlayer->addAreaQuads(Timeline::Hit, quads);
    }
}

void Object::getWallTimelineList(std::vector<Vertex4>& quads) {
    const MiddleFrame* middle = getMiddleFrameFlag() ? mMiddleFrameStock->getUpdatedMiddleFrame() : nullptr;
    if (!middle || !middle->changed) return getTimelineList(Timeline::Wall, quads);
    const Vec2 moved = getPosition() - middle->position;
    quads.assign(middle->wallList.begin(), middle->wallList.end());
    for (Vertex4& quad : quads) quad += Vec2(moved.x, -moved.y);
}

void Object::getWallBoxes(std::vector<Box>& boxes) {
    boxes.clear();
    if (!getMiddleFrameFlag()) {
        if (mPlayer && !getDisabled()) mPlayer->addAreaBoxes(Timeline::Wall, boxes);
        return;
    }
    thread_local std::vector<Vertex4> quads;
    getWallTimelineList(quads);
    for (const Vertex4& quad : quads) boxes.emplace_back(quad.getRect());
}

void Object::noteWallAreas() {
    mLastWallAreas.clear();
    if (!mObjectData->getCollideWithObjectGroupBit() && !mObjectData->getCollideWithTileGroupBit()) return;
    if (mPlayer && !getDisabled()) mPlayer->addAreaBoxes(Timeline::Wall, mLastWallAreas);
}

void Object::noteWallAreasHalfWay() {
    static std::vector<Box> areas;
    getWallBoxes(areas);
    mLastWallAreas.assign(areas);
}

bool Object::getTimelineAreaList(int type, std::vector<Vertex4>& quads) {
    getTimelineList(type, quads);
    return mPlayer && mPlayer->getBasePlayer() && !getDisabled();
}

bool Object::getTimeline(int, int id, Vertex4& quad) const {
    return mPlayer && !getDisabled() && mPlayer->convertToLayerSpaceTimelineVertex4(id, quad);
}

void Object::updateTimelineListCache() {
    for (int type = Timeline::Wall; type <= Timeline::Attack; ++type) updateTimelineListCacheSingle(type);
}

void Object::updateTimelineListCache(__Array* objects) {
    for (Object* object : walk<Object>(objects)) object->updateTimelineListCache();
}

void Object::updateTimelineListCacheSingle(int type) {
    if (mPlayer) mPlayer->updateTimelineVertListCache(type);
}

// --- nodes in the place of areas, for effects and texts that follow an area ---

Rect Object::getAreaInLayer(const AnimationTimeline& timeline) const {
    const Rect& area = timeline.getRect();
    const Vec2 corner = mPlayer->getPosition() + mPlayer->getBasePlayer()->getOrigin();
    return {corner.x + area.origin.x, corner.y - area.getMaxY(), area.size.width, area.size.height};
}

Node* Object::createAreaNode(const Rect& area) const {
    Node* node = Node::create();
    node->setPosition(area.origin);
    node->setContentSize(area.size);
    node->setRotation(getRotation());
    return node;
}

Node* Object::getAreaNode(int type) const {
    Rect all;
    bool isEmpty = true;
    for (const AnimationTimeline& timeline : getTimelines()) {
        if (!timeline.getValid() || !isOfType(timeline, type)) continue;
        const Rect area = getAreaInLayer(timeline);
        if (isEmpty) {
            all = area;
        } else {
            all.merge(area);
        }
        isEmpty = false;
    }
    return isEmpty ? nullptr : createAreaNode(all);
}

__Array* Object::getAreaArray(Vec2 offset, int type) const {
    __Array* nodes = __Array::create();
    for (const AnimationTimeline& timeline : getTimelines()) {
        if (!timeline.getValid() || !isOfType(timeline, type)) continue;
        Rect area = getAreaInLayer(timeline);
        area.origin += offset;
        Node* node = createAreaNode(area);
        node->setTag(timeline.getId());
        nodes->addObject(node);
    }
    return nodes;
}

// Of several areas the last one counts, because games rely on that.
void Object::getAreaTotalRect(int type, Vec2& position, Size& size) const {
    position = {};
    size = {};
    if (const auto* last = static_cast<Node*>(getAreaArray(type)->getLastObject())) {
        position = last->getPosition();
        size = last->getContentSize();
    }
}

// --- single areas by their ids ---

Rect Object::getAreaRect(int id) const {
    const Vec2 position = getPosition();
    if (!mPlayer || !mPlayer->getBasePlayer() || getDisabled()) return {position, {}};
    const AnimationTimeline* timeline = findTimeline(id);
    if (!timeline) return {};
    const Vec2 origin = mPlayer->getBasePlayer()->getOrigin();
    return {timeline->getRect().origin + position + Vec2(origin.x, -origin.y), timeline->getRect().size};
}

AreaData* Object::getAreaData(int id) const {
    const AnimationTimeline* timeline = findTimeline(id);
    if (!timeline) return nullptr;
    const Vec2 origin = mPlayer->getBasePlayer()->getOrigin();
    const Rect& area = timeline->getRect();
    AreaData* data = AreaData::create(getPosition(), area.size, area.origin + Vec2(origin.x, -origin.y),
                                      mPlayer->getPictureRotation() - mPlayer->getCenterRotation());
    data->calcArea();
    return data;
}

bool Object::getAreaBackSide(int id) const {
    const AnimationTimeline* timeline = findTimeline(id);
    return timeline && timeline->getBackside();
}

bool Object::existsArea(int id) const {
    const AnimationTimeline* timeline = findTimeline(id);
    return timeline && timeline->getValid();
}

bool Object::getConnectionPoint(int id, Vec2* point) const {
    const AnimationTimeline* timeline = findTimeline(id);
    if (!timeline || !timeline->getValid()) return false;
    *point = mPlayer->convertToPlayerSpace(
        {timeline->getRect().origin.x, getContentSize().height - timeline->getRect().origin.y});
    return true;
}

} // namespace norv
