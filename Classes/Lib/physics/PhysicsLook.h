#pragma once

#include "graph/Node.h"

namespace cocos2d {
class DrawNode;
class Texture2D;
} // namespace cocos2d

namespace norv {

namespace data {
class PhysicsBaseData;
}

// The picture of a physics part, about its centre: its shape filled with a colour, and an image on it. Ropes, springs,
// pins and axes without colour and image have a picture of their own.
class PhysicsLook : public cocos2d::Node {
public:
    enum Outline { disk, rectangle };
    enum Placement { centred = 0, stretched = 1, repeated = 2 };

    // The file may be null. Its picture is repeated along a part that is longer than high.
    static PhysicsLook* create(const data::PhysicsBaseData* record, Outline outline, cocos2d::Size size,
                               const char* file = nullptr);
    ~PhysicsLook() override;
    PhysicsLook* createCopy() const;
    void setSize(cocos2d::Size size); // a spring calls it in every frame
    void draw(cocos2d::Renderer* renderer, const cocos2d::Mat4& transform, uint32_t flags) override;

private:
    void fill(Outline outline, const cocos2d::Color4F& color);
    void usePictureOfItsOwn(const char* file, Outline outline);

    const data::PhysicsBaseData* mRecord = nullptr; // the project has it
    Outline mOutline = rectangle;
    const char* mFile = nullptr;
    cocos2d::RefPtr<cocos2d::DrawNode> mFilling; // one unit wide and high, scaled to the size; null: no colour
    cocos2d::RefPtr<cocos2d::Texture2D> mImage;  // null: no image
    int mPlacement = centred;
    bool mFitsHeight = false; // the image is scaled to the part's height
    float mImageScale = 1;
    cocos2d::Vec2 mImageOffset; // y upward
    cocos2d::Size mSize;
};

} // namespace norv
