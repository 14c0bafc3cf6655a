#pragma once

#include "base/Containers.h"
#include "graph/Action.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"
#include "Lib/values/ValueTimers.h"

#include <functional>
#include <unordered_map>

namespace norv::data {
class SoundData;
class SoundSettingData;
} // namespace norv::data

// Plays the music (BGM), sound effects (SE) and voices of the project. The volume of a sound is the product of three:
// that of its kind, that of the kind's common variable, and its own, which fades.
//
// Ids of sounds are those of the project's records; a sound may play several times at once, each with an audio id.
class AudioManager : public cocos2d::Ref {
public:
    enum Kind { soundEffect, voice, music, kindCount }; // numbered as in the commands of games
    static constexpr int allInstances = -1;             // as audio id: all instances of a sound

    class AudioInfo;
    using Preloaded = std::function<void(bool)>;

    static AudioManager* getInstance(); // after the first call, the manager is updated in every turn
    static void purge();                // stops all sounds
    virtual bool init(const norv::data::SoundSettingData* settings);

    // Null when nothing plays: for unknown ids, missing files, and a sound effect that was started too often in this
    // frame. A volume (percent), pan or pitch of 0 stands for the value in the sound's record, because games rely on
    // it.
    AudioInfo* play(Kind kind, int id, bool loop, int volume, int pan, int pitch, float fadeSeconds,
                    float startSeconds);
    AudioInfo* playBgm(int id, bool loop) { return play(music, id, loop, 0, 0, 0, 0, 0); }
    AudioInfo* playSe(int id) { return playAsRecorded(soundEffect, id); }
    AudioInfo* playVoice(int id) { return playAsRecorded(voice, id); }

    // A sound that fades out can't be continued. It counts as playing until it is silent.
    void stop(Kind kind, int id, float fadeSeconds, int audioId);
    void stopAll(Kind kind, float fadeSeconds);
    void stopAll(float fadeSeconds);
    void stopLoops(Kind kind); // stops looping sounds at once; others play to their end
    void stopAllBgmNonObject(float fadeSeconds);
    void stopOfObject(Kind kind, int id, const norv::Object* owner, float fadeSeconds);
    void stopAllOfObject(Kind kind, const norv::Object* owner, float fadeSeconds);
    std::vector<cocos2d::RefPtr<AudioInfo>> getSoundsOf(const norv::Object* owner) const;

    void setPaused(Kind kind, int id, bool paused);
    void pauseAll() { setAllPaused(true); }
    void resumeAll() { setAllPaused(false); }

    float getVolume(Kind kind) const { return mMute ? 0 : mSounds[kind].volume->getValue(); } // 0 to 1
    void setVolume(Kind kind, float volume, float seconds); // a change over time begins with the next frame
    void setVolume(float volume, float seconds);            // sets the volume of all three kinds
    static float getVariableVolume(int systemVariable);     // 0 to 1

    // Seconds from the sound's beginning; -1 when it doesn't play.
    float getCurrentTime(Kind kind, int id, int audioId) const;
    cocos2d::__Array* getIdList(Kind kind) const; // a new list of __Integer: the sounds that play
    // Dictionaries by id. Each holds the AudioInfo objects of a sound by audio id, and stays when it is empty.
    cocos2d::__Dictionary* getList(Kind kind) const { return mSounds[kind].list; }
    bool isPlaying(Kind kind, int id) const;

    void preload(Kind kind, int id, const Preloaded& callback); // for unknown ids, the callback isn't called
    void preloadSe(int id) { preload(soundEffect, id, nullptr); }
    static void uncacheAll();

    virtual void update(float dt);

    // The same functions for each kind by its own name:
    //     void stopSe(int id, float fadeSeconds, int audioId) { stop(soundEffect, id, fadeSeconds, audioId); }
#define NORV_KIND_OF_SOUND(Name, kind)                                                                                 \
    AudioInfo* play##Name(int id, bool loop, int volume, int pan, int pitch, float fadeSeconds, float startSeconds) {  \
        return play(kind, id, loop, volume, pan, pitch, fadeSeconds, startSeconds);                                    \
    }                                                                                                                  \
    void stop##Name(int id, float fadeSeconds, int audioId) { stop(kind, id, fadeSeconds, audioId); }                  \
    void stopAll##Name(float fadeSeconds) { stopAll(kind, fadeSeconds); }                                              \
    void pause##Name(int id) { setPaused(kind, id, true); }                                                            \
    void resume##Name(int id) { setPaused(kind, id, false); }                                                          \
    float get##Name##Volume() const { return getVolume(kind); }                                                        \
    void set##Name##Volume(float volume, float seconds) { setVolume(kind, volume, seconds); }                          \
    float get##Name##CurrentTime(int id, int audioId) const { return getCurrentTime(kind, id, audioId); }              \
    cocos2d::__Array* get##Name##IdList() const { return getIdList(kind); }                                            \
    cocos2d::__Dictionary* get##Name##List() const { return getList(kind); }                                           \
    bool isPlaying##Name(int id) const { return isPlaying(kind, id); }                                                 \
    void preload##Name(int id, const Preloaded& callback) { preload(kind, id, callback); }

    NORV_KIND_OF_SOUND(Se, soundEffect)
    NORV_KIND_OF_SOUND(Voice, voice)
    NORV_KIND_OF_SOUND(Bgm, music)
