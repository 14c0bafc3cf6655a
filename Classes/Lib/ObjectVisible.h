#pragma once

#include "base/Containers.h"
#include "Lib/EventTimer.h"
#include "Lib/Property.h"

namespace norv {

class Object;
class ObjectDamageInvincible;

// Whether an object is seen: what its timer, a free blinking, the blinking after damage and that of its invincible
// settings say together. It also knows whether the object can be hurt.
class ObjectVisible : public cocos2d::Ref {
public:
    // Shows or hides for a time; a run without length does so for good.
    class VisibleTimer : public EventTimer {
    public:
        static VisibleTimer* create();
        bool init() override;
        void onEnd() override; // also of a run without length
        NORV_PROPERTY(bool, Value, true)
        NORV_PROPERTY(bool, RestoreValue, true) // the value after the end
    };

    static ObjectVisible* create(bool visible, Object* owner);
    ObjectVisible();
    ~ObjectVisible() override;
    virtual bool init(bool visible, Object* owner);
    void start(bool visible, float seconds);
    void update(float dt);
    void end();
    bool isInvincible() const;
    bool isWallAreaAttackWhenInvincible() const;

    void startBlink(float interval, float seconds);
    void endBlink(float seconds);
    bool isBlinking() const { return mBlinking; }
    void takeOverBlink(const ObjectVisible* other);

    NORV_PROPERTY(bool, Visible, true)
    NORV_RETAINED(norv::ObjectVisible::VisibleTimer, VisibleTimer)
    NORV_RETAINED(norv::ObjectDamageInvincible, ObjectDamageInvincible)
    NORV_RETAINED(cocos2d::__Array, ObjectInvincibleList) // ObjectInvincible

private:
    bool mBlinking = false;
};

} // namespace norv
