#include "manager/AudioManager.h"

#include "audio/AudioEngine.h"
#include "base/Director.h"
#include "base/Scheduler.h"
#include "base/Values.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/ProjectSettingsData.h"
#include "data/RunningGame.h"
#include "data/SoundData.h"

#include <algorithm>
#include <limits>

using namespace cocos2d;
using cocos2d::experimental::AudioEngine;
using norv::ValueTimer;

namespace {

constexpr int updatePriority = 4;      // after all code that starts sounds
constexpr int mostStartsPerFrame = 10; // of one sound effect

RefPtr<AudioManager> manager;

norv::data::SoundData* findRecord(AudioManager::Kind kind, int id) {
    const norv::data::ProjectData* project = norv::data::project();
    if (id < 0 || !project) return nullptr;
    switch (kind) {
    case AudioManager::soundEffect:
        return project->getSeData(id);
    case AudioManager::voice:
        return project->getVoiceData(id);
    case AudioManager::music:
        return project->getBgmData(id);
    case AudioManager::kindCount:
        break;
    }
    return nullptr;
}

const char* getFile(norv::data::SoundData* record) {
    const char* file = record->getFilename();
    return file ? file : "";
}

// The factor of speed for a pitch from -50 (a quarter of the speed) to 50 (four times as fast).
float toSpeed(int pitch) { return 1 + static_cast<float>(pitch) * (pitch < 0 ? 0.015f : 0.06f); }

void moveTo(ValueTimer<float>* value, float target, float seconds) {
    if (seconds > 0) {
        value->setValue(target, seconds);
    } else {
        value->init(target); // ends a move that is under way
    }
}

// Calls the action for every instance of a sound, or of all sounds of a list.
template<class Action>
void forEach(const __Dictionary* instances, Action action) {
    for (AudioManager::AudioInfo* info : walk<AudioManager::AudioInfo>(instances)) action(info);
}
template<class Action>
void forEachInList(const __Dictionary* list, Action action) {
    for (const __Dictionary* instances : walk<__Dictionary>(list)) forEach(instances, action);
}
__Dictionary* findInstances(const __Dictionary* list, int id) {
    return static_cast<__Dictionary*>(list->objectForKey(id));
}

} // namespace

AudioManager* AudioManager::getInstance() {
    if (!manager) {
        manager = RefPtr<AudioManager>::adopt(new AudioManager);
        Director::getInstance()->getScheduler()->scheduleUpdate(manager.get(), updatePriority, false);
    }
    return manager;
}

void AudioManager::purge() {
    if (!manager) return;
    Director::getInstance()->getScheduler()->unscheduleUpdate(manager.get());
    for (const Sounds& sounds : manager->mSounds) {
        forEachInList(sounds.list, [](const AudioInfo* info) { AudioEngine::stop(info->getAudioId()); });
    }
    manager = nullptr;
}

bool AudioManager::init(const norv::data::SoundSettingData* settings) {
    if (!settings) return false;
    AudioEngine::lazyInit();
    const int percents[] = {settings->getSeVolume(), settings->getVoiceVolume(), settings->getBgmVolume()};
    for (int kind = 0; kind < kindCount; ++kind) {
        mSounds[kind].volume->init(static_cast<float>(percents[kind]) * 0.01f);
    }
    return true;
}

// --- playing ---

AudioManager::AudioInfo* AudioManager::playAsRecorded(Kind kind, int id) {
    const norv::data::SoundData* record = findRecord(kind, id);
    return record ? play(kind, id, record->getLoop(), 0, 0, 0, 0, 0) : nullptr;
}

