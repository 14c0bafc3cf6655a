#include "Lib/animation/PlayerEffects.h"

#include "graph/Node.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"

#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int rim = 8; // texels round the picture that blur and coloured fringes reach

} // namespace

// Stands in the picture's place, so that scale and turn apply after the shaders. Hidden outside a player's visit.
class PlayerEffects::Output : public Node {
public:
    Output() { setVisible(false); }
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        sprite->visit(renderer, transform * Mat4::translation(-rim, -rim), flags);
    }
    Sprite* sprite = nullptr; // of the chain's last target
};

PlayerEffects::PlayerEffects(Node* drawnNode) : mDrawnNode(drawnNode) {}
PlayerEffects::~PlayerEffects() = default;

RenderTextureCtrl* PlayerEffects::createChain() {
    if (!mChain) mChain = RenderTextureCtrl::create(1, 1, false); // takes the picture's size when it is drawn
    return mChain;
}

ImageOverlay* PlayerEffects::createImages() {
    if (!mImages) {
        mImages = ImageOverlay::create();
        mDrawnNode->addChild(mImages, 1);
    }
    return mImages;
}

void PlayerEffects::update(float dt) {
    if (mChain) mChain->update(dt);
    if (!mImages) return;
    const Size& size = mDrawnNode->getContentSize();
    mImages->setPosition(size.width / 2, size.height / 2);
    mImages->update(dt);
}

bool PlayerEffects::begin(Renderer* renderer, Node* picture) {
    if (!mChain || mChain->isAtRest() || !picture->isVisible() || !picture->isSeenByCurrentCamera()) return false;

    // Most are plain sprites with one effect that only recolours them, so that a flashing crowd needs no targets.
    auto* sprite = dynamic_cast<Sprite*>(picture);
    Shader* shader = sprite && sprite->getColor() == Color3B::WHITE ? mChain->getOnlyRecolouring() : nullptr;
    mIsDirect = shader != nullptr;
    if (mIsDirect) {
        sprite->setGLProgramState(shader->getGLProgramState(false));
        if (mBlend) sprite->setBlendFunc(*mBlend);
        return true;
    }

    const Size& size = mDrawnNode->getContentSize();
    if (size.width < 1 || size.height < 1) return false;
    mChain->resize(static_cast<int>(std::ceil(size.width)) + 2 * rim,
                   static_cast<int>(std::ceil(size.height)) + 2 * rim);
    mChain->render(renderer, Mat4::IDENTITY, [&] { picture->visit(renderer, Mat4::translation(rim, rim), 0); });
    if (!mChain->hasEffect()) return false; // the graphics card has no target for it
    if (!mOutput) {
        mOutput = RefPtr<Output>::adopt(new Output);
        mDrawnNode->addChild(mOutput);
    }
    mOutput->sprite = mChain->getLastRenderTexture()->getSprite();
    if (mBlend) mOutput->sprite->setBlendFunc(*mBlend);
    mOutput->setVisible(true);
    picture->setVisible(false);
    return true;
}

void PlayerEffects::end(Node* picture) {
    if (mIsDirect) {
        static_cast<Sprite*>(picture)->setGLProgramState(nullptr);
        if (mBlend) static_cast<Sprite*>(picture)->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    } else {
        mOutput->setVisible(false);
        picture->setVisible(true);
    }
}

} // namespace norv
