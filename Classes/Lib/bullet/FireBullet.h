#pragma once

#include "base/LineMemory.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace norv {

class Bullet;

namespace data {
class ObjectFireBulletSettingData;
}

// One bullet of a volley: it waits for its turn, leaves the object that fires it, and counts as one of that object's
// bullets until it disappears.
class FireBullet : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    // Suspended: an earlier one of the volley waits for its connection point.
    enum EnumState { waiting = 1, fired, ending, over, suspended };

    static FireBullet* create(Object* object, data::ObjectFireBulletSettingData* setting, int connectionId,
                              int duration300);
    FireBullet();
    ~FireBullet() override;
    bool init(Object* object, data::ObjectFireBulletSettingData* setting, int connectionId, int duration300);
    void update(float dt);       // of one that has not been fired
    bool start();                // makes the bullet
    void follow(Bullet* bullet); // one that has been fired already
    void end();                  // the bullet disappears at the end of the frame
    bool isUnfired() const { return mState == waiting || mState == suspended; }
    Bullet* getBullet() const;                          // null before and after its life
    Object* getObject() const { return mObject.get(); } // who fires; null once it has left

    NORV_RETAINED(data::ObjectFireBulletSettingData, FireBulletSettingData)
    NORV_PROPERTY(EnumState, State, waiting)
    NORV_PROPERTY(int, Duration300, 0)                 // of the wait
    NORV_PROPERTY(double, Duration, 0)                 // seconds waited, in the time of the object that fires
    NORV_PROPERTY(int, ConnectId, -1)                  // the connection point that it leaves from; negative: none
    NORV_PROPERTY(int, Count, 0)                       // its place in the volley
    NORV_PROPERTY(int, MaxCount, 1)                    // of bullets in the volley
    NORV_PROPERTY(int, FireId, 0)                      // of the volley
    NORV_PROPERTY(bool, IsConnect, false)              // the connection point was there in the last update
    NORV_PROPERTY(bool, RemoveParentObjectFlag, false) // the object has no more to do with it

private:
    ObjectRef mObject, mBullet;
};

} // namespace norv
