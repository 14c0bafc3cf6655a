#include "Lib/object/ObjectAfterImage.h"

#include "data/AnimationData.h"
#include "data/ObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/animation/Player.h"
#include "Lib/animation/PlayerCopy.h"
#include "Lib/display/EffectAnimation.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleGroup.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/Object.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int behindObject = -10; // z-order among the object's child nodes
constexpr float frame = 5;        // ticks of 1/60 s, the shortest interval

int getFirstMotionId(const data::AnimationData* animation) { // -1 without any
    for (const auto* motion : walk<data::MotionData>(animation->getMotionList()))
        return static_cast<int>(motion->getId());
    return -1;
}

} // namespace

// One copy. Its picture stays where the object was.
class ObjectAfterImage::AfterImage : public Ref {
public:
    explicit AfterImage(Object* object) : mObject(object) {
        const data::ObjectData* setting = object->getObjectData();
        if (!setting->getUseAnimationAfterimage()) return;
        mHasOwnAnimation = true;
        mAnimation = data::project()->getAnimationData(setting->getAfterimageAnimationId());
    }

    bool isActive() const { return mIsActive; }

    void capture() {
        end();
        mIsActive = true;
        mTicksLeft = static_cast<float>(mObject->getObjectData()->getAfterimageDuration300());
        if (!mHasOwnAnimation) return showPicture();
        if (!mAnimation) return;
        switch (mAnimation->getType()) {
        case data::AnimationData::Motion:
            return showPicture();
        case data::AnimationData::SingleMotion:
            return showEffect();
        case data::AnimationData::Particle:
            return showParticles();
        }
    }

    void update(float dt) {
        if (!mIsActive) return;
        if (mObject->getObjectData()->getFadeoutAfterimage()) fade();
        if (mIsShown) mPlayer->update(mHasOwnAnimation ? dt : 0);
        mTicksLeft -= dt * 300;
        if (mTicksLeft <= 0) end();
    }

    void end() {
        mIsActive = mIsShown = false;
        if (mEffect) mEffect->deleteEffect();
        stopParticles();
        mEffect = nullptr;
        mParticles = nullptr;
    }

    void stopParticles() const {
        if (mParticles) mParticles->stop(false);
    }

    void draw(Renderer* renderer, const Mat4& transform) const {
        if (!mIsShown) return;
        mPlayer->setVisible(true);
        mPlayer->visit(renderer, transform, 0);
        mPlayer->setVisible(false);
    }

private:
    // The animation player is made when it is first needed, because few objects with this setting ever leave copies.
    void showPicture() {
        const Player* shown = mObject->getPlayer();
        if (!shown || !shown->isPlaying()) return;
        if (!mPlayer) {
            mPlayer = Player::create(mHasOwnAnimation ? mAnimation.get() : shown->getAnimationData());
            mPlayer->setVisible(false);
            mObject->addChild(mPlayer, behindObject);
        }
        if (mHasOwnAnimation) {
            mPlayer->copyTransform(shown);
            mPlayer->setResourceSetId(-1); // the object's set belongs to another animation
            if (!mPlayer->play(getFirstMotionId(mAnimation), -1, false, true)) return;
        } else {
            showSame(mPlayer, shown);
        }
        mIsShown = true;
        const data::ObjectData* setting = mObject->getObjectData();
        if (!setting->getFillAfterimage() && !setting->getFadeoutAfterimage()) return;
        Shader* shader = mPlayer->setShader(Shader::ParticleAfterimage, 1, 0);
        shader->setShaderAlpha(1);
        if (setting->getFillAfterimage()) shader->setShaderRgbaColor(getFillColor());
    }

    void showEffect() {
        mEffect = EffectManager::getInstance()->addEffectAnimation(mObject, mObject->getPosition(),
                                                                   EffectAnimation::centre, -1, mAnimation, true);
        if (mEffect && mObject->getObjectData()->getFillAfterimage()) mEffect->setFillColor(getFillColor());
    }

