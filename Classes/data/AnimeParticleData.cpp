#include "data/AnimeParticleData.h"

#include "data/Json.h"

namespace norv::data {

namespace {

const Field particleFields[] = {
    field<&AnimeParticleData::mId>("id", required),
    field<&AnimeParticleData::mDescription>("description", required),
    field<&AnimeParticleData::mPlaySe>("playSe", required),
    field<&AnimeParticleData::mPlaySeId>("playSeId", required),
    field<&AnimeParticleData::mPlayVoice>("playVoice", required),
    field<&AnimeParticleData::mPlayVoiceId>("playVoiceId", required),
    field<&AnimeParticleData::mDuration300>("duration300", required),
    field<&AnimeParticleData::mLoop>("loop", required),
    field<&AnimeParticleData::mEmitVolume>("emitVolume", required),
    field<&AnimeParticleData::mInstantEmit>("instantEmit", required),
    field<&AnimeParticleData::mPreviousEmit>("previousEmit", required),
    field<&AnimeParticleData::mLifetime300>("lifetime300", required),
    field<&AnimeParticleData::mLifetimeDispersion>("lifetimeDispersion", required),
    field<&AnimeParticleData::mDirection>("direction", required),
    field<&AnimeParticleData::mDirectionDispersion>("directionDispersion", required),
    field<&AnimeParticleData::mDisableAntiAlias>("disableAntiAlias", required),
    field<&AnimeParticleData::mSpeed>("speed", required),
    field<&AnimeParticleData::mSpeedDispersion>("speedDispersion", required),
    field<&AnimeParticleData::mStartSize>("startSize", required),
    field<&AnimeParticleData::mStartSizeDispersion>("startSizeDispersion", required),
    field<&AnimeParticleData::mEndSize>("endSize", required),
    field<&AnimeParticleData::mEndSizeDispersion>("endSizeDispersion", required),
    field<&AnimeParticleData::mStartRotation>("startRotation", required),
    field<&AnimeParticleData::mStartRotationDispersion>("startRotationDispersion", required),
    field<&AnimeParticleData::mEndRotation>("endRotation", required),
    field<&AnimeParticleData::mEndRotationDispersion>("endRotationDispersion", required),
    field<&AnimeParticleData::mEndRotationIsRelative>("endRotationIsRelative", required),
    field<&AnimeParticleData::mAddMode>("addMode", required),
    field<&AnimeParticleData::mEmitterMode>("emitterMode", required),
    field<&AnimeParticleData::mRotations>("rotations", required),
    field<&AnimeParticleData::mRotationsDispersion>("rotationsDispersion", required),
    field<&AnimeParticleData::mStartRotationWidth>("startRotationWidth", required),
    field<&AnimeParticleData::mStartRotationWidthDispersion>("startRotationWidthDispersion", required),
    field<&AnimeParticleData::mEndRotationWidth>("endRotationWidth", required),
    field<&AnimeParticleData::mEndRotationWidthDispersion>("endRotationWidthDispersion", required),
    field<&AnimeParticleData::mNormalAccel>("normalAccel", required),
    field<&AnimeParticleData::mNormalAccelDispersion>("normalAccelDispersion", required),
    field<&AnimeParticleData::mTangentAccel>("tangentAccel", required),
    field<&AnimeParticleData::mTangentAccelDispersion>("tangentAccelDispersion", required),
    field<&AnimeParticleData::mGravityDirection>("gravityDirection", required),
    field<&AnimeParticleData::mGravity>("gravity", required),
    field<&AnimeParticleData::mX>("x", required),
    field<&AnimeParticleData::mXDispersion>("xDispersion", required),
    field<&AnimeParticleData::mY>("y", required),
    field<&AnimeParticleData::mYDispersion>("yDispersion", required),
    field<&AnimeParticleData::mStartAlpha>("startAlpha", required),
    field<&AnimeParticleData::mStartAlphaDispersion>("startAlphaDispersion", required),
    field<&AnimeParticleData::mStartR>("startR", required),
    field<&AnimeParticleData::mStartRDispersion>("startRDispersion", required),
    field<&AnimeParticleData::mStartG>("startG", required),
    field<&AnimeParticleData::mStartGDispersion>("startGDispersion", required),
    field<&AnimeParticleData::mStartB>("startB", required),
    field<&AnimeParticleData::mStartBDispersion>("startBDispersion", required),
    field<&AnimeParticleData::mMiddlePercent>("middlePercent", optional),
    field<&AnimeParticleData::mEndAlpha>("endAlpha", required),
    field<&AnimeParticleData::mEndAlphaDispersion>("endAlphaDispersion", required),
    field<&AnimeParticleData::mEndR>("endR", required),
    field<&AnimeParticleData::mEndRDispersion>("endRDispersion", required),
    field<&AnimeParticleData::mEndG>("endG", required),
    field<&AnimeParticleData::mEndGDispersion>("endGDispersion", required),
    field<&AnimeParticleData::mEndB>("endB", required),
    field<&AnimeParticleData::mEndBDispersion>("endBDispersion", required),
    field<&AnimeParticleData::mTemplateId>("templateId", required),
    field<&AnimeParticleData::mCheck>("check", required),
    field<&AnimeParticleData::mTouchDisappear>("touchDisappear", required),
    field<&AnimeParticleData::mDisappearCount>("disappearCount", required),
    field<&AnimeParticleData::mTouchBound>("touchBound", required),
    field<&AnimeParticleData::mRepulsion>("repulsion", required),
};

// Older documents know no middle of life: the colour there is then that of the start.
struct MiddleFromStart {
    const char* key;
    int AnimeParticleData::*middle;
    int AnimeParticleData::*start;
};
const MiddleFromStart middleFromStart[] = {
    {"middleAlpha", &AnimeParticleData::mMiddleAlpha, &AnimeParticleData::mStartAlpha},
    {"middleAlphaDispersion", &AnimeParticleData::mMiddleAlphaDispersion, &AnimeParticleData::mStartAlphaDispersion},
    {"middleR", &AnimeParticleData::mMiddleR, &AnimeParticleData::mStartR},
    {"middleRDispersion", &AnimeParticleData::mMiddleRDispersion, &AnimeParticleData::mStartRDispersion},
    {"middleG", &AnimeParticleData::mMiddleG, &AnimeParticleData::mStartG},
    {"middleGDispersion", &AnimeParticleData::mMiddleGDispersion, &AnimeParticleData::mStartGDispersion},
    {"middleB", &AnimeParticleData::mMiddleB, &AnimeParticleData::mStartB},
    {"middleBDispersion", &AnimeParticleData::mMiddleBDispersion, &AnimeParticleData::mStartBDispersion},
};

} // namespace

FieldTable AnimeParticleData::getFields() { return particleFields; }
bool AnimeParticleData::init(const json::Value& json) {
    readFields(this, particleFields, json);
    for (const auto& [key, middle, start] : middleFromStart) {
        if (!json::read(json::member(json, key), this->*middle)) this->*middle = this->*start;
    }
    return true;
}

} // namespace norv::data
