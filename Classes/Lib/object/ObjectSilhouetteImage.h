#pragma once

#include "base/Mat4.h"
#include "base/Ref.h"
#include "render/Renderer.h"

namespace norv {

class Object;
class Player;

// The silhouette of an object in one colour, drawn where the object is hidden. A second animation player shows it.
class ObjectSilhouetteImage : public cocos2d::Ref {
public:
    static ObjectSilhouetteImage* create(Object* object);
    ~ObjectSilhouetteImage() override;
    void update(float dt); // copies the object's present picture
    void updateShader();
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& transform);
    void setVisible(bool visible);

private:
    explicit ObjectSilhouetteImage(Object* object);

    Object* const mObject;           // its owner
    cocos2d::RefPtr<Player> mPlayer; // a hidden child of the object; null without animation
    cocos2d::CustomCommand mBefore, mAfter;
};

} // namespace norv
