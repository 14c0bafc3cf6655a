#include "base/Angles.h"
#include "data/ObjectData.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"
#include "Lib/object/SeeThrough.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

#include <numbers>

using namespace cocos2d;

namespace norv {

ObjectSilhouetteImage* Object::getSilhouetteNode() const {
    return mRare->seeThrough ? mRare->seeThrough->silhouette : nullptr;
}
DrawNode* Object::getTransparentMaskNode() const { return mRare->seeThrough ? mRare->seeThrough->mask : nullptr; }

void Object::setUpArroundCharacterView() {
    using View = data::ObjectAroundCharacterViewSettingData;
    if (mRare->seeThrough) ownRare().seeThrough = nullptr;
    const View* view = mObjectData->getAroundCharacterViewSetting();
    const int mode = !mObjectData->getAroundCharacterViewSettingFlag() || !view
                         ? 0
                         : (view->getTileOn() ? OVERLAP_EFFECT_TARGET_TILE : 0) |
                               (view->getObjectOn() ? OVERLAP_EFFECT_TARGET_OBJ : 0);
    if (!mode) return;
    ownRare().seeThrough = std::make_unique<SeeThrough>(mode);
    if (view->getViewType() == View::Silhouette) {
        mRare->seeThrough->silhouette = ObjectSilhouetteImage::create(this);
        return;
    }

    // The alpha of this colour is the share of the drawn picture that stays.
    const Color4F rest(0, 0, 0, 1 - static_cast<float>(view->getTransparency()) / 100);
    const Vec2 half(static_cast<float>(view->getWidth()) / 2, static_cast<float>(view->getHeight()) / 2);
    DrawNode* mask = DrawNode::create();
    if (view->getViewType() == View::Rectangle) {
        mask->drawSolidRect(-half, half, rest);
    } else {
        std::vector<Vec2> rim;
        for (int degree = 0; degree < 360; ++degree) {
            const Vec2 way = Vec2::forAngle(static_cast<float>(degree) * radiansPerDegree);
            rim.emplace_back(way.x * getScaleX() * half.x, way.y * getScaleY() * half.y);
        }
        mask->drawPolygon(rim.data(), static_cast<int>(rim.size()), rest, 0, rest);
    }
    constexpr unsigned int zero = 0, sourceAlpha = 770; // of OpenGL
    mask->setBlendFunc({zero, sourceAlpha});
    mask->setVisible(false);
    mRare->seeThrough->mask = mask;
}

// Notes whether an object on the same layer, or on one farther in front, lies over this object's picture.
void Object::findObjectsInFront() {
    if (!(mRare->seeThrough->mode & OVERLAP_EFFECT_TARGET_OBJ)) return;
    const auto getPicture = [](const Object* object) {
        const Vec2 center =
            object->mPlayer ? object->mPlayer->getCenterNodePosition() : object->toEngine(object->getCenterPosition());
        const Size& size = object->getContentSize();
        return Rect(center.x - size.width / 2, center.y - size.height / 2, size.width, size.height);
    };
    const Rect own = getPicture(this);
    const auto lieOver = [&](const Object* other) {
        return other != this && other->mLayerId <= mLayerId && getPicture(other).intersectsRect(own);
    };
    if (getScene()->anyOfGroup(-1, mSceneLayer->getType(), lieOver)) setOverlapFlag(true, OVERLAP_EFFECT_TARGET_OBJ);
}

bool Object::isTransparentMaskSilhouette(int kind) const {
    if (!mRare->seeThrough || !(kind & mRare->seeThrough->mode & mOverlapFlags)) return false;
    return isVisible() && isSeenByCurrentCamera() && (mRare->seeThrough->mask ? mPlayer != nullptr : true);
}

void Object::drawTransparentMaskNode(Renderer* renderer, const Mat4& transform, int kind) {
    DrawNode* mask = getTransparentMaskNode();
    const BasePlayer* picture = getBasePlayer();
    if (!mask || !picture || !isTransparentMaskSilhouette(kind)) return;
    const Size& size = getContentSize();
    mask->setPosition(toEngine(getPosition()) + picture->getOrigin() + Vec2(size.width / 2, -size.height / 2));
    mask->setVisible(true);
    mask->visit(renderer, transform, 0);
    mask->setVisible(false);
}

void Object::drawSilhouette(Renderer* renderer, const Mat4& transform, int kind) {
    ObjectSilhouetteImage* silhouette = getSilhouetteNode();
    if (!silhouette || !isTransparentMaskSilhouette(kind)) return;
    silhouette->setVisible(true);
    silhouette->visit(renderer, transform);
    silhouette->setVisible(false);
}

} // namespace norv
