#pragma once

#include "base/Vec2.h"
#include "Lib/values/Property.h"

namespace norv {

namespace data {
class SceneData;
}

// The pull on the scene's objects and, as acceleration, on the bodies of the physics world.
class SceneGravity : public cocos2d::Ref {
public:
    static constexpr float PHYSICS_SCALE = 48; // scales the physics world's gravity

    static SceneGravity* create(data::SceneData* record);
    ~SceneGravity() override;

    void reset(); // sets the record's gravity, in the physics world too
    // A share of the record's gravity in another direction, for some time. Percent, degrees, 1/300 s.
    void set(float percent, float direction, int duration300, bool unlimited, bool physics);
    void update(float dt);

    const cocos2d::Vec2& getGravity() const { return mGravity; } // units a frame², y upward
    void setGravity(cocos2d::Vec2 gravity);
    cocos2d::Vec2 getDown() const { return mDown; }     // the gravity's direction; zero without gravity
    int getDuration300() const { return mDuration300; } // -1: no timed change
    void setDuration300(int duration300);

    NORV_RETAINED(data::SceneData, SceneData)
    NORV_PROPERTY(float, Rotation, 0)   // the gravity's direction in degrees
    NORV_PROPERTY(float, Elapsed300, 0) // of the time of a timed change

private:
    void apply(cocos2d::Vec2 gravity, bool physics);

    cocos2d::Vec2 mGravity;
    cocos2d::Vec2 mDown;
    int mDuration300 = -1;
};

} // namespace norv
