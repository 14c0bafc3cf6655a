#pragma once

#include "base/Mat4.h"
#include "Lib/values/Property.h"

namespace cocos2d {
class __Array;
class Renderer;
} // namespace cocos2d

namespace norv {

class Object;

// Fading copies that an object leaves behind while its switch for them is on. The definition limits their number; a
// further copy replaces the oldest. A copy shows the object's picture, another animation, an effect or particles.
class ObjectAfterImage : public cocos2d::Ref {
public:
    class AfterImage;

    static ObjectAfterImage* create(Object* object);
    ~ObjectAfterImage() override;
    void update(float dt);
    void stop(); // emits no more particles
    void drawAfterimage(cocos2d::Renderer* renderer, const cocos2d::Mat4& transform);

    NORV_RETAINED(cocos2d::__Array, AfterImageList) // AfterImage, the oldest first

private:
    explicit ObjectAfterImage(Object* object);
    float getInterval() const;
    void capture();

    Object* const mObject; // its owner
    float mTicksLeft = 0;  // until the next copy
};

} // namespace norv
