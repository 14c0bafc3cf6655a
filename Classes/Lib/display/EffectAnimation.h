#pragma once

#include "base/Color.h"
#include "graph/Node.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace norv {

class Player;
class SceneLayer;

namespace data {
class AnimationData;
}

// An effect's animation, played once or for ever: at a place of a scene layer, or following an object, before or behind
// it. The effect manager updates it and takes it away when it is over.
class EffectAnimation : public cocos2d::Node {
public:
    static constexpr int centre = -1; // in place of a connection point

    // Null when the animation is none of an effect. Offsets and places have y downward. Forced to the back, it stands
    // behind the object at a place of the scene, which its offset then is.
    static EffectAnimation* create(Object* target, data::AnimationData* animation, cocos2d::Vec2 offset,
                                   int connectionId, int duration300, bool forceBack);
    static EffectAnimation* create(SceneLayer* layer, data::AnimationData* animation, cocos2d::Vec2 place,
                                   int duration300);
    ~EffectAnimation() override;
    void update(float dt) override;
    void updatePosition();

    void stopEffect() { mStopped = true; } // at the last frame of its motion
    void deleteEffect();                   // at the manager's next update
    void detach();                         // from its object: it plays on where it is

    // The product of both is seen. The main one is that of its layer.
    float getAlpha() const { return mAlpha * mMainAlpha; }
    void setAlpha(float alpha);
    void setMainAlpha(float alpha);
    void setFillColor(cocos2d::Color4B color);

    Object* getTargetObject() const { return mTargetObject.get(); } // null when it follows none
    SceneLayer* getSceneLayer() const;                              // null when it has gone
    data::AnimationData* getAnimation() const;
    bool isEndless() const; // only its object's end or a command ends it

    NORV_RETAINED(norv::Player, Player)
    NORV_PROPERTY(cocos2d::Vec2, Offset, {})
    NORV_PROPERTY(int, TargetObjectConnectId, centre)
    NORV_PROPERTY(double, Duration300, -1) // left of it; negative: until the animation has finished
    NORV_PROPERTY(int, LayerId, -1)
    NORV_PROPERTY(bool, ForceBack, false)
    NORV_PROPERTY(bool, Stopped, false)
    NORV_PROPERTY(bool, Deletable, false)

private:
    EffectAnimation();
    bool init(data::AnimationData* animation, SceneLayer* layer);
    void updateBackside();
    void applyAlpha();

    ObjectRef mTargetObject;
    bool mIsMenu = false;
    bool mIsBehind = false;
    float mAlpha = 1;
    float mMainAlpha = 1;
};

} // namespace norv
