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

// An effect's animation, played once or for ever. It plays at a place of a scene layer, or follows an object, before or
// behind that object. The effect manager updates it and removes it when it is over.
class EffectAnimation : public cocos2d::Node {
public:
    static constexpr int centre = -1; // in place of a connection point

    // Null when the animation is no effect's. Offsets and places have y downward. An effect that is forced to the back
    // stands behind the object at a place of the scene, given by the offset.
    static EffectAnimation* create(Object* target, data::AnimationData* animation, cocos2d::Vec2 offset,
                                   int connectionId, int duration300, bool forceBack);
    static EffectAnimation* create(SceneLayer* layer, data::AnimationData* animation, cocos2d::Vec2 place,
                                   int duration300);
    ~EffectAnimation() override;
    void update(float dt) override;
    void updatePosition();

    void stopEffect() { mStopped = true; } // at the last frame of the effect's motion
    void deleteEffect();                   // takes effect at the manager's next update
    void detach();                         // from the object: the effect plays on where it is

    // The product of both values is seen. The main alpha is that of the layer.
    float getAlpha() const { return mAlpha * mMainAlpha; }
    void setAlpha(float alpha);
    void setMainAlpha(float alpha);
    void setFillColor(cocos2d::Color4B color);

    Object* getTargetObject() const { return mTargetObject.get(); } // null when the effect follows no object
    SceneLayer* getSceneLayer() const;                              // null when the layer has gone
    data::AnimationData* getAnimation() const;
    bool isEndless() const; // only the end of its object or a command ends the effect

    NORV_RETAINED(norv::Player, Player)
    NORV_PROPERTY(cocos2d::Vec2, Offset, {})
    NORV_PROPERTY(int, TargetObjectConnectId, centre)
    NORV_PROPERTY(double, Duration300, -1) // time left; negative: until the animation has finished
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