#undef NORV_KIND_OF_SOUND

    NORV_PROPERTY(bool, Mute, false)

public:
    // --- only for plug-ins: no part of the program calls these ---
    void stopBgmNonObject(int id, float fadeSeconds, int audioId); // leaves music that belongs to an object
    static bool isAudioEngine();                                   // whether there is a sound device
    cocos2d::FiniteTimeAction* fadeOutBgmVolume(float seconds, float to) const; // for the caller to run

private:
    struct Sounds {
        cocos2d::RefPtr<cocos2d::__Dictionary> list = cocos2d::__Dictionary::create();
        cocos2d::RefPtr<norv::ValueTimer<float>> volume = norv::ValueTimer<float>::create(1);
    };

    AudioInfo* playAsRecorded(Kind kind, int id);
    bool start(Kind kind, AudioInfo* info); // starts the sound on the device, at its present place
    void finish(Kind kind, int audioId);    // called when the sound has come to its end
    void makeRoom();
    void updateDevice();
    void moveToNewDevice(Kind kind);
    void setAllPaused(bool paused);
    float getHeardVolume(Kind kind, const AudioInfo* info) const;

    Sounds mSounds[kindCount];
    std::unordered_map<int, int> mStarts; // number of starts of each sound effect in this frame
};

// One playing sound.
class AudioManager::AudioInfo : public cocos2d::Ref {
public:
    static AudioInfo* create(int id, int audioId, float volume, bool loop, int pan, int pitch);
    virtual bool init(int id, int audioId, float volume, bool loop, int pan, int pitch);
    virtual void update(float dt) { mVolume->update(dt); }

    void stop(float fadeSeconds);
    // Does nothing for another owner; afterwards, the sound belongs to no object.
    void stopFor(const norv::Object* owner, float fadeSeconds);
    bool isStopping() const { return mStopping; }
    bool isSilenced() const { return mStopping && mVolume->getValue() == 0; }
    void setPaused(bool paused);
    bool isPaused() const { return mPaused; }

    norv::Object* getObject() const { return mObject.get(); } // the owner; null when there is none any more
    void setObject(norv::Object* object) { mObject = object; }
    bool isOwned() const { return mFinishedCallback || mObject; }

    NORV_PROPERTY(bool, IsRenewed, false) // set by code that plays the sound again after a load; saves leave it out
    NORV_PROPERTY(int, Id, -1)
    NORV_PROPERTY(int, AudioId, -1)
    NORV_RETAINED(norv::ValueTimer<float>, Volume) // 0 to 1
    NORV_PROPERTY(bool, Loop, false)
    NORV_PROPERTY(int, Pan, 0)                                           // as requested; 0 is the value in the record
    NORV_PROPERTY(int, Pitch, 0)                                         // as requested; 0 is the value in the record
    NORV_PROPERTY(float, StartTime, 0)                                   // seconds
    NORV_PROPERTY(std::function<void(AudioInfo*)>, FinishedCallback, {}) // called when the sound ends by itself

    // --- only for plug-ins: no part of the program reads these fields ---
    // The loop that the file names, in seconds, or -1; the device itself jumps back.
    NORV_PROPERTY(float, LoopStartTime, -1)
    NORV_PROPERTY(float, LoopEndTime, -1)

private:
    norv::ObjectRef mObject;
    bool mStopping = false;
    bool mPaused = false;
};

// Changes the volume of the music over time.
class FadeToBgmVolume : public cocos2d::ActionInterval {
public:
    static FadeToBgmVolume* create(float seconds, float from, float to);
    virtual bool initWithDurationVolume(float seconds, float from, float to);
    void update(float share) override;
    FadeToBgmVolume* clone() const override { return create(getDuration(), mFrom, mTo); }

private:
    float mFrom = 0;
    float mTo = 0;
};
