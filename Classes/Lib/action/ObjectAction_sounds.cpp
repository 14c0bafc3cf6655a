#include "base/Values.h"
#include "data/ObjectCommands.h"
#include "data/PlayData.h"
#include "data/PlayObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/Scene.h"
#include "Lib/values/Ticks.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"

using namespace cocos2d;

namespace norv {

namespace {

constexpr int everySound = -1; // as id

bool isKind(int soundType) { return soundType >= 0 && soundType < AudioManager::kindCount; }

template<class Command>
int getSoundId(const Command* command) {
    const int ids[] = {command->getSeId(), command->getVoiceId(), command->getBgmId()};
    return ids[command->getSoundType()];
}

} // namespace

void ObjectAction::execActionSoundPlay(data::ObjectCommandSoundPlayData* command) {
    using Play = void (Object::*)(int, bool, int, int, int, float, float);
    static constexpr Play plays[] = {&Object::playSeObject, &Object::playVoiceObject, &Object::playBgmObject};
    if (!isKind(command->getSoundType())) return;
    double start = -1; // the beginning
    if (command->getSpecifyAudioPosition()) {
        GameManager::getInstance()->getVariableValue(command->getAudioPositionVariableObjectId(),
                                                     command->getAudioPositionVariableQualifierId(),
                                                     command->getAudioPositionVariableId(), start, mOwner);
    }
    (mOwner->*plays[command->getSoundType()])(
        getSoundId(command), command->getLoop(), command->getVolume(), command->getPan(), command->getPitch(),
        command->getFadein() ? toSeconds(command->getDuration300()) : 0, static_cast<float>(start));
}

void ObjectAction::execActionSoundStop(data::ObjectCommandSoundStopData* command) {
    if (!isKind(command->getSoundType())) return;
    const auto kind = static_cast<AudioManager::Kind>(command->getSoundType());
    const float seconds = command->getFadeout() ? toSeconds(command->getDuration300()) : 0;
    const int id = getSoundId(command);
    AudioManager* audio = AudioManager::getInstance();
    if (command->getStopOnlySoundByThisObject()) {
        id == everySound ? audio->stopAllOfObject(kind, mOwner, seconds)
                         : audio->stopOfObject(kind, id, mOwner, seconds);
    } else {
        id == everySound ? audio->stopAll(kind, seconds) : audio->stop(kind, id, seconds, AudioManager::allInstances);
    }
}

// Remembers how far the latest sound has played, so that it can go on from there. -1 when nothing plays.
// While a load prepares its scene, the music from before the load still plays: its position says nothing there.
void ObjectAction::execActionSoundPositionRemember(data::ObjectCommandSoundPositionRememberData* command) {
    if (!isKind(command->getSoundType()) || getScene()->getIgnoredUpdateActionFlag()) return;
    const auto kind = static_cast<AudioManager::Kind>(command->getSoundType());
    const AudioManager* audio = AudioManager::getInstance();
    const auto* last = static_cast<__Integer*>(audio->getIdList(kind)->getLastObject());
    const double time = last ? audio->getCurrentTime(kind, last->getValue(), AudioManager::allInstances) : -1;

    const int objectId = command->getVariableObjectId(), id = command->getVariableId();
    if (objectId == commonValues) {
        GameManager* manager = GameManager::getInstance();
        data::PlayVariableData* variable = data::play()->getCommonVariableData(id);
        if (!variable) return;
        variable->setValue(time);
        data::play()->adjustCommonVariableData(variable);
        return manager->commonVariableChanged(id);
    }
    if (objectId == parentOfOwner) return;
    ObjectWalk targets;
    addSelected(objectId, command->getVariableQualifierId(), targets);
    for (const Object* object : targets) {
        data::PlayObjectData* play = object->getPlayObjectData();
        data::PlayVariableData* variable = play->getVariableData(id);
        if (!variable) continue;
        variable->setValue(time);
        play->adjustVariableData(variable);
    }
}

} // namespace norv
