#pragma once

#include "base/Vec2.h"
#include "Lib/values/Property.h"

namespace norv {

namespace data {
class ObjectCommandSceneShakeData;
}

// Moves the picture of the scene to and fro. Menus stand still, and so do the places of objects and mouse.
class SceneShake : public cocos2d::Ref {
public:
    enum EnumState { still, shaking };

    static SceneShake* create() { return cocos2d::autoreleaseIf(true, new SceneShake); }
    SceneShake();
    ~SceneShake() override;
    void start(data::ObjectCommandSceneShakeData* command); // a running shake starts anew
    void update(float dt);

    NORV_PROPERTY(int, State, still)
    NORV_PROPERTY(cocos2d::Vec2, MoveXY, {}) // how far the picture is moved, y upward

private:
    cocos2d::Vec2 drawOffset();
    double getStrength() const;

    cocos2d::RefPtr<data::ObjectCommandSceneShakeData> mCommand;
    double mElapsed300 = 0;
    double mSinceOffset300 = 0;
    cocos2d::Vec2 mLastOffset, mNextOffset;
    float mSide = -1; // each offset lies opposite to the one before
};

} // namespace norv
