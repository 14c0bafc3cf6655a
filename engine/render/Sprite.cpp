#include "render/Sprite.h"

#include "base/Director.h"
#include "render/GLProgram.h"
#include "render/GLProgramState.h"
#include "render/SpriteBatchNode.h"
#include "render/Texture2D.h"
#include "render/TextureCache.h"

#include <utility>

namespace cocos2d {

Sprite* Sprite::create() {
    auto* sprite = new Sprite;
    return autoreleaseIf(sprite->init(), sprite);
}

Sprite* Sprite::create(const std::string& path) {
    auto* sprite = new Sprite;
    return autoreleaseIf(sprite->initWithFile(path), sprite);
}

Sprite* Sprite::create(const std::string& path, const Rect& rect) {
    auto* sprite = new Sprite;
    return autoreleaseIf(sprite->initWithFile(path, rect), sprite);
}

Sprite* Sprite::createWithTexture(Texture2D* texture) {
    auto* sprite = new Sprite;
    return autoreleaseIf(sprite->initWithTexture(texture), sprite);
}

Sprite* Sprite::createWithTexture(Texture2D* texture, const Rect& rect) {
    auto* sprite = new Sprite;
    return autoreleaseIf(sprite->initWithTexture(texture, rect), sprite);
}

Sprite::Sprite() { setAnchorPoint({0.5f, 0.5f}); }

Sprite::~Sprite() {
    if (mBatch) mBatch->dissolve();
}

bool Sprite::init() { return Node::init(); }

bool Sprite::initWithFile(const std::string& path) {
    return initWithTexture(Director::getInstance()->getTextureCache()->addImage(path));
}

bool Sprite::initWithFile(const std::string& path, const Rect& rect) {
    return initWithTexture(Director::getInstance()->getTextureCache()->addImage(path), rect);
}

bool Sprite::initWithTexture(Texture2D* texture) {
    if (!texture) return false;
    const auto width = static_cast<float>(texture->getPixelsWide());
    const auto height = static_cast<float>(texture->getPixelsHigh());
    return initWithTexture(texture, {0, 0, width, height});
}

bool Sprite::initWithTexture(Texture2D* texture, const Rect& rect) {
    if (!texture || !Node::init()) return false;
    mTexture = texture;
    setTextureRect(rect);
    return true;
}

void Sprite::setTexture(Texture2D* texture) {
    if (texture && !mTexture && mTextureRect == Rect::ZERO) {
        initWithTexture(texture);
        return;
    }
    mTexture = texture;
    updateTexels();
}

Texture2D* Sprite::getTexture() const { return mBatch ? mBatch->getTexture() : mTexture.get(); }

void Sprite::setTextureRect(const Rect& rect) {
    mTextureRect = rect;
    setContentSize(rect.size);
    updateTexels();
}

void Sprite::setFlippedX(bool flipped) {
    if (mFlippedX == flipped) return;
    mFlippedX = flipped;
    updateTexels();
}

void Sprite::setFlippedY(bool flipped) {
    if (mFlippedY == flipped) return;
    mFlippedY = flipped;
    updateTexels();
}

void Sprite::updateTexels() {
    const Texture2D* texture = getTexture();
    if (!texture) return;
    const auto width = static_cast<float>(texture->getPixelsWide());
    const auto height = static_cast<float>(texture->getPixelsHigh());
    // Texels; without it, turned tiles would show neighbouring tiles along their edges.
    const float inset = mBatch ? 0.004f : 0;
    mLeft = (mTextureRect.getMinX() + inset) / width;
    mRight = (mTextureRect.getMaxX() - inset) / width;
    mTop = (mTextureRect.getMinY() + inset) / height;
    mBottom = (mTextureRect.getMaxY() - inset) / height;
    if (texture->isTarget()) { // the lowest row of a target comes first
        mTop = 1 - mTop;
        mBottom = 1 - mBottom;
    }
    if (mFlippedX) std::swap(mLeft, mRight);
    if (mFlippedY) std::swap(mTop, mBottom);
    if (mBatch) mBatch->markSprite(this);
}

void Sprite::setGLProgramState(GLProgramState* state) { mProgramState = state; }

GLProgram* Sprite::getGLProgram() const {
    return mProgramState ? mProgramState->getGLProgram() : Director::getInstance()->getRenderer()->getDefaultProgram();
}

// --- changes that a batch has to know ---

void Sprite::setVisible(bool visible) {
    Node::setVisible(visible);
    if (mBatch) mBatch->markSprite(this);
}

void Sprite::setColor(const Color3B& color) {
    Node::setColor(color);
    if (mBatch) mBatch->markSprite(this);
}

void Sprite::updateDisplayedOpacity() {
    Node::updateDisplayedOpacity();
    if (mBatch) mBatch->markSprite(this);
}

void Sprite::transformChanged() {
    Node::transformChanged();
    if (mBatch) mBatch->markSprite(this);
}

void Sprite::childrenChanged() {
    Node::childrenChanged();
    if (mBatch) mBatch->dissolve();
}

// --- drawing ---

void Sprite::getCorners(const Mat4& transform, uint8_t opacity, Vertex (&corners)[4]) const {
    const float* m = transform.m;
    const Size& size = Node::getContentSize();
    const Vec2 origin(m[12], m[13]);
    const Vec2 right(m[0] * size.width, m[1] * size.width);
    const Vec2 up(m[4] * size.height, m[5] * size.height);
    const Color4B color(Node::getColor(), opacity);
    corners[0] = {origin.x + up.x, origin.y + up.y, mLeft, mTop, color};
    corners[1] = {origin.x, origin.y, mLeft, mBottom, color};
    corners[2] = {origin.x + right.x + up.x, origin.y + right.y + up.y, mRight, mTop, color};
    corners[3] = {origin.x + right.x, origin.y + right.y, mRight, mBottom, color};
}

void Sprite::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!mTexture) return;
    Vertex corners[4];
    getCorners(transform, getDisplayedOpacity(), corners);
    renderer->addQuad(getGlobalZOrder(), {mProgramState, mTexture, mBlend}, corners);
}

} // namespace cocos2d
