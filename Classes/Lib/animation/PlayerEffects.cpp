#include "Lib/animation/PlayerEffects.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "external/spriteanimation/SSPlayerControl.h"
#include "graph/Node.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "render/GLProgramState.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int rim = 8; // texels round the picture that blur and coloured fringes reach

} // namespace

// Stands in the picture's place, so that scale and turn apply after the shaders. It is hidden outside a player's visit.
class PlayerEffects::Output : public Node {
public:
    Output() { setVisible(false); }
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        sprite->visit(renderer, transform * Mat4::translation(corner.x, corner.y), flags);
    }
    Vec2 corner;
    Sprite* sprite = nullptr; // shows the chain's last target
};

PlayerEffects::PlayerEffects(Node* drawnNode) : mDrawnNode(drawnNode) {}
PlayerEffects::~PlayerEffects() = default;

RenderTextureCtrl* PlayerEffects::createChain() {
    if (!mChain) mChain = RenderTextureCtrl::create(1, 1, false); // the chain takes the picture's size when it is drawn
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

// The area that the targets have to show, in the drawn node's space. Limbs and particles of a sprite animation may
// reach beyond its picture; the area holds as much of them as is in view. It grows in large steps and stays as long as
// it serves, since new targets cost time.
Box PlayerEffects::findArea(const Mat4& playerTransform, Node* picture) const {
    const Size& size = mDrawnNode->getContentSize();
    const Box own(0, 0, std::ceil(size.width), std::ceil(size.height));
    const auto* animation = dynamic_cast<ss::SSPlayerControl*>(picture);
    if (!animation) return own;

    const Size screen = data::project()->getScreenSize();
    const Mat4 fromView = (playerTransform * mDrawnNode->getNodeToParentTransform()).getInversed();
    Box view(Rect(fromView.transformPoint({0, 0}), {}));
    for (const Vec2 corner : {Vec2(screen.width, 0), Vec2(0, screen.height), Vec2(screen.width, screen.height)}) {
        view = view.merged(Box(Rect(fromView.transformPoint(corner), {})));
    }
    const Box drawn(animation->getDrawnArea());
    const auto beyond = [](float drawn, float view, float most) { // most: a picture seen from afar needs no huge target
        constexpr float step = 64;
        return std::ceil(std::min(std::max(0.0f, std::min(view, drawn)), most) / step) * step; // 0 for not-a-number
    };
    const Box area(own.left - beyond(own.left - drawn.left, own.left - view.left, screen.width),
                   own.bottom - beyond(own.bottom - drawn.bottom, own.bottom - view.bottom, screen.height),
                   own.right + beyond(drawn.right - own.right, view.right - own.right, screen.width),
                   own.top + beyond(drawn.top - own.top, view.top - own.top, screen.height));
    const bool serves =
        mArea.merged(area) == mArea && mArea.width() * mArea.height() <= 4 * area.width() * area.height();
    return serves ? mArea : area;
}

bool PlayerEffects::begin(Renderer* renderer, const Mat4& playerTransform, Node* picture) {
    if (!mChain || mChain->isAtRest() || !picture->isVisible() || !picture->isSeenByCurrentCamera()) return false;

    // Most pictures are plain sprites with one effect that only recolours them. These need no targets, so that a
    // flashing crowd costs little.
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
    mArea = findArea(playerTransform, picture);
    const Vec2 corner = mArea.origin() - Vec2(rim, rim);
    mChain->resize(static_cast<int>(mArea.width()) + 2 * rim, static_cast<int>(mArea.height()) + 2 * rim);
    if (Shader* mosaic = mChain->getShader(Shader::Mosaic)) {
        mosaic->getGLProgramState()->setUniformVec2("start", -corner);
        mosaic->getGLProgramState()->setUniformFloat("rim", rim);
    }
    mChain->render(renderer, Mat4::IDENTITY,
                   [&] { picture->visit(renderer, Mat4::translation(-corner.x, -corner.y), 0); });
    if (!mChain->hasEffect()) return false; // the graphics card has no target of that size
    if (!mOutput) {
        mOutput = RefPtr<Output>::adopt(new Output);
        mDrawnNode->addChild(mOutput);
    }
    mOutput->corner = corner;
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
