#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "Lib/values/EventTimer.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;
class ObjectDamageInvincible;

// Whether an object is seen: what its timer, a free blinking, the blinking after damage and that of its invincible
// setting say together. None of them shows what another hides. It also knows whether the object can be hurt.
class ObjectVisible : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    // Shows or hides for a time; a run without length does so for good.
    class VisibleTimer : public EventTimer {
    public:
        static VisibleTimer* create();
        bool init() override;
        void end() override;
        NORV_PROPERTY(bool, Value, true)
        NORV_PROPERTY(bool, RestoreValue, true) // the value after the end

    private:
        void onEnd() override { mValue = mRestoreValue; } // of a run without length
    };

    static ObjectVisible* create(bool visible, Object* owner);
    ObjectVisible();
    ~ObjectVisible() override;
    virtual bool init(bool visible, Object* owner);
    void start(bool visible, float seconds);
    void update(float dt);
    void end();
    void leaveScene();  // what is heard ends; switches that another object may take over stay
    bool rests() const; // nothing hides or protects the object, and update() has nothing to do until it is woken
    bool isInvincible() const;
    bool canBeHurt() const; // also when its time begins anew
    bool isWallAreaAttackWhenInvincible() const;

    struct Blink {
        bool runs = false;
        bool shows = true;
        bool isHeld = false; // shown all the time
        float interval = 1;  // seconds, as all the following
        float phase = 0;
        float targetInterval = 1;
        float easeSeconds = -1; // to the target interval; not above 0: it doesn't ease
        float easeElapsed = 0;
        bool endsAfterEase = false;
        bool holdsAfterEase = false;
    };

    // The free blinking: hidden for one interval, shown for the next. With seconds it eases to the new interval, with
    // an interval of 0 to being shown; so does endBlink.
    void startBlink(float interval, float seconds);
    void endBlink(float seconds);
    bool isBlinking() const { return mBlink.runs; }
    void takeOverBlink(const ObjectVisible* other);
    const Blink& getBlink() const { return mBlink; }
    void setBlink(const Blink& blink);

    float getHidingSecondsLeft() const; // of a run that hides it
    VisibleTimer* getVisibleTimer();    // made when somebody first asks: few objects are ever hidden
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
