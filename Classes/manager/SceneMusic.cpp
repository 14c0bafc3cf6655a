#include "manager/SceneMusic.h"

#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/TransitionData.h"
#include "graph/Actions.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/values/Sequence.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"
#include "scene/GameScene.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int keepMusic = 2; // of a scene's record
constexpr float soon = 0.01f;

// Volumes are whole percents that were converted to a fraction. A value that this left a hair below a whole percent is
// rounded up. Otherwise music would become quieter with every save that is loaded.
int toPercent(float volume) {
    const float percent = volume * 100;
    const float whole = std::round(percent);
    return static_cast<int>(std::abs(percent - whole) < 0.0001f ? whole : percent);
}

Layer* getCanvas() { return GameManager::getInstance()->getCurrentLayer(); }

} // namespace

void SceneMusic::change(float seconds, int changeType, bool fade, const List& list, bool remember) {
    if (!GameManager::getInstance()->getCurrentScene()) return;
    if (changeType == data::StopBgm) stop(seconds, fade);
    if (changeType == data::PlayBgm) play(seconds, list, remember);
}

void SceneMusic::removeOne(const BgmInfo& bgm, List& list) {
    const auto found = std::find(list.begin(), list.end(), bgm);
    if (found != list.end()) list.erase(found);
}

SceneMusic::List SceneMusic::getPlaying() const {
    List playing;
    AudioManager* audio = AudioManager::getInstance();
    for (const __Integer* id : walk<__Integer>(audio->getBgmIdList())) {
        const int bgmId = id->getValue();
        const bool isReplaced = isStopping(bgmId);
        const auto* instances = static_cast<__Dictionary*>(audio->getBgmList()->objectForKey(bgmId));
        for (const AudioManager::AudioInfo* info : walk<AudioManager::AudioInfo>(instances)) {
            if (info->isStopping() || info->getIsRenewed() || (isReplaced && !info->isOwned())) continue;
            const float volume = info->getVolume()->getNextValue(); // the volume at the end of a fade
            const Object* owner = info->getObject();
            playing.push_back({bgmId, info->getLoop(), toPercent(volume), info->getPan(), info->getPitch(),
                               owner ? owner->getInstanceId() : -1});
        }
    }
    for (const List* list : {&loaded, &starting}) {
        for (const BgmInfo& bgm : *list) {
            if (std::find(playing.begin(), playing.end(), bgm) == playing.end()) playing.push_back(bgm);
        }
    }
    return playing;
}

// Each piece fades by itself. What an object of the next scene starts meanwhile is heard at its full volume. Music that
// a character's tune has interrupted ends at once, because the tune may end before the fade.
void SceneMusic::stop(float seconds, bool fade) {
    if (!fade) {
        if (!isFadingOut()) AudioManager::getInstance()->stopAllBgm(0);
        return;
    }
    announceChange(); // takes the place of one that still waits
    stopping.clear(); // from now on, each piece tells by itself that it stops
    for (const __Dictionary* instances : walk<__Dictionary>(AudioManager::getInstance()->getBgmList())) {
        for (AudioManager::AudioInfo* info : walk<AudioManager::AudioInfo>(instances)) {
            info->stop(info->isPaused() ? 0 : seconds);
        }
    }
    ++mFadeOuts;
    getCanvas()->runAction(Sequence::create(DelayTime::create(seconds), CallFunc::create([this] { --mFadeOuts; })));
}

void SceneMusic::play(float seconds, const List& list, bool remember) {
    GameManager* game = GameManager::getInstance();
    const float delay = isFadingOut() ? seconds : soon;
    const data::SceneData* scene = game->getCurrentScene()->getSceneData();
    bool isFirst = true;
    for (BgmInfo bgm : list) {
        const bool isOfScene = bgm.bgmId == bgmOfScene;
        if (isOfScene) {
            if (scene->getPlayBgmType() == keepMusic) return;
            bgm.bgmId = scene->getBgmId();
            bgm.loop = scene->getLoopBgmFlag();
            if (bgm.bgmId < 0) return stopLater(delay);
        }
        if (bgm.bgmId < 0) continue;
        if (remember) {
            game->setPreMoveBgmId(bgm.bgmId);
            game->setPreMoveBgmLoopFlag(bgm.loop);
            if (isOfScene) continue; // the next scene doesn't exist yet
        }
        playLater(delay, bgm, std::exchange(isFirst, false));
    }
}

