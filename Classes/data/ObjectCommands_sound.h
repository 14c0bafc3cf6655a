#pragma once

#include "data/ObjectCommandData.h"

// Commands for sound effects, voices and music.
namespace norv::data {

class ObjectCommandSoundPlayData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSoundPlayData)
    NORV_FIELD(EnumSound, SoundType, {})
    NORV_FIELD(int, SeId, -1)
    NORV_FIELD(int, VoiceId, -1)
    NORV_FIELD(int, BgmId, -1)
    NORV_FIELD(bool, Loop, false)
    NORV_FIELD(bool, Fadein, false)
    NORV_FIELD(int, Duration300, 300)
    NORV_FIELD(int, Volume, 100)
    NORV_FIELD(int, Pan, 0)
    NORV_FIELD(int, Pitch, 0)
    NORV_FIELD(bool, SpecifyAudioPosition, false)
    NORV_FIELD(int, AudioPositionVariableObjectId, -1)
    NORV_FIELD(EnumQualifierType, AudioPositionVariableQualifierId, SingleInstance)
    NORV_FIELD(int, AudioPositionVariableId, -1)
};

class ObjectCommandSoundStopData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSoundStopData)
    NORV_FIELD(EnumSound, SoundType, {})
    NORV_FIELD(bool, Fadeout, false)
    NORV_FIELD(int, Duration300, 300)
    NORV_FIELD(int, SeId, -1)
    NORV_FIELD(int, VoiceId, -1)
    NORV_FIELD(int, BgmId, -1)
    NORV_FIELD(bool, StopOnlySoundByThisObject, false)
};

class ObjectCommandSoundPositionRememberData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSoundPositionRememberData)
    NORV_FIELD(EnumSound, SoundType, {})
    NORV_FIELD(int, VariableObjectId, -1)
    NORV_FIELD(EnumQualifierType, VariableQualifierId, SingleInstance)
    NORV_FIELD(int, VariableId, -1)
};

} // namespace norv::data
