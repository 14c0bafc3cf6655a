#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/TransitionData.h"
#include "graph/Actions.h"
#include "Lib/scene/Scene.h"
#include "Lib/values/Sequence.h"
#include "manager/GameManager.h"
#include "manager/Later.h"
#include "scene/GameScene.h"

#include <memory>

// The music of a scene change. What takes time runs as actions of the canvas, beside those that are seen.

using namespace cocos2d;
using namespace norv::data;

namespace {

constexpr int keepMusic = 2; // of a scene's record
constexpr float soon = 0.01f;

bool isPlaying(int id) {
    for (const __Integer* other : walk<__Integer>(AudioManager::getInstance()->getBgmIdList())) {
        if (other->getValue() == id) return true;
    }
    return false;
}

} // namespace

void GameManager::calcMoveBgmEffect(float seconds, int changeType, bool fade, const std::vector<BgmInfo>& list,
                                    bool remember) {
    if (!mCurrentScene) return;
    if (changeType == StopBgm) stopBgm(seconds, fade);
    if (changeType == PlayBgm) playBgm(seconds, list, remember);
}

void GameManager::stopBgm(float seconds, bool fade) {
    AudioManager* audio = AudioManager::getInstance();
    if (!fade) {
        if (!getIsBgmFadeOut()) audio->stopAllBgm(0);
        return;
    }
    if (mBgmFadeOuts++ == 0) mFullBgmVolume = audio->getBgmVolume(); // later ones find it lowered
    mCurrentLayer->runAction(norv::Sequence::create(audio->fadeOutBgmVolume(seconds, 0), CallFunc::create([this] {
                                                        AudioManager::getInstance()->stopAllBgm(0);
                                                        if (--mBgmFadeOuts == 0)
                                                            AudioManager::getInstance()->setBgmVolume(mFullBgmVolume,
                                                                                                      0);
                                                    })));
}

void GameManager::playBgm(float seconds, const std::vector<BgmInfo>& list, bool remember) {
    AudioManager* audio = AudioManager::getInstance();
    const float delay = getIsBgmFadeOut() ? seconds : soon;
    const auto* canvas = dynamic_cast<const GameScene*>(getCurrentLayer());
    if (remember && canvas && canvas->getSceneChangeState() != GameScene::notChanging) {
        mRegisteringStopBgm.clear();
        for (const __Integer* id : walk<__Integer>(audio->getBgmIdList())) {
            mRegisteringStopBgm.push_back({id->getValue(), false, 0, 0, 0});
        }
    }
    const SceneData* scene = mCurrentScene->getSceneData();
    bool isFirst = true;
    for (BgmInfo bgm : list) {
        const bool isOfScene = bgm.bgmId == USE_SCENE_SETTING_BGM;
        if (isOfScene) {
            if (scene->getPlayBgmType() == keepMusic) return;
            bgm.bgmId = scene->getBgmId();
            bgm.loop = scene->getLoopBgmFlag();
            if (bgm.bgmId < 0) return stopBgmLater(delay);
        }
        if (bgm.bgmId < 0) continue;
        if (remember) {
            mPreMoveBgmId = bgm.bgmId;
            mPreMoveBgmLoopFlag = bgm.loop;
            if (isOfScene) continue; // the next scene is not there yet
        }
        playBgmLater(delay, bgm, std::exchange(isFirst, false));
    }
}

void GameManager::stopBgmLater(float delay) {
    mCurrentLayer->runAction(norv::Sequence::create(DelayTime::create(delay), CallFunc::create([] {
                                                        AudioManager::getInstance()->update(0);
                                                        AudioManager::getInstance()->stopAllBgmNonObject(0);
                                                    })));
}

// The first of several takes the place of the music before.
void GameManager::playBgmLater(float delay, const BgmInfo& bgm, bool isFirst) {
    if (!mProjectData->getBgmData(bgm.bgmId)) return;
    const auto isReady = std::make_shared<bool>(false);
    AudioManager::getInstance()->preloadBgm(bgm.bgmId, [isReady](bool) { *isReady = true; });
    const auto play = [this, bgm, isFirst, isReady] {
        if (!*isReady) return false;
        AudioManager* audio = AudioManager::getInstance();
        audio->update(0);
        if (isFirst) {
            audio->stopAllBgmNonObject(0);
            mRegisteringStopBgm.clear();
        }
        audio->playBgm(bgm.bgmId, bgm.loop, bgm.volume, bgm.pan, bgm.pitch, 0, 0);
        clearLoadedBgm(bgm);
        clearRegisteringBgm(bgm);
        return true;
    };
    mCurrentLayer->runAction(norv::Sequence::create(DelayTime::create(delay), norv::IfCallFunc::create(play)));
    if (!isPlaying(bgm.bgmId)) mRegisteringBgm.push_back(bgm);
}

void GameManager::callOffBgmChange() {
    if (mCurrentLayer) mCurrentLayer->stopAllActions();
    if (std::exchange(mBgmFadeOuts, 0) > 0) AudioManager::getInstance()->setBgmVolume(mFullBgmVolume, 0);
    mRegisteringBgm.clear();
    mRegisteringStopBgm.clear();
}
