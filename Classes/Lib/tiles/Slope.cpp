#include "Lib/tiles/Slope.h"

#include "base/Angles.h"
#include "data/OthersData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/tiles/TileMap.h"
#include "Lib/values/PhysicsMasks.h"
#include "physics/PhysicsBody.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {
int nextId = 1; // up to 9999, then from 0
}

Slope::Mover::Mover(const Object* object)
    : hasGravity(object && object->getObjectMovement()->getGravity() != Vec2::ZERO) {}

Slope* Slope::create(data::OthersSlopeData* record, int layerId, const data::SceneData* scene) {
    const Vec2 start(static_cast<float>(record->getStartX()), static_cast<float>(record->getStartY()));
    const Vec2 end(static_cast<float>(record->getEndX()), static_cast<float>(record->getEndY()));
    Slope* slope = create(start, end, record->getPassableFromUpper(), record->getPassableFromLower(), scene);
    if (!slope) return nullptr;
    slope->mSlopeData = record;
    slope->mLayerId = layerId;
    slope->mMove = true;
    return slope;
}

Slope* Slope::create(Vec2 start, Vec2 end, bool passableFromUpper, bool passableFromLower,
                     const data::SceneData* scene) {
    auto* slope = new Slope;
    slope->mPassableFromUpper = passableFromUpper;
    slope->mPassableFromLower = passableFromLower;
    return autoreleaseIf(slope->init(start, end, scene), slope);
}

Slope::Slope() {
    mId = nextId;
    nextId = nextId < 9999 ? nextId + 1 : 0;
}

Slope::~Slope() = default;

bool Slope::init(Vec2 start, Vec2 end, const data::SceneData* scene) {
    if (start == end) return false; // there is nothing to stand on
    // Slopes run from left to right. A vertical slope keeps its direction and so its upper side.
    mStartPoint = end.x < start.x ? end : start;
    mEndPoint = end.x < start.x ? start : end;
    const Vec2 way = mEndPoint - mStartPoint;
    mDegree = std::atan2(-way.y, way.x) * degreesPerRadian;
    mType = mDegree < 0 ? kTypeDown : kTypeUp;

    const float sceneHeight = data::project()->getSceneSize(scene).height;
    mWorldStartPoint = {mStartPoint.x, sceneHeight - mStartPoint.y};
    mWorldEndPoint = {mEndPoint.x, sceneHeight - mEndPoint.y};
    mRect = {mStartPoint.x, std::min(start.y, end.y), way.x, std::abs(way.y)};
    mWorldSpaceRect = {mStartPoint.x, std::min(mWorldStartPoint.y, mWorldEndPoint.y), way.x, std::abs(way.y)};
    return true;
}

// Other bodies must not catch on the end of the line: solid ground swallows the end that leads into it, however gentle
// the slope is, and in the open the line is a unit shorter.
Slope::BodyEnd Slope::getBodyEnd(Vec2 end, const Slope* next, float outward, const TileMap* map) const {
    constexpr float depth = 2; // more than the line's thickness
    if (next) return {end, next->mWorldStartPoint == end ? next->mWorldEndPoint : next->mWorldStartPoint};
    const auto getWalls = [map](Vec2 point) {
        std::vector<Tile*> walls;
        if (map) map->findWalls(Box(point.x, point.y, point.x, point.y), walls);
        return walls;
    };
    const Vec2 ahead = (mWorldEndPoint - mWorldStartPoint).getNormalized() * outward;
    const Vec2 root = end + ahead * std::clamp(depth / std::abs(ahead.y), 8.0f, 32.0f);
    for (const Tile* tile : getWalls(root)) {
        if (tile->getWallBit() == side::all) return {root, root};
    }
    const Vec2 free = end - Vec2(1, mType == kTypeUp ? 1 : -1) * outward;
    return {free, getWalls(end).empty() ? free : free + Vec2(outward, 0)};
}

void Slope::createPhysicsBody(const data::SceneData* scene, const TileMap* map) {
    const BodyEnd start = getBodyEnd(mWorldStartPoint, mConnectStart.slope, -1, map);
    const BodyEnd end = getBodyEnd(mWorldEndPoint, mConnectEnd.slope, 1, map);
    PhysicsMaterial material;
    material.restitution = static_cast<float>(mSlopeData->getPhysicsRepulsion());
    material.friction = static_cast<float>(mSlopeData->getPhysicsFriction());
    auto* edge = PhysicsShapeEdgeSegment::create(start.point, end.point, material, 1);
    if (edge) edge->setNeighbors(start.beyond, end.beyond); // no edge is endless, as in damaged games

    PhysicsBody* body = PhysicsBody::create();
    body->addShape(edge);
    body->setDynamic(false);
    body->setGroup(slopeBodies);
    const int mask = getPhysicsLayerMask(mLayerId, scene->isMenuScene()); // only bodies of that layer meet the slope
    body->setCategoryBitmask(mask);
    body->setCollisionBitmask(mask);
    setPhysicsBody(body);
}

// Where one slope ends and the next starts, objects go on. Where two slopes start or two end, at a peak or in a valley,
// the slopes know of each other but objects don't go on.
void Slope::checkConnect(__Array* slopes) {
    if (!slopes->containsObject(this)) return;
    const auto join = [this](Connection& own, Slope* other, Connection& others, bool canMove) {
        own = {other, canMove};
        others = {this, canMove};
    };
    for (Slope* other : walk<Slope>(slopes)) {
        if (other == this) continue;
        if (!mConnectStart.slope) {
            if (mStartPoint == other->mStartPoint) {
                join(mConnectStart, other, other->mConnectStart, false);
            } else if (mStartPoint == other->mEndPoint) {
                join(mConnectStart, other, other->mConnectEnd, true);
            }
        }
        if (!mConnectEnd.slope) {
            if (mEndPoint == other->mStartPoint) {
                join(mConnectEnd, other, other->mConnectStart, true);
            } else if (mEndPoint == other->mEndPoint) {
                join(mConnectEnd, other, other->mConnectEnd, false);
            }
        }
    }
}

} // namespace norv
