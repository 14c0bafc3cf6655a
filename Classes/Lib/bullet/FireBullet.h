#pragma once

#include "base/LineMemory.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace norv {

class Bullet;

namespace data {
class ObjectFireBulletSettingData;
}

// One bullet of a volley, from the wait for its turn until it disappears. It counts as a bullet of its shooter all the
// time.
class FireBullet : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    // suspended: an earlier bullet of the volley waits for its connection point.
    enum EnumState { waiting = 1, fired, ending, over, suspended };

    static FireBullet* create(Object* object, data::ObjectFireBulletSettingData* setting, int connectionId,
                              int duration300);
    FireBullet();
    ~FireBullet() override;
    bool init(Object* object, data::ObjectFireBulletSettingData* setting, int connectionId, int duration300);
    void update(float dt);       // only while unfired
    bool start();                // makes the bullet
    void follow(Bullet* bullet); // for a restored bullet that is already flying
    void end();                  // the bullet disappears at the end of the frame
    bool isUnfired() const { return mState == waiting || mState == suspended; }
    Bullet* getBullet() const;                          // null before it is fired and after it has gone
    Object* getObject() const { return mObject.get(); } // the shooter; null once it has left

    NORV_RETAINED(data::ObjectFireBulletSettingData, FireBulletSettingData)
    NORV_PROPERTY(EnumState, State, waiting)
    NORV_PROPERTY(int, Duration300, 0)                 // length of the wait
    NORV_PROPERTY(double, Duration, 0)                 // seconds waited, in the shooter's time
    NORV_PROPERTY(int, ConnectId, -1)                  // the connection point from which it is fired; negative: none
    NORV_PROPERTY(int, Count, 0)                       // its place in the volley
    NORV_PROPERTY(int, MaxCount, 1)                    // the number of bullets in the volley
    NORV_PROPERTY(int, FireId, 0)                      // the volley's id
    NORV_PROPERTY(bool, IsConnect, false)              // the connection point was there in the last update
    NORV_PROPERTY(bool, RemoveParentObjectFlag, false) // the shooter has left, or has dropped the unfired bullet

private:
    ObjectRef mObject, mBullet;
};

} // namespace norv
