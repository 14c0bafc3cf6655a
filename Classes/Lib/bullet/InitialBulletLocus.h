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

// How a bullet sets out: from where, facing where, and which way. There is a kind for each choice of the setting.
class InitialBulletLocus : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    static InitialBulletLocus* create(data::ObjectFireBulletSettingData* setting); // null for an unknown choice
    InitialBulletLocus();
    ~InitialBulletLocus() override;
    virtual bool init(data::ObjectFireBulletSettingData* setting);
    // Chooses all of it for one bullet of a volley. False when the connection point is missing.
    virtual bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) = 0;

    NORV_RETAINED(data::ObjectFireBulletSettingData, ObjectFireBulletSettingData)
    NORV_PROPERTY(int, DispDirection, 0)
    NORV_PROPERTY(cocos2d::Vec2, Direction, {}) // y upward
    NORV_PROPERTY(cocos2d::Vec2, Position, {})  // scene coordinates
    NORV_PROPERTY(ObjectRef, TargetObject, {})  // that it was aimed at

protected:
    bool findPosition(const Object* parent, int connectionId);
    void aim(float degrees, int index, int volleySize); // the direction, and facing there
};

// By itself or, if the setting says so, where the shooter faces.
class InitialBulletLocusFree : public InitialBulletLocus {
public:
    bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) override;
};

// Where the shooter moves or faces.
class InitialBulletLocusFireObjectDirection : public InitialBulletLocus {
public:
    bool initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) override;
};

// At the nearest object of some groups that is seen.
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