AudioManager::AudioInfo* AudioManager::play(Kind kind, int id, bool loop, int volume, int pan, int pitch,
                                            float fadeSeconds, float startSeconds) {
    const norv::data::SoundData* record = findRecord(kind, id);
    if (!record) return nullptr;
    if (kind == soundEffect) { // a sound effect never overlaps itself
        if (++mStarts[id] > mostStartsPerFrame) return nullptr;
        stop(kind, id, 0, allInstances);
    }
    const float target = volume ? static_cast<float>(volume) / 100 : record->getVolumeNormalize();
    const bool fadesIn = fadeSeconds > 0;
    AudioInfo* info = AudioInfo::create(id, -1, fadesIn ? 0 : target, loop, pan, pitch);
    info->setStartTime(startSeconds);
    if (!start(kind, info)) return nullptr;
    if (fadesIn) info->getVolume()->setValue(target, fadeSeconds);

    const __Dictionary* list = mSounds[kind].list;
    if (!findInstances(list, id)) mSounds[kind].list->setObject(__Dictionary::create(), id);
    findInstances(list, id)->setObject(info, info->getAudioId());
    return info;
}

bool AudioManager::start(Kind kind, AudioInfo* info) {
    norv::data::SoundData* record = findRecord(kind, info->getId());
    if (!record) return false;
    const char* file = getFile(record);
    const int pan = info->getPan() ? info->getPan() : record->getPan(); // -50 to 50
    const float position[] = {static_cast<float>(pan) / 50, 0, 0};
    // A paused sound must not be heard for a moment.
    const float volume = info->isPaused() ? 0 : getHeardVolume(kind, info);
    if (kind == music && AudioEngine::isFull()) makeRoom();
    const int audioId = AudioEngine::play2d(file, info->getLoop(), volume,
                                            toSpeed(info->getPitch() ? info->getPitch() : record->getPitch()), position,
                                            info->getStartTime());
    if (audioId < 0) return false;
    info->setAudioId(audioId);
    if (info->isPaused()) AudioEngine::pause(audioId);
    AudioEngine::setFinishCallback(audioId, [kind](int id, const std::string&) {
        if (manager) manager->finish(kind, id);
    });

    constexpr unsigned none = 0xFFFFFFFF;
    unsigned channels, rate, loopStart, loopLength; // in samples
    AudioEngine::getLoopInfo(audioId, &channels, &rate, &loopStart, &loopLength);
    if (loopStart != none && loopLength != none && loopLength > 0 && rate > 0) {
        info->setLoopStartTime(static_cast<float>(1.0 * loopStart / rate));
        info->setLoopEndTime(static_cast<float>((1.0 * loopStart + loopLength) / rate));
    }
    return true;
}

// One sound among hundreds isn't missed, but music would be missed for a whole scene. So music takes the place of the
// oldest sound.
void AudioManager::makeRoom() {
    for (const Kind kind : {soundEffect, voice}) {
        int oldest = std::numeric_limits<int>::max();
        forEachInList(mSounds[kind].list,
                      [&](const AudioInfo* info) { oldest = std::min(oldest, info->getAudioId()); });
        if (oldest == std::numeric_limits<int>::max()) continue;
        AudioEngine::stop(oldest);
        return finish(kind, oldest);
    }
}

void AudioManager::finish(Kind kind, int audioId) {
    for (__Dictionary* instances : walk<__Dictionary>(mSounds[kind].list)) {
        const RefPtr<AudioInfo> info = static_cast<AudioInfo*>(instances->objectForKey(audioId));
        if (!info) continue;
        instances->removeObjectForKey(audioId);
        if (const auto callback = info->getFinishedCallback()) callback(info);
        return;
    }
}

// --- the frame ---

void AudioManager::update(float dt) {
    updateDevice();
    mStarts.clear();
    for (int kind = 0; kind < kindCount; ++kind) {
        mSounds[kind].volume->update(dt);
        for (__Dictionary* instances : walk<__Dictionary>(mSounds[kind].list)) {
            forEach(instances, [&](AudioInfo* info) {
                info->update(dt);
                const int audioId = info->getAudioId();
                if (info->isSilenced()) {
                    AudioEngine::stop(audioId);
                    return instances->removeObjectForKey(audioId);
                }
                const float volume = getHeardVolume(static_cast<Kind>(kind), info);
                if (volume != AudioEngine::getVolume(audioId)) AudioEngine::setVolume(audioId, volume);
            });
        }
    }
}

float AudioManager::getHeardVolume(Kind kind, const AudioInfo* info) const {
    constexpr int variables[] = {norv::data::ProjectVariableSeVolume, norv::data::ProjectVariableVoiceVolume,
                                 norv::data::ProjectVariableBgmVolume};
    return getVolume(kind) * getVariableVolume(variables[kind]) * info->getVolume()->getValue();
}

