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

// The steering of a flying bullet. There is a subclass for each choice of the setting. Directions have y upward.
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
    virtual void restore(const BulletFlight& flight); // without the target, which setTargetObject gives later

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
    void flyOn(); // called when the object to which the bullet flies has gone
    // Turns the bullet towards a way by a share of the angle in between. The share grows with the square of the
    // performance (percent).
    void turnTo(cocos2d::Vec2 way, double performance);

    cocos2d::Vec2 getParentCenter(); // scene coordinates; the last place of a shooter that has left
    int getShooterId() const;        // changes when the shooter changes its layer

    Bullet* mBullet = nullptr;  // its owner
    int mParentInstanceId = -1; // the shooter's id at the start
    cocos2d::Vec2 mParentCenter;
    bool mIsSteering = false;
};

// The bullet flies straight on.
class NextBulletLocusFree : public NextBulletLocus {
public:
    void start(int, int) override { mState = following; }
    void update(float) override {}
};

// After a delay the bullet homes in on a target.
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

    double mDuration = 0; // seconds since the start
    int mStartDelay300 = 0;
    int mPerformance = 0;
    int mIndex = 0, mVolleySize = 1;
    bool mHasArrived = false; // the bullet has reached its target and stays on it
};

// Homes in on the nearest object that the shooter has locked on to.
class NextBulletLocusFollowLockedObject : public NextBulletLocusFollow {
public:
    bool init(data::ObjectFireBulletSettingData* setting) override;

protected:
    Object* findTarget() const override;
};

// Homes in on the nearest object in view that belongs to one of the groups.
class NextBulletLocusFollowObjectInsideCamera : public NextBulletLocusFollow {
public:
    bool init(data::ObjectFireBulletSettingData* setting) override;

protected:
    Object* findTarget() const override;
};

// The bullet flies out and back to the shooter.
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

    double mDuration = 0; // seconds since the start or the turn
    float mDecelMoveSpeed = 1;
};

} // namespace norv
