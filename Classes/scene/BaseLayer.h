#pragma once

#include "graph/Layer.h"
#include "Lib/values/Property.h"
#include "manager/input/InputEventListener.h"

namespace norv {

class Scene;
class TimerFlip;
class TimerFloat;
class TimerVec2;

// A layer that can be turned, flipped and scaled over a time, and that takes running scenes as children. The node tree
// doesn't draw a scene; being a child, it gets its cameras, its share of the physics world and its screen effects.
class BaseLayer : public cocos2d::Layer, protected InputEventListener {
public:
    void update(float dt) override; // moves the timed values on and applies them
    void reset();                   // puts all values at rest, whatever was going on

    // Each value goes from the present one to the new one. The anchor is the pivot and is taken at once.
    using Layer::setRotation;
    void setRotation(float degrees, cocos2d::Vec2 anchor, float seconds);
    void setFlipX(bool flip, cocos2d::Vec2 anchor, float seconds);
    void setFlipY(bool flip, cocos2d::Vec2 anchor, float seconds);
    bool getFlipX() const;
    bool getFlipY() const;
    using Layer::setScale;
    cocos2d::Vec2 setScale(cocos2d::Vec2 scale, float seconds); // the present value, as the next one
    cocos2d::Vec2 getScale();
    using Layer::setAnchorPoint;
    cocos2d::Vec2 setAnchorPoint(cocos2d::Vec2 anchor, float seconds);

    using Layer::addChild;
    void addChild(cocos2d::Node* child, int localZOrder, int tag) override;
    void addChild(cocos2d::Node* child, int localZOrder, const std::string& name) override;
    void removeChild(cocos2d::Node* child, bool cleanup = true) override;
    void attachScene(Scene* scene);
    void detachScene(Scene* scene);

    NORV_RETAINED(cocos2d::Ref, Args) // for derived layers
    NORV_RETAINED(TimerFloat, TimerRotation)
    NORV_RETAINED(TimerFlip, TimerFlipX)
    NORV_RETAINED(TimerFlip, TimerFlipY)
    NORV_RETAINED(TimerVec2, TimerScale)
    NORV_RETAINED(TimerVec2, TimerAnchorPoint)

protected:
    BaseLayer();
    ~BaseLayer() override;
};

} // namespace norv
