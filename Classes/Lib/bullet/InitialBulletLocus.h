#pragma once

#include "base/LineMemory.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace norv {

class Bullet;

namespace data {
class ObjectFireBulletSettingData;
}

// The start of a bullet: its place and the directions in which it looks and flies. There is a subclass for each choice
// of the setting.
class InitialBulletLocus : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    static InitialBulletLocus* create(data::ObjectFireBulletSettingData* setting); // null for an unknown choice
    InitialBulletLocus();
    ~InitialBulletLocus() override;
    virtual bool init(data::ObjectFireBulletSettingData* setting);
    // Finds place and directions for one bullet of a volley. False when the connection point is missing.
    virtual bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) = 0;

    NORV_RETAINED(data::ObjectFireBulletSettingData, ObjectFireBulletSettingData)
    NORV_PROPERTY(int, DispDirection, 0)
    NORV_PROPERTY(cocos2d::Vec2, Direction, {}) // y upward
    NORV_PROPERTY(cocos2d::Vec2, Position, {})  // scene coordinates
    NORV_PROPERTY(ObjectRef, TargetObject, {})  // the object at which it was aimed

protected:
    bool findPosition(const Object* parent, int connectionId);
    void aim(float degrees, int index, int volleySize); // sets both directions
};

// In the bullet's own direction or, if the setting says so, where the shooter looks.
class InitialBulletLocusFree : public InitialBulletLocus {
public:
    bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) override;
};

// In the direction in which the shooter moves or looks.
class InitialBulletLocusFireObjectDirection : public InitialBulletLocus {
public:
    bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) override;
};

// At the nearest object in view that belongs to one of the groups.
class InitialBulletLocusTowardObject : public InitialBulletLocus {
public:
    bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) override;
};

// At an angle of the setting.
class InitialBulletLocusOneDirection : public InitialBulletLocus {
public:
    bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) override;
};

} // namespace norv
