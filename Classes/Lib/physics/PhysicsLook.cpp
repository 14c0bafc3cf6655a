#include "Lib/physics/PhysicsLook.h"

#include "base/Director.h"
#include "data/PhysicsPartData.h"
#include "files/FileUtils.h"
#include "Lib/effects/TextureFile.h"
#include "render/DrawNode.h"
#include "render/Renderer.h"
#include "render/TextureCache.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int diskCorners = 32;
constexpr float mostRepeats = 256; // each way; or a scale near 0 would draw for ever
const Color4F plainColor(0.55f, 0.45f, 0.35f, 1);

} // namespace

PhysicsLook* PhysicsLook::create(const data::PhysicsBaseData* record, Outline outline, Size size, const char* file) {
    auto* look = new PhysicsLook;
    autoreleaseIf(true, look);
    look->mRecord = record;
    look->mOutline = outline;
    look->mFile = file;
    look->setCascadeOpacityEnabled(true);
    look->setVisible(!record->getInvisible());
    const auto share = [](int value) { return static_cast<float>(std::clamp(value, 0, 255)) / 255; };
    if (record->getColoring()) {
        look->fill(outline, {share(record->getColorR()), share(record->getColorG()), share(record->getColorB()),
                             share(record->getColorA())});
    }
    look->mImage = getImageTexture(record->getImageId());
    look->mPlacement = record->getPlacementType();
    look->mImageOffset = {static_cast<float>(record->getPlacementX()), static_cast<float>(-record->getPlacementY())};
    // Percent, like all scaling in documents. A value below 10 can only be meant as a factor.
    const double scaling = record->getScaling();
    look->mImageScale = static_cast<float>(scaling < 10 ? scaling : scaling / 100);
    if (file && !record->getColoring() && !look->mImage) look->usePictureOfItsOwn(file, outline);
    look->setSize(size);
    return look;
}

PhysicsLook::~PhysicsLook() = default;

PhysicsLook* PhysicsLook::createCopy() const {
    PhysicsLook* copy = create(mRecord, mOutline, mSize, mFile);
    copy->setVisible(isVisible());
    return copy;
}

void PhysicsLook::fill(Outline outline, const Color4F& color) {
    mFilling = DrawNode::create();
    if (outline == rectangle) {
        mFilling->drawSolidRect({-0.5f, -0.5f}, {0.5f, 0.5f}, color);
    } else {
        Vec2 corners[diskCorners];
        for (int i = 0; i < diskCorners; ++i) {
            corners[i] = Vec2::forAngle(static_cast<float>(i) * 2 * std::numbers::pi_v<float> / diskCorners) * 0.5f;
        }
        mFilling->drawPolygon(corners, diskCorners, color, 0, color);
    }
    addChild(mFilling, -1);
}

void PhysicsLook::usePictureOfItsOwn(const char* file, Outline outline) {
    if (FileUtils::getInstance()->isFileExist(file)) {
        mImage = Director::getInstance()->getTextureCache()->addImage(file);
    }
    if (!mImage) return fill(outline, plainColor);
    mPlacement = outline == rectangle ? repeated : stretched;
    mFitsHeight = mPlacement == repeated;
    mImageScale = 1;
    mImageOffset = {};
}

void PhysicsLook::setSize(Size size) {
    mSize = size;
    if (mFilling) mFilling->setScale(size.width, size.height);
}

// Draws every cell of the image that lies on the part. Only repeated cells are cut at its edges.
void PhysicsLook::draw(Renderer* renderer, const Mat4& transform, uint32_t) {
    if (!mImage || mImage->getContentSize().width <= 0 || mImage->getContentSize().height <= 0) return;
    const float scale = mFitsHeight ? mSize.height / mImage->getContentSize().height : mImageScale;
    Size cell = (mPlacement == stretched ? mSize : mImage->getContentSize()) * scale;
    if (!(cell.width > 0 && cell.height > 0)) return;
    const float left = -mSize.width / 2, top = mSize.height / 2;
    const Color4B color(255, 255, 255, getDisplayedOpacity());
    const auto drawCell = [&](float x, float y, Rect part) { // the cell's upper left corner; its part in shares
        const auto corner = [&](float u, float v) {
            const Vec2 place = transform.transformPoint({x + u * cell.width, y - v * cell.height});
            return Vertex{place.x, place.y, u, v, color};
        };
        const Vertex corners[] = {corner(part.getMinX(), part.getMinY()), corner(part.getMinX(), part.getMaxY()),
                                  corner(part.getMaxX(), part.getMinY()), corner(part.getMaxX(), part.getMaxY())};
        renderer->addQuad(getGlobalZOrder(), {nullptr, mImage}, corners);
    };
    if (mPlacement != repeated) {
        return drawCell(mImageOffset.x - cell.width / 2, mImageOffset.y + cell.height / 2, {0, 0, 1, 1});
    }
    cell = {std::max(cell.width, mSize.width / mostRepeats), std::max(cell.height, mSize.height / mostRepeats)};
    const auto firstBefore = [](float offset, float length) { // where the pattern begins, at or before the edge
        return offset - std::ceil(offset / length) * length;
    };
    for (float x = firstBefore(mImageOffset.x, cell.width); x < mSize.width; x += cell.width) {
        for (float y = firstBefore(-mImageOffset.y, cell.height); y < mSize.height; y += cell.height) {
            const float u = std::max(0.0f, -x / cell.width), v = std::max(0.0f, -y / cell.height);
            const float endU = std::min(1.0f, (mSize.width - x) / cell.width);
            const float endV = std::min(1.0f, (mSize.height - y) / cell.height);
            if (endU > u && endV > v) drawCell(left + x, top - y, {u, v, endU - u, endV - v});
        }
    }
}

} // namespace norv