// All sounds continue at their places on the new device. Their AudioInfo objects stay; only the audio ids are new.
void AudioManager::updateDevice() {
    if (!AudioEngine::checkChangeDevice()) return;
    for (const Sounds& sounds : mSounds) {
        forEachInList(sounds.list,
                      [](AudioInfo* info) { info->setStartTime(AudioEngine::getCurrentTime(info->getAudioId())); });
    }
    AudioEngine::changeDevice();
    for (const Kind kind : {music, soundEffect, voice})
        moveToNewDevice(kind); // music comes first, in case the new device plays fewer sounds
}

void AudioManager::moveToNewDevice(Kind kind) {
    for (__Dictionary* instances : walk<__Dictionary>(mSounds[kind].list)) {
        std::vector<RefPtr<AudioInfo>> playing;
        forEach(instances, [&](AudioInfo* info) { playing.emplace_back(info); });
        instances->removeAllObjects();
        for (const RefPtr<AudioInfo>& info : playing) {
            if (info->isSilenced()) continue;
            if (start(kind, info)) {
                instances->setObject(info, info->getAudioId());
            } else if (const auto callback = info->getFinishedCallback()) {
                callback(info);
            }
        }
    }
}

// --- stopping ---

void AudioManager::stop(Kind kind, int id, float fadeSeconds, int audioId) {
    forEach(findInstances(mSounds[kind].list, id), [=](AudioInfo* info) {
        if (audioId == allInstances || audioId == info->getAudioId()) info->stop(fadeSeconds);
    });
}

void AudioManager::stopAll(Kind kind, float fadeSeconds) {
    forEachInList(mSounds[kind].list, [=](AudioInfo* info) { info->stop(fadeSeconds); });
}

void AudioManager::stopAll(float fadeSeconds) {
    for (const Kind kind : {music, soundEffect, voice}) stopAll(kind, fadeSeconds);
}

void AudioManager::stopBgmNonObject(int id, float fadeSeconds, int audioId) {
    forEach(findInstances(mSounds[music].list, id), [=](AudioInfo* info) {
        if (!info->isOwned() && (audioId == allInstances || audioId == info->getAudioId())) info->stop(fadeSeconds);
    });
}

void AudioManager::stopAllBgmNonObject(float fadeSeconds) {
    forEachInList(mSounds[music].list, [=](AudioInfo* info) {
        if (!info->isOwned()) info->stop(fadeSeconds);
    });
}

void AudioManager::stopOfObject(Kind kind, int id, const norv::Object* owner, float fadeSeconds) {
    forEach(findInstances(mSounds[kind].list, id), [=](AudioInfo* info) { info->stopFor(owner, fadeSeconds); });
}

void AudioManager::stopAllOfObject(Kind kind, const norv::Object* owner, float fadeSeconds) {
    forEachInList(mSounds[kind].list, [=](AudioInfo* info) { info->stopFor(owner, fadeSeconds); });
}

void AudioManager::stopLoops(Kind kind) {
    forEachInList(mSounds[kind].list, [](AudioInfo* info) {
        if (info->getLoop()) info->stop(0);
    });
}

std::vector<RefPtr<AudioManager::AudioInfo>> AudioManager::getSoundsOf(const norv::Object* owner) const {
    std::vector<RefPtr<AudioInfo>> found;
    for (const Sounds& sounds : mSounds) {
        forEachInList(sounds.list, [&](AudioInfo* info) {
            if (info->getObject() == owner) found.emplace_back(info);
        });
    }
    return found;
}

void AudioManager::setPaused(Kind kind, int id, bool paused) {
    forEach(findInstances(mSounds[kind].list, id), [=](AudioInfo* info) { info->setPaused(paused); });
}

void AudioManager::setAllPaused(bool paused) {
    for (const Sounds& sounds : mSounds) {
        forEachInList(sounds.list, [=](AudioInfo* info) { info->setPaused(paused); });
    }
}

// --- volumes ---

