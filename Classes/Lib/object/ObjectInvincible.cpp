#include "Lib/object/ObjectInvincible.h"

#include "base/Containers.h"
#include "base/Values.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectFilter.h"
#include "Lib/scene/Scene.h"
#include "Lib/values/Clock.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"

using namespace cocos2d;

namespace norv {

ObjectInvincible* ObjectInvincible::create(Object* owner, data::ObjectInvincibleSettingData* setting) {
    auto* part = new ObjectInvincible;
    return autoreleaseIf(part->init(owner, setting), part);
}

bool ObjectInvincible::init(Object* owner, data::ObjectInvincibleSettingData* setting) {
    mOwner = owner;
    mInvincibleSettingData = setting;
    return true;
}

void ObjectInvincible::start() {
    if (mActive) return;
    mActive = true;
    mElapsed = 0;
    showFilter(mOwner, ofInvincibility, getShownFilter());
    mWaitsForMusic = mInvincibleSettingData->getPlayBgm() && mInvincibleSettingData->getBgmId() >= 0;
    startBgm();
}

void ObjectInvincible::end() {
    if (!mActive) return;
    removeFilter(mOwner, ofInvincibility, getShownFilter());
    mActive = false;
    mVisible = true;
    if (mBgmIdList) endBgm();
}

// The setting's music silences all other music. After a load it therefore waits until the saved music has begun.
void ObjectInvincible::startBgm() {
    if (!mWaitsForMusic || mOwner->getFrameCount() == 0 || mOwner->getScene()->getSceneCreateSkipFrameFlag() ||
        !GameManager::getInstance()->getLoadedBgm().empty()) {
        return;
    }
    mWaitsForMusic = false;
    AudioManager* audio = AudioManager::getInstance();
    mBgmIdList = audio->getBgmIdList();
    for (const __Integer* id : walk<__Integer>(mBgmIdList)) audio->pauseBgm(id->getValue());
    AudioManager::AudioInfo* own = audio->playBgm(mInvincibleSettingData->getBgmId(), true);
    if (own) own->setIsRenewed(true);
}

void ObjectInvincible::endBgm() {
    AudioManager::getInstance()->stopBgm(mInvincibleSettingData->getBgmId(), 0, -1);
    GameManager::getInstance()->resumeBgm(mBgmIdList);
    mBgmIdList = nullptr;
}

// The object blinks all the time or towards the end. An interval of 0 means no blinking.
void ObjectInvincible::update(float dt) {
    if (!mActive) return;
    startBgm();
    const data::ObjectInvincibleSettingData* setting = mInvincibleSettingData;
    const int elapsed300 = static_cast<int>(mElapsed * 300), duration300 = setting->getDuration300();
    int interval =
        setting->getWink() && (elapsed300 < duration300 || setting->getInfinite()) ? setting->getWinkInterval300() : 0;
    if (!setting->getInfinite() && setting->getFinishWink() &&
        elapsed300 >= duration300 - setting->getFinishWinkDuration300()) {
        interval = setting->getFinishWinkInterval300();
    }
    mVisible = interval == 0 || elapsed300 % interval < interval / 2;
    addFrame(mElapsed, dt);
}

} // namespace norv
