#include "Lib/physics/PhysicsBodies.h"

#include "Lib/physics/PhysicsLook.h"
#include "Lib/values/PhysicsMasks.h"
#include "physics/PhysicsBody.h"

#include <numbers>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int ellipseCorners = 16;

PhysicsShape* createEllipse(Size size, const PhysicsMaterial& material) {
    if (size.width == size.height) return PhysicsShapeCircle::create(size.width / 2, material);
    std::vector<Vec2> corners;
    for (int i = 0; i < ellipseCorners; ++i) {
        const Vec2 way = Vec2::forAngle(static_cast<float>(i) * 2 * std::numbers::pi_v<float> / ellipseCorners);
        corners.emplace_back(way.x * size.width / 2, way.y * size.height / 2);
    }
    return PhysicsShapePolygon::create(corners, material);
}

PhysicsMaterial getMaterial(const data::PhysicsDiskData* record) {
    return {static_cast<float>(record->getDensity()), static_cast<float>(record->getRepulsion()),
            static_cast<float>(record->getFriction())};
}

Size getSize(const data::PhysicsDiskData* record) {
    return {static_cast<float>(record->getWidth()), static_cast<float>(record->getHeight())};
}

void place(Node* node, const PhysicsOrigin& origin, const data::PhysicsDiskData* record) {
    node->setPosition(getCenter(origin, record));
    node->setRotation(static_cast<float>(record->getRotation()));
    if (record->getMass() > 0) node->getPhysicsBody()->setMass(static_cast<float>(record->getMass()));
}

} // namespace

// Records give the upper left corner of the part before its rotation.
Vec2 getCenter(const PhysicsOrigin& origin, const data::PhysicsDiskData* record) {
    return origin.toEngine(record->getX() + record->getWidth() / 2, record->getY() + record->getHeight() / 2);
}

PhysicsDisk* PhysicsDisk::create(const PhysicsOrigin& origin, data::PhysicsPartData* part) {
    const auto* record = static_cast<data::PhysicsDiskData*>(part->getPhysicsData());
    PhysicsShape* shape = createEllipse(getSize(record), getMaterial(record));
    if (!shape) return nullptr;
    auto* disk = autoreleaseIf(true, new PhysicsDisk(origin, part));
    disk->createBody(shape, partBodies, record->getNonCollisionGroup());
    place(disk, origin, record);
    disk->addChild(PhysicsLook::create(record, PhysicsLook::disk, getSize(record)));
    return disk;
}

PhysicsRectangle* PhysicsRectangle::create(const PhysicsOrigin& origin, data::PhysicsPartData* part) {
    const auto* record = static_cast<data::PhysicsDiskData*>(part->getPhysicsData());
    PhysicsShape* shape = PhysicsShapeBox::create(getSize(record), getMaterial(record));
    if (!shape) return nullptr;
    auto* rectangle = autoreleaseIf(true, new PhysicsRectangle(origin, part));
    rectangle->createBody(shape, partBodies, record->getNonCollisionGroup());
    place(rectangle, origin, record);
    rectangle->addChild(PhysicsLook::create(record, PhysicsLook::rectangle, getSize(record)));
    return rectangle;
}

} // namespace norv