void AudioManager::setVolume(Kind kind, float volume, float seconds) { moveTo(mSounds[kind].volume, volume, seconds); }

void AudioManager::setVolume(float volume, float seconds) {
    for (const Kind kind : {soundEffect, voice, music}) setVolume(kind, volume, seconds);
}

float AudioManager::getVariableVolume(int systemVariable) {
    if (systemVariable < norv::data::ProjectVariableBgmVolume ||
        systemVariable > norv::data::ProjectVariableVoiceVolume)
        return 0;
    const norv::data::PlayData* play = norv::data::play();
    return play ? static_cast<float>(play->getCommonVariableData(systemVariable)->getValue() / 100) : 1;
}

FiniteTimeAction* AudioManager::fadeOutBgmVolume(float seconds, float to) const {
    return FadeToBgmVolume::create(seconds, getBgmVolume(), to);
}

// --- questions ---

float AudioManager::getCurrentTime(Kind kind, int id, int audioId) const {
    float time = -1;
    forEach(findInstances(mSounds[kind].list, id), [&](const AudioInfo* info) {
        if (audioId == allInstances || audioId == info->getAudioId())
            time = AudioEngine::getCurrentTime(info->getAudioId());
    });
    return time;
}

bool AudioManager::isPlaying(Kind kind, int id) const {
    const __Dictionary* instances = findInstances(mSounds[kind].list, id);
    return instances && instances->count() > 0;
}

__Array* AudioManager::getIdList(Kind kind) const {
    __Array* ids = __Array::create();
    for (const __Dictionary::Entry& entry : *mSounds[kind].list) {
        if (isPlaying(kind, entry.key)) ids->addObject(__Integer::create(entry.key));
    }
    return ids;
}

bool AudioManager::isAudioEngine() { return AudioEngine::isAudioEngineImpl(); }

void AudioManager::preload(Kind kind, int id, const Preloaded& callback) {
    if (norv::data::SoundData* record = findRecord(kind, id)) AudioEngine::preload(getFile(record), callback);
}

void AudioManager::uncacheAll() { AudioEngine::uncacheAll(); }

// --- one playing sound ---

AudioManager::AudioInfo* AudioManager::AudioInfo::create(int id, int audioId, float volume, bool loop, int pan,
                                                         int pitch) {
    auto* info = new AudioInfo;
    return autoreleaseIf(info->init(id, audioId, volume, loop, pan, pitch), info);
}

bool AudioManager::AudioInfo::init(int id, int audioId, float volume, bool loop, int pan, int pitch) {
    mId = id;
    mAudioId = audioId;
    mVolume = ValueTimer<float>::create(volume);
    mVolume->ease = [](float from, float to, float seconds, float elapsed) {
        return seconds > 0 ? from + (to - from) * (elapsed / seconds) : to;
    };
    mLoop = loop;
    mPan = pan;
    mPitch = pitch;
    return true;
}

void AudioManager::AudioInfo::stop(float fadeSeconds) {
    moveTo(mVolume, 0, fadeSeconds);
    mStopping = true;
}

void AudioManager::AudioInfo::stopFor(const norv::Object* owner, float fadeSeconds) {
    if (getObject() != owner) return;
    stop(fadeSeconds);
    mObject = {};
    mFinishedCallback = nullptr;
}

void AudioManager::AudioInfo::setPaused(bool paused) {
    if (mPaused == paused) return;
    mPaused = paused;
    mVolume->setState(paused ? ValueTimer<float>::paused : ValueTimer<float>::resuming);
    paused ? AudioEngine::pause(mAudioId) : AudioEngine::resume(mAudioId);
}

// --- the fading music ---

FadeToBgmVolume* FadeToBgmVolume::create(float seconds, float from, float to) {
    auto* action = new FadeToBgmVolume;
    return autoreleaseIf(action->initWithDurationVolume(seconds, from, to), action);
}

bool FadeToBgmVolume::initWithDurationVolume(float seconds, float from, float to) {
    mFrom = from;
    mTo = to;
    return initWithDuration(seconds);
}

void FadeToBgmVolume::update(float share) {
    AudioManager::getInstance()->setBgmVolume(mFrom + (mTo - mFrom) * share, 0);
}
