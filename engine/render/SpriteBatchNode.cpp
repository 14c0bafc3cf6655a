#include "render/SpriteBatchNode.h"

#include "base/Director.h"
#include "render/Graphics.h"
#include "render/Sprite.h"
#include "render/TextureCache.h"

#include <algorithm>

namespace cocos2d {

namespace {

// The number of quads that are drawn or left out together. The tiles of a map come column by column, so a run is a few
// columns. Shorter runs mean more draw calls, longer ones more quads outside the view.
constexpr int runLength = 256;

} // namespace

SpriteBatchNode* SpriteBatchNode::create(const std::string& path, int capacity) {
    auto* batch = new SpriteBatchNode;
    return autoreleaseIf(batch->initWithFile(path, capacity), batch);
}

SpriteBatchNode* SpriteBatchNode::createWithTexture(Texture2D* texture, int capacity) {
    auto* batch = new SpriteBatchNode;
    return autoreleaseIf(batch->initWithTexture(texture, capacity), batch);
}

bool SpriteBatchNode::initWithFile(const std::string& path, int capacity) {
    return initWithTexture(Director::getInstance()->getTextureCache()->addImage(path), capacity);
}

bool SpriteBatchNode::initWithTexture(Texture2D* texture, int capacity) {
    if (!texture || !Node::init()) return false;
    mTexture = texture;
    mChildren.reserve(static_cast<size_t>(std::max(0, capacity)));
    return true;
}

SpriteBatchNode::~SpriteBatchNode() {
    dissolve();
    if (mBuffer) GL::deleteBuffer(mBuffer);
}

void SpriteBatchNode::setTexture(Texture2D* texture) {
    const bool sameSize = mTexture && texture && mTexture->getPixelsWide() == texture->getPixelsWide() &&
                          mTexture->getPixelsHigh() == texture->getPixelsHigh() &&
                          mTexture->isTarget() == texture->isTarget();
    mTexture = texture;
    if (sameSize) return;
    for (Sprite* sprite : mSprites) sprite->updateTexels();
}

void SpriteBatchNode::removeChild(Node* child, bool cleanup) {
    std::erase_if(mPhysicsChildren, [=](const RefPtr<Node>& node) { return node == child; });
    Node::removeChild(child, cleanup);
}

void SpriteBatchNode::removeAllChildrenWithCleanup(bool cleanup) {
    mPhysicsChildren.clear();
    Node::removeAllChildrenWithCleanup(cleanup);
}

// --- the drawing order ---

void SpriteBatchNode::childrenChanged() {
    Node::childrenChanged();
    dissolve();
}

void SpriteBatchNode::dissolve() {
    for (Sprite* sprite : mSprites) sprite->mBatch = nullptr;
    mSprites.clear();
    mHasOrder = false;
}

void SpriteBatchNode::makeOrder() {
    sortAllChildren();
    collect(this);
    mHasOrder = true;
    mVertices.resize(mSprites.size() * 4);
    mRuns.resize((mSprites.size() + runLength - 1) / runLength);
    mMarked.assign(mSprites.size(), true);
    mFirstMarked = 0;
    mLastMarked = static_cast<int>(mSprites.size()) - 1;
    for (Sprite* sprite : mSprites) {
        sprite->mBatch = this;
        sprite->updateTexels(); // the texel edges depend on the batch's texture
    }
}

void SpriteBatchNode::collect(Node* parent) {
    for (const RefPtr<Node>& child : parent->getChildren()) {
        auto* sprite = dynamic_cast<Sprite*>(child.get());
        if (!sprite) continue;
        sprite->mPlaceInBatch = static_cast<int>(mSprites.size());
        mSprites.push_back(sprite);
        sprite->sortAllChildren();
        collect(sprite);
    }
}

// --- quads ---

void SpriteBatchNode::markSprite(const Sprite* sprite) {
    const int place = sprite->mPlaceInBatch;
    mMarked[place] = true;
    mFirstMarked = mFirstMarked <= mLastMarked ? std::min(mFirstMarked, place) : place;
    mLastMarked = std::max(mLastMarked, place);
    for (const RefPtr<Node>& child : sprite->getChildren()) {
        if (const auto* below = dynamic_cast<const Sprite*>(child.get())) markSprite(below);
    }
}

void SpriteBatchNode::writeQuad(int place) {
    const Sprite* sprite = mSprites[place];
    bool visible = sprite->Node::isVisible();
    float opacity = sprite->Node::getOpacity();
    Mat4 transform = sprite->getNodeToParentTransform();
    for (const Node* above = sprite->getParent(); above != this; above = above->getParent()) {
        transform = above->getNodeToParentTransform() * transform;
        visible = visible && above->Node::isVisible();
        if (above->isCascadeOpacityEnabled()) opacity *= above->Node::getOpacity() / 255.0f;
    }
    Vertex corners[4];
    sprite->getCorners(transform, static_cast<uint8_t>(opacity), corners);
    if (!visible) std::fill(corners + 1, corners + 4, corners[0]); // a hidden sprite becomes a quad without area
    std::copy(corners, corners + 4, mVertices.begin() + place * 4);
}

void SpriteBatchNode::upload() {
    mUploadedQuads = 0;
    if (mLastMarked < mFirstMarked) return;
    for (int run = mFirstMarked / runLength; run <= mLastMarked / runLength; ++run) {
        const int end = std::min((run + 1) * runLength, static_cast<int>(mSprites.size()));
        bool changed = false;
        for (int place = run * runLength; place < end; ++place) {
            if (!mMarked[place]) continue;
            mMarked[place] = false;
            writeQuad(place);
            changed = true;
        }
        if (changed) mRuns[run] = getBounds(run * runLength, end);
    }
    if (!mBuffer) mBuffer = GL::createBuffer();
    const size_t count = static_cast<size_t>(mLastMarked - mFirstMarked) + 1;
    const size_t quadSize = 4 * sizeof(Vertex);
    if (count == mSprites.size()) {
        GL::fillBuffer(mBuffer, mVertices.data(), count * quadSize);
    } else {
        GL::updateBuffer(mBuffer, mFirstMarked * quadSize, &mVertices[mFirstMarked * 4], count * quadSize);
    }
    mUploadedQuads = static_cast<int>(count);
    mFirstMarked = 0;
    mLastMarked = -1;
}

Rect SpriteBatchNode::getBounds(int firstQuad, int endQuad) const {
    const Vertex& start = mVertices[firstQuad * 4];
    float minX = start.x, minY = start.y, maxX = start.x, maxY = start.y;
    for (int i = firstQuad * 4; i < endQuad * 4; ++i) {
        minX = std::min(minX, mVertices[i].x);
        minY = std::min(minY, mVertices[i].y);
        maxX = std::max(maxX, mVertices[i].x);
        maxY = std::max(maxY, mVertices[i].y);
    }
    return {minX, minY, maxX - minX, maxY - minY};
}

// --- drawing ---

void SpriteBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!Node::isVisible() || !isSeenByCurrentCamera()) return;
    draw(renderer, parentTransform * getNodeToParentTransform(), parentFlags);
}

void SpriteBatchNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!mTexture) return;
    if (!mHasOrder) makeOrder();
    upload();
    mVisibleRanges.clear();
    for (size_t run = 0; run < mRuns.size(); ++run) {
        if (!renderer->meetsTarget(transform, mRuns[run])) continue;
        const int first = static_cast<int>(run) * runLength;
        const int count = std::min(runLength, static_cast<int>(mSprites.size()) - first);
        if (!mVisibleRanges.empty() && mVisibleRanges.back().first + mVisibleRanges.back().count == first) {
            mVisibleRanges.back().count += count;
        } else {
            mVisibleRanges.push_back({first, count});
        }
    }
    if (mVisibleRanges.empty()) return;
    renderer->addBatch(getGlobalZOrder(), {nullptr, mTexture, mBlend}, this, mBuffer, mVisibleRanges, transform,
                       getDisplayedOpacity() / 255.0f);
}

} // namespace cocos2d