    void showParticles() {
        const ParticleGroup::Setting place{
            static_cast<int>(mAnimation->getId()), mObject->getPosition(), 0, 0, true, true};
        mParticles = ParticleManager::getInstance()->addParticle(mObject, place);
        const data::ObjectData* setting = mObject->getObjectData();
        if (!mParticles || (!setting->getFillAfterimage() && !setting->getFadeoutAfterimage())) return;
        mParticles->setShaderAfterimage();
        if (setting->getFillAfterimage()) mParticles->setAfterimageColor(getFillColor());
    }

    void fade() const {
        const data::ObjectData* setting = mObject->getObjectData();
        const auto duration = static_cast<float>(setting->getAfterimageDuration300());
        const auto start = static_cast<float>(setting->getFadeoutAfterimageStart300());
        const int elapsed = static_cast<int>(duration - mTicksLeft), length = static_cast<int>(duration - start);
        if (static_cast<float>(elapsed) < start || length <= 0) return;
        const float alpha = std::max(0.0f, 1 - (static_cast<float>(elapsed) - start) / static_cast<float>(length));
        if (mIsShown) mPlayer->getShader(Shader::ParticleAfterimage)->setShaderAlpha(alpha);
        if (mEffect) mEffect->setAlpha(alpha);
        if (mParticles) mParticles->setAfterimageAlpha(alpha);
    }

    Color4B getFillColor() const {
        const data::ObjectData* setting = mObject->getObjectData();
        return {setting->getFillAfterimageR(), setting->getFillAfterimageG(), setting->getFillAfterimageB(),
                setting->getFillAfterimageA()};
    }

    Object* const mObject;
    bool mHasOwnAnimation = false;          // it shows another animation than the object's
    RefPtr<data::AnimationData> mAnimation; // the other animation; null when the project lacks it
    bool mIsActive = false;
    bool mIsShown = false; // by mPlayer
    float mTicksLeft = 0;
    RefPtr<Player> mPlayer;
    RefPtr<EffectAnimation> mEffect;
    RefPtr<ParticleGroup> mParticles;
};

ObjectAfterImage* ObjectAfterImage::create(Object* object) { return autoreleaseIf(true, new ObjectAfterImage(object)); }

ObjectAfterImage::ObjectAfterImage(Object* object) : mObject(object), mTicksLeft(getInterval()) {
    mAfterImageList = __Array::create();
}

ObjectAfterImage::~ObjectAfterImage() = default;

float ObjectAfterImage::getInterval() const {
    return std::max(static_cast<float>(mObject->getObjectData()->getAfterimageInterval() * 300), frame);
}

void ObjectAfterImage::update(float dt) {
    const bool isOn = mObject->isOn(data::ObjectSwitchDisplayAfterimage);
    for (AfterImage* image : walk<AfterImage>(mAfterImageList)) isOn ? image->update(dt) : image->end();
    if (!isOn) return;
    mTicksLeft -= dt * 300;
    if (mTicksLeft > 0) return;
    capture();
    mTicksLeft = std::max(mTicksLeft + getInterval(), 0.0f); // at most one copy a frame
}

void ObjectAfterImage::capture() {
    int place = 0;
    while (place < mAfterImageList->count() &&
           static_cast<AfterImage*>(mAfterImageList->getObjectAtIndex(place))->isActive()) {
        ++place;
    }
    if (place == mAfterImageList->count()) { // all copies are on show
        const bool hasRoom = place < mObject->getObjectData()->getAfterimageCount();
        if (hasRoom) mAfterImageList->addObject(autoreleaseIf(true, new AfterImage(mObject)));
        if (!hasRoom) place = 0;
    }
    const RefPtr<AfterImage> image = static_cast<AfterImage*>(mAfterImageList->getObjectAtIndex(place));
    image->capture();
    mAfterImageList->removeObjectAtIndex(place);
    mAfterImageList->addObject(image);
}

void ObjectAfterImage::stop() {
    for (const AfterImage* image : walk<AfterImage>(mAfterImageList)) image->stopParticles();
}

// Later copies lie behind earlier ones.
void ObjectAfterImage::drawAfterimage(Renderer* renderer, const Mat4& transform) {
    for (int i = mAfterImageList->count() - 1; i >= 0; --i) {
        static_cast<AfterImage*>(mAfterImageList->getObjectAtIndex(i))->draw(renderer, transform);
    }
}

} // namespace norv
