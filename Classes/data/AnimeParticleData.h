#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// The settings of one emitter of a particle animation. Times are in 1/300 s, angles in degrees, colours from 0 to 255.
// A dispersion is the random spread round the value before it.
class AnimeParticleData : public cocos2d::Ref {
public:
    static AnimeParticleData* create(const json::Value& json) { return createRecord<AnimeParticleData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_REF(cocos2d::__String, Name) // documents hold none
    NORV_TEXT(Description)
    NORV_FIELD(bool, PlaySe, false)
    NORV_FIELD(int, PlaySeId, 0)
    NORV_FIELD(bool, PlayVoice, false)
    NORV_FIELD(int, PlayVoiceId, 0)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, Loop, false)
    NORV_FIELD(double, EmitVolume, 0)
    NORV_FIELD(bool, InstantEmit, false)
    NORV_FIELD(bool, PreviousEmit, false)
    NORV_FIELD(int, Lifetime300, 0)
    NORV_FIELD(double, LifetimeDispersion, 0)
    NORV_FIELD(double, Direction, 0)
    NORV_FIELD(double, DirectionDispersion, 0)
    NORV_FIELD(bool, DisableAntiAlias, false)
    NORV_FIELD(double, Speed, 0)
    NORV_FIELD(double, SpeedDispersion, 0)
    NORV_FIELD(double, StartSize, 0)
    NORV_FIELD(double, StartSizeDispersion, 0)
    NORV_FIELD(double, EndSize, 0)
    NORV_FIELD(double, EndSizeDispersion, 0)
    NORV_FIELD(double, StartRotation, 0)
    NORV_FIELD(double, StartRotationDispersion, 0)
    NORV_FIELD(double, EndRotation, 0)
    NORV_FIELD(double, EndRotationDispersion, 0)
    NORV_FIELD(bool, EndRotationIsRelative, false) // to the start rotation
    NORV_FIELD(bool, AddMode, false)               // additive blending
    NORV_FIELD(int, EmitterMode, 0)                // 1: particles circle the emitter; otherwise they fly and fall

    // Circling: turns per second, and the distance from the emitter.
    NORV_FIELD(double, Rotations, 0)
    NORV_FIELD(double, RotationsDispersion, 0)
    NORV_FIELD(double, StartRotationWidth, 0)
    NORV_FIELD(double, StartRotationWidthDispersion, 0)
    NORV_FIELD(double, EndRotationWidth, 0)
    NORV_FIELD(double, EndRotationWidthDispersion, 0)

    // Flying.
    NORV_FIELD(double, NormalAccel, 0)
    NORV_FIELD(double, NormalAccelDispersion, 0)
    NORV_FIELD(double, TangentAccel, 0)
    NORV_FIELD(double, TangentAccelDispersion, 0)
    NORV_FIELD(double, GravityDirection, 0)
    NORV_FIELD(double, Gravity, 0)

    NORV_FIELD(double, X, 0) // the emission point; y downwards
    NORV_FIELD(double, XDispersion, 0)
    NORV_FIELD(double, Y, 0)
    NORV_FIELD(double, YDispersion, 0)

    NORV_FIELD(int, StartAlpha, 0)
    NORV_FIELD(int, StartAlphaDispersion, 0)
    NORV_FIELD(int, StartR, 0)
    NORV_FIELD(int, StartRDispersion, 0)
    NORV_FIELD(int, StartG, 0)
    NORV_FIELD(int, StartGDispersion, 0)
    NORV_FIELD(int, StartB, 0)
    NORV_FIELD(int, StartBDispersion, 0)
    NORV_FIELD(int, MiddleAlpha, 0)
    NORV_FIELD(int, MiddleAlphaDispersion, 0)
    NORV_FIELD(int, MiddleR, 0)
    NORV_FIELD(int, MiddleRDispersion, 0)
    NORV_FIELD(int, MiddleG, 0)
    NORV_FIELD(int, MiddleGDispersion, 0)
    NORV_FIELD(int, MiddleB, 0)
    NORV_FIELD(int, MiddleBDispersion, 0)
    NORV_FIELD(int, MiddlePercent, 0) // of the lifetime
    NORV_FIELD(int, EndAlpha, 0)
    NORV_FIELD(int, EndAlphaDispersion, 0)
    NORV_FIELD(int, EndR, 0)
    NORV_FIELD(int, EndRDispersion, 0)
    NORV_FIELD(int, EndG, 0)
    NORV_FIELD(int, EndGDispersion, 0)
    NORV_FIELD(int, EndB, 0)
    NORV_FIELD(int, EndBDispersion, 0)

    NORV_FIELD(int, TemplateId, 0) // a particle image; negative ids are built in
    NORV_FIELD(bool, Check, false) // particles are tested for touching walls
    NORV_FIELD(bool, TouchDisappear, false)
    NORV_FIELD(int, DisappearCount, 0)
    NORV_FIELD(bool, TouchBound, false)
    NORV_FIELD(double, Repulsion, 0)
};

} // namespace norv::data
