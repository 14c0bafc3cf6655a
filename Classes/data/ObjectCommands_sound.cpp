#include "data/ObjectCommands_sound.h"

namespace norv::data {

FieldTable ObjectCommandSoundPlayData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mSoundType>("soundType", required),
        field<&Self::mSeId>("seId", required, -1),
        field<&Self::mVoiceId>("voiceId", required, -1),
        field<&Self::mBgmId>("bgmId", required, -1),
        field<&Self::mLoop>("loop", optional),
        field<&Self::mFadein>("fadein", optional),
        field<&Self::mDuration300>("duration300", optional, 300),
        field<&Self::mVolume>("volume", optional, 100),
        field<&Self::mPan>("pan", optional),
        field<&Self::mPitch>("pitch", optional),
        field<&Self::mSpecifyAudioPosition>("specifyAudioPosition", optional),
        field<&Self::mAudioPositionVariableObjectId>("audioPositionVariableObjectId", optional, -1),
        field<&Self::mAudioPositionVariableQualifierId>("audioPositionVariableQualifierId", optional, -1),
        field<&Self::mAudioPositionVariableId>("audioPositionVariableId", optional, -1),
    };
    return fields;
}

FieldTable ObjectCommandSoundStopData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mSoundType>("soundType", required),
        field<&Self::mFadeout>("fadeout", optional),
        field<&Self::mDuration300>("duration300", optional, 300),
        field<&Self::mSeId>("seId", optional, -1),
        field<&Self::mVoiceId>("voiceId", optional, -1),
        field<&Self::mBgmId>("bgmId", optional, -1),
        field<&Self::mStopOnlySoundByThisObject>("stopOnlySoundByThisObject", optional),
    };
    return fields;
}

FieldTable ObjectCommandSoundPositionRememberData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mSoundType>("soundType", required),
        field<&Self::mVariableObjectId>("variableObjectId", required, -1),
        field<&Self::mVariableQualifierId>("variableQualifierId", required, -1),
        field<&Self::mVariableId>("variableId", required, -1),
    };
    return fields;
}

} // namespace norv::data
