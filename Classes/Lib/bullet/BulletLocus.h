#pragma once

#include "base/LineMemory.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace norv {

class Bullet;
class InitialBulletLocus;
class NextBulletLocus;

namespace data {
class ObjectFireBulletSettingData;
}

// A bullet's way of flying: its start and its steering from then on. Directions have y upward.
class BulletLocus : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    // Null when the setting names an unknown way.
    static BulletLocus* create(Bullet* bullet, Object* parent, data::ObjectFireBulletSettingData* setting,
                               int connectionId);
    BulletLocus();
    ~BulletLocus() override;
    virtual bool init(Bullet* bullet, Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId);
    bool initial(int index, int volleySize); // false when the bullet can't leave now
    void start(int index, int volleySize);
    virtual void update(float dt); // only for a steered bullet, before its own frame
    void end();
    float getMoveSpeed() const; // a factor
    cocos2d::Vec2 getCurrentDirection() const;

    // The direction of one bullet of a volley that aims at an angle (0 up, clockwise). The setting spreads the bullets.
    static cocos2d::Vec2 calcDirection(const data::ObjectFireBulletSettingData* setting, float degrees, int index,
                                       int volleySize);

    NORV_RETAINED(data::ObjectFireBulletSettingData, ObjectFireBulletSettingData)
    NORV_RETAINED(norv::InitialBulletLocus, InitialBulletLocus)
    NORV_RETAINED(norv::NextBulletLocus, NextBulletLocus)
    NORV_PROPERTY(int, ConnectionId, -1)

private:
    Bullet* mBullet = nullptr; // its owner
    ObjectRef mParentObject;   // the shooter
};

} // namespace norv