// The old music plays on until the change takes place, and an earlier change that still waits never does. A game that
// is saved meanwhile holds the new music only.
void SceneMusic::announceChange() {
    ++mChanges;
    starting.clear();
    stopping.clear();
    for (const __Integer* id : walk<__Integer>(AudioManager::getInstance()->getBgmIdList())) {
        stopping.push_back({id->getValue(), false, 0, 0, 0});
    }
}

bool SceneMusic::isStopping(int bgmId) const {
    return std::any_of(stopping.begin(), stopping.end(), [bgmId](const BgmInfo& bgm) { return bgm.bgmId == bgmId; });
}

void SceneMusic::stopOld() {
    AudioManager::getInstance()->update(0);
    AudioManager::getInstance()->stopAllBgmNonObject(0);
    stopping.clear();
}

void SceneMusic::stopLater(float delay) {
    announceChange();
    const auto stop = [this, change = mChanges] {
        if (change == mChanges) stopOld();
    };
    getCanvas()->runAction(Sequence::create(DelayTime::create(delay), CallFunc::create(stop)));
}

// The first new music replaces the old one. A fade that is under way ends in silence, so music that began earlier would
// not be heard.
void SceneMusic::playLater(float delay, const BgmInfo& bgm, bool isFirst) {
    if (!data::project()->getBgmData(bgm.bgmId)) return removeOne(bgm, loaded); // it would wait there for ever
    if (isFirst) announceChange();
    starting.push_back(bgm);
    const auto isReady = std::make_shared<bool>(false);
    AudioManager::getInstance()->preloadBgm(bgm.bgmId, [isReady](bool) { *isReady = true; });
    const auto play = [this, bgm, isFirst, isReady, afterFade = isFadingOut(), change = mChanges] {
        const bool isLatest = change == mChanges;
        if (isLatest && (!*isReady || (afterFade && isFadingOut()))) return false;
        removeOne(bgm, loaded);
        if (!isLatest) return true;
        removeOne(bgm, starting);
        if (isFirst) stopOld();
        AudioManager::AudioInfo* info =
            AudioManager::getInstance()->playBgm(bgm.bgmId, bgm.loop, bgm.volume, bgm.pan, bgm.pitch, 0, 0);
        if (info && bgm.ownerId >= 0) {
            info->setObject(GameManager::getInstance()->getTargetObjectByInstanceId(bgm.ownerId));
        }
        return true;
    };
    getCanvas()->runAction(Sequence::create(DelayTime::create(delay), IfCallFunc::create(play)));
}

// A character whose tune has interrupted the music may go with its scene. What the next scene's music replaces isn't
// heard again for a moment. That change is announced before the canvas runs its next action.
void SceneMusic::resume(const RefPtr<__Array>& ids) {
    const auto goOn = [this, ids] {
        for (const __Integer* id : walk<__Integer>(ids)) {
            if (!isStopping(id->getValue())) AudioManager::getInstance()->resumeBgm(id->getValue());
        }
    };
    const GameScene* canvas = GameManager::getInstance()->getCanvas();
    if (!canvas || canvas->getSceneChangeState() == GameScene::notChanging) return goOn();
    getCanvas()->runAction(CallFunc::create(goOn));
}

void SceneMusic::callOffChange() {
    if (Layer* canvas = getCanvas()) canvas->stopAllActions();
    mFadeOuts = 0;
    loaded.clear();
    starting.clear();
    stopping.clear();
}

} // namespace norv
