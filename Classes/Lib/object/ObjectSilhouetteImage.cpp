#include "Lib/object/ObjectSilhouetteImage.h"

#include "data/AnimationData.h"
#include "data/ObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/Player.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/Object.h"
#include "render/Graphics.h"

using namespace cocos2d;

namespace norv {

namespace {

void writeAlpha(bool writes) {
    GL::Masks masks = GL::getMasks();
    masks.color[3] = writes;
    GL::setMasks(masks);
}

} // namespace

ObjectSilhouetteImage* ObjectSilhouetteImage::create(Object* object) {
    return autoreleaseIf(true, new ObjectSilhouetteImage(object));
}

ObjectSilhouetteImage::ObjectSilhouetteImage(Object* object) : mObject(object) {
    data::AnimationData* animation = data::project()->getAnimationData(object->getObjectData()->getAnimationId());
    mPlayer = Player::create(animation);
    if (mPlayer) {
        mPlayer->setVisible(false);
        object->addChild(mPlayer);
    }
    // The picture under the silhouette stays as solid as it was.
    mBefore.func = [] { writeAlpha(false); };
    mAfter.func = [] { writeAlpha(true); };
    update(0);
}

ObjectSilhouetteImage::~ObjectSilhouetteImage() = default;

void ObjectSilhouetteImage::update(float) {
    const Player* shown = mObject->getPlayer();
    const AnimationMotion* motion = shown ? shown->getCurrentMotion() : nullptr;
    if (!mPlayer || !motion) return;
    const AnimationMotion* own = mPlayer->getCurrentMotion();
    if (!own || own->getMotionData() != motion->getMotionData() ||
        mPlayer->getCurrentDirectionNo() != shown->getCurrentDirectionNo()) {
        mPlayer->play(static_cast<int>(motion->getMotionData()->getId()), shown->getCurrentDirectionNo(), false, true);
    }
    mPlayer->copyTransform(shown);
    mPlayer->getCurrentMotion()->copyFrame(motion);
    updateShader();
    mPlayer->update(0);
}

void ObjectSilhouetteImage::updateShader() {
    const data::ObjectAroundCharacterViewSettingData* view = mObject->getObjectData()->getAroundCharacterViewSetting();
    const bool multiplies = view->getMultiplyFill();
    const int kind = multiplies ? Shader::ColorMultiplyShilhouetteimage : Shader::ColorShilhouetteimage;
    if (mPlayer->getShader(kind)) return;
    mPlayer->setShader(kind, 1, 0)
        ->setShaderRgbaColor({view->getFillR(), view->getFillG(), view->getFillB(), view->getFillA()});
    // Both leave empty pixels as they are, because nothing hides the object there.
    constexpr BlendFunc multiply{0, 0x0300}, fill{0x0304, 0x0303}; // ZERO, SRC_COLOR; DST_ALPHA, ONE_MINUS_SRC_ALPHA
    mPlayer->setShadedBlendFunc(multiplies ? multiply : fill);
}

void ObjectSilhouetteImage::visit(Renderer* renderer, const Mat4& transform) {
    if (!mPlayer || !mPlayer->isVisible()) return;
    mBefore.init(mPlayer->getGlobalZOrder());
    renderer->addCommand(&mBefore);
    mPlayer->visit(renderer, transform, 0);
    mAfter.init(mPlayer->getGlobalZOrder());
    renderer->addCommand(&mAfter);
}

void ObjectSilhouetteImage::setVisible(bool visible) {
    if (mPlayer) mPlayer->setVisible(visible);
}

} // namespace norv
