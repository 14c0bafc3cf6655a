#include "Lib/object/Object.h"
#include "manager/AudioManager.h"

namespace norv {

namespace {

AudioManager* sounds() { return AudioManager::getInstance(); }

void give(AudioManager::AudioInfo* sound, Object* owner) {
    if (sound) sound->setObject(owner);
}

} // namespace

void Object::playSeObject(int id) { give(sounds()->playSe(id), this); }
void Object::playVoiceObject(int id) { give(sounds()->playVoice(id), this); }
void Object::playBgmObject(int id) { give(sounds()->playBgm(id, true), this); }

// KIND_OF_SOUND(Se, ...) defines playSeObject, stopSeObject and stopAllSeObject.
#define KIND_OF_SOUND(Name, kind)                                                                                      \
    void Object::play##Name##Object(int id, bool loop, int volume, int pan, int pitch, float fadeSeconds,              \
                                    float startSeconds) {                                                              \
        give(sounds()->play(kind, id, loop, volume, pan, pitch, fadeSeconds, startSeconds), this);                     \
    }                                                                                                                  \
    void Object::stop##Name##Object(int id, float fadeSeconds) {                                                       \
        sounds()->stopOfObject(kind, id, this, fadeSeconds);                                                           \
    }                                                                                                                  \
    void Object::stopAll##Name##Object(float fadeSeconds) { sounds()->stopAllOfObject(kind, this, fadeSeconds); }

KIND_OF_SOUND(Se, AudioManager::soundEffect)
KIND_OF_SOUND(Voice, AudioManager::voice)
KIND_OF_SOUND(Bgm, AudioManager::music)

} // namespace norv
