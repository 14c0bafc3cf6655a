#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "Lib/values/EventTimer.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;
class ObjectDamageInvincible;

// Whether an object is seen. Its timer, free blinking, the blinking after damage and that of its invincible setting can
// each hide it. This part also knows whether the object can be hurt.
class ObjectVisible : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    // Shows or hides the object for a time, or for good with a time of 0.
    class VisibleTimer : public EventTimer {
    public:
        static VisibleTimer* create();
        bool init() override;
        void end() override;
        NORV_PROPERTY(bool, Value, true)
        NORV_PROPERTY(bool, RestoreValue, true) // the value after the end

    private:
        void onEnd() override { mValue = mRestoreValue; } // for a time of 0
    };

    static ObjectVisible* create(bool visible, Object* owner);
    ObjectVisible();
    ~ObjectVisible() override;
    virtual bool init(bool visible, Object* owner);
    void start(bool visible, float seconds);
    void update(float dt);
    void end();
    void leaveScene();  // ends filters and music; leaves the switches, which another object may take over
    bool rests() const; // nothing hides or protects the object, so update() has nothing to do
    bool isInvincible() const;
    bool canBeHurt() const; // also true while the invincible time is about to begin anew
    bool isWallAreaAttackWhenInvincible() const;

    struct Blink {
        bool runs = false;
        bool shows = true;
        bool isHeld = false; // shown all the time
        float interval = 1;  // seconds, like all following fields
        float phase = 0;
        float targetInterval = 1;
        float easeSeconds = -1; // until the target interval; 0 or less: the interval doesn't change
        float easeElapsed = 0;
        bool endsAfterEase = false;
        bool holdsAfterEase = false;
    };

    // The free blinking hides the object for one interval and shows it for the next. Within the given seconds it
    // changes to the new interval; an interval of 0 ends with the object shown, and so does endBlink.
    void startBlink(float interval, float seconds);
    void endBlink(float seconds);
    bool isBlinking() const { return mBlink.runs; }
    void takeOverBlink(const ObjectVisible* other);
    const Blink& getBlink() const { return mBlink; }
    void setBlink(const Blink& blink);

    float getHidingSecondsLeft() const; // 0 unless the timer hides it
    VisibleTimer* getVisibleTimer();    // made on the first call, because few objects are ever hidden
    void setVisibleTimer(VisibleTimer* timer);

    NORV_PROPERTY(bool, Visible, true)
    NORV_RETAINED(norv::ObjectDamageInvincible, ObjectDamageInvincible)
    NORV_RETAINED(cocos2d::__Array, ObjectInvincibleList) // ObjectInvincible; null without settings

private:
    bool updateBlink(float dt);
    bool ease(float dt, float& phase);
    void easeTo(float interval, float seconds);

    cocos2d::RefPtr<VisibleTimer> mVisibleTimer;
    Blink mBlink;
};

} // namespace norv
