#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "Lib/effects/FilterSource.h"
#include "Lib/values/EventTimer.h"
#include "Lib/values/Property.h"

#include <array>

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
    // changes to the new interval; an interval of 0 ends with the object shown, and so does endBlink. Each source has a
    // blinking of its own, and only one of them is seen (FilterSource.h).
    void startBlink(float interval, float seconds);
    void startBlink(float interval, float seconds, int source);
    void endBlink(float seconds); // of all sources
    void endBlinkOf(int source);  // at once
    bool isBlinking() const;
    void takeOverBlink(const ObjectVisible* other);
    const Blink& getBlink(int highestSource) const; // the one that is seen if sources above this one have none
    void setBlink(const Blink& blink, int source);

    float getHidingSecondsLeft() const; // 0 unless the timer hides it
    bool isHiddenForGood() const;       // by setVisible(false), as a disabled object is
    VisibleTimer* getVisibleTimer();    // made on the first call, because few objects are ever hidden
    void setVisibleTimer(VisibleTimer* timer);

    NORV_PROPERTY(bool, Visible, true)
    NORV_RETAINED(norv::ObjectDamageInvincible, ObjectDamageInvincible)
    NORV_RETAINED(cocos2d::__Array, ObjectInvincibleList) // ObjectInvincible; null without settings

private:
    static bool updateBlink(Blink& blink, float dt);
    static bool ease(Blink& blink, float dt, float& phase);
    static void easeTo(Blink& blink, float interval, float seconds);
    static void end(Blink& blink, float seconds);

    cocos2d::RefPtr<VisibleTimer> mVisibleTimer;
    std::array<Blink, ofHit + 1> mBlinks; // by source
};

} // namespace norv
