#pragma once

#include "base/LineMemory.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace norv {

class Bullet;
struct BulletFlight;

namespace data {
class ObjectFireBulletSettingData;
}

// How a bullet is steered once it has set out. There is a kind for each choice of the setting.
//
// Its direction has y upward. While it only follows what the bullet's movement does, the bullet is not steered.
class NextBulletLocus : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    enum EnumState { idle, started, following, goingOut, comingBack, ended };

    static NextBulletLocus* create(data::ObjectFireBulletSettingData* setting); // null for an unknown choice
    NextBulletLocus();
    ~NextBulletLocus() override;
    virtual void start(int index, int volleySize) = 0;
    virtual void end() { mState = ended; }
    virtual void update(float dt) = 0;
    virtual bool init(data::ObjectFireBulletSettingData* setting);
    virtual float getMoveSpeed() const { return 1; } // a factor
    virtual void save(BulletFlight& flight) const;
    virtual void restore(const BulletFlight& flight); // its target comes later

    void setOwner(Bullet* bullet, int shooterId, int connectionId);
    void setDirection(cocos2d::Vec2 direction, bool keepPrevious);
    bool isSteering() const { return mIsSteering; }

    NORV_RETAINED(data::ObjectFireBulletSettingData, ObjectFireBulletSettingData)
    NORV_PROPERTY(EnumState, State, idle)
    NORV_PROPERTY(int, ConnectionId, -1)
    NORV_PROPERTY(cocos2d::Vec2, CurrentDirection, {})
    NORV_PROPERTY(cocos2d::Vec2, PreviousDirection, {})
    NORV_PROPERTY(ObjectRef, TargetObject, {})

protected:
    void followMovement();
    // Turns towards a way by a share of the angle between, which grows with the square of the performance (percent).
    void turnTo(cocos2d::Vec2 way, double performance);

    cocos2d::Vec2 getParentCenter(); // scene coordinates; of one that has left, where it was last
    int getShooterId() const;        // another one when the shooter has changed its layer

    Bullet* mBullet = nullptr;  // whose part this is
    int mParentInstanceId = -1; // as it set out
    cocos2d::Vec2 mParentCenter;
    bool mIsSteering = false;
};

// Straight on: nothing is to be done.
class NextBulletLocusFree : public NextBulletLocus {
public:
    void start(int, int) override { mState = following; }
    void update(float) override {}
};

// After a delay it homes in on a target.
class NextBulletLocusFollow : public NextBulletLocus {
public:
    void start(int index, int volleySize) override;
    void update(float dt) override;
    void save(BulletFlight& flight) const override;
    void restore(const BulletFlight& flight) override;

protected:
    void setup(int performance, int startDelayStart300, int startDelayEnd300);
    virtual Object* findTarget() const = 0;

private:
    void lookForTarget();
    void follow();

    double mDuration = 0; // seconds since it set out
    int mStartDelay300 = 0;
    int mPerformance = 0;
    int mIndex = 0, mVolleySize = 1;
    bool mHasArrived = false; // and stays on its target
};

// On the nearest object that the shooter has locked on to.
class NextBulletLocusFollowLockedObject : public NextBulletLocusFollow {
public:
    bool init(data::ObjectFireBulletSettingData* setting) override;

protected:
    Object* findTarget() const override;
};

// On the nearest object of some groups that is seen.
class NextBulletLocusFollowObjectInsideCamera : public NextBulletLocusFollow {
public:
    bool init(data::ObjectFireBulletSettingData* setting) override;

protected:
    Object* findTarget() const override;
};

// Out, and back to the shooter.
class NextBulletLocusBoomerang : public NextBulletLocus {
public:
    void start(int index, int volleySize) override;
    void update(float dt) override;
    float getMoveSpeed() const override { return mDecelMoveSpeed; }
    void save(BulletFlight& flight) const override;
    void restore(const BulletFlight& flight) override;

private:
    void goOut();
    void comeBack();
    bool touchesWall() const;
    cocos2d::Vec2 getWayHome();

    double mDuration = 0; // seconds since it set out or turned
    float mDecelMoveSpeed = 1;
};

} // namespace norv
