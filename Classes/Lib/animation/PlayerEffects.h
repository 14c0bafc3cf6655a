#pragma once

#include "base/Mat4.h"
#include "base/Ref.h"
#include "Lib/geometry/Box.h"
#include "render/Renderer.h"

#include <optional>

namespace cocos2d {
class Node;
} // namespace cocos2d

namespace norv {

class ImageOverlay;
class RenderTextureCtrl;

// The changes to the look of one player: shaders on its picture, and images over its middle.
class PlayerEffects {
public:
    explicit PlayerEffects(cocos2d::Node* drawnNode); // the node holds the picture and is as large
    ~PlayerEffects();
    void update(float dt);

    RenderTextureCtrl* getChain() const { return mChain; } // null until the first shader
    RenderTextureCtrl* createChain();
    void setBlendFunc(const cocos2d::BlendFunc& blend) { mBlend = blend; } // for the picture with its shaders

    ImageOverlay* getImages() const { return mImages; } // null until the first image
    ImageOverlay* createImages();

    // Draws the picture with its shaders. Then the function draws the player with the result in the picture's place.
    // False when the shaders change nothing.
    template<class Visit>
    bool visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& playerTransform, cocos2d::Node* picture, Visit visit) {
        if (!begin(renderer, playerTransform, picture)) return false;
        visit();
        end(picture);
        return true;
    }

private:
    class Output;
    bool begin(cocos2d::Renderer* renderer, const cocos2d::Mat4& playerTransform, cocos2d::Node* picture);
    Box findArea(const cocos2d::Mat4& playerTransform, cocos2d::Node* picture) const;
    void end(cocos2d::Node* picture);

    cocos2d::Node* const mDrawnNode;
    cocos2d::RefPtr<RenderTextureCtrl> mChain;
    cocos2d::RefPtr<Output> mOutput;
    cocos2d::RefPtr<ImageOverlay> mImages;
    std::optional<cocos2d::BlendFunc> mBlend;
    Box mArea{0, 0, 0, 0};  // the area that the targets show, in the drawn node's space
    bool mIsDirect = false; // the picture itself is drawn with the shader's program
};

} // namespace norv
