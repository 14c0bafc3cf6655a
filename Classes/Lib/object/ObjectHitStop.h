#pragma once

#include "Lib/values/Property.h"

namespace norv {

// The part of Object that slows it down for a moment when it hits or is hit.
class ObjectHitStop {
public:
    // False for an object that is already in a hit stop, which it keeps.
    bool beginHitStop(float speed, float seconds, bool withParents, bool withChildren) {
        if (mDioExecuting) return false;
        mDioExecuting = true;
        mDioGameSpeed = speed;
        mDioFrame = 0;
        mDioEffectDuration = seconds;
        mDioParent = withParents;
        mDioChild = withChildren;
        return true;
    }
    void takeOverHitStop(const ObjectHitStop* other) { *this = *other; }

protected:
    // Returns the share of this frame's time that the hit stop leaves to the object.
    float passHitStop(float dt) {
        const float speed = mDioGameSpeed;
        if (mDioFrame > mDioEffectDuration) {
            *this = {};
        } else {
            mDioFrame += dt;
        }
        return speed;
    }

    NORV_PROPERTY(bool, DioExecuting, false)
    NORV_PROPERTY(float, DioGameSpeed, 0) // 1: full speed
    NORV_PROPERTY(float, DioFrame, 0)     // seconds since it began
    NORV_PROPERTY(float, DioEffectDuration, 0)
    NORV_PROPERTY(bool, DioParent, false) // its parents are in it, too
    NORV_PROPERTY(bool, DioChild, false)  // its children are in it, too, and those that it makes meanwhile
};

} // namespace norv
