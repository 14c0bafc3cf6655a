#pragma once

#include "data/ObjectCommandData.h"

// Commands that put texts, pictures, movies, effects and particles on the screen.
namespace norv::data {

// The fields of both texts in a window and scrolling texts.
class ObjectCommandTextData : public ObjectCommandData {
public:
    static FieldTable getFields();
    enum EnumHorzAlign : int { AlignLeft, AlignCentre, AlignRight };

    NORV_FIELD(int, TextId, 0)
    NORV_FIELD(int, ColorA, 0)
    NORV_FIELD(int, ColorR, 0)
    NORV_FIELD(int, ColorG, 0)
    NORV_FIELD(int, ColorB, 0)
    NORV_FIELD(int, ImageId, 0)
    NORV_FIELD(EnumPosition, PositionType, {})
    NORV_FIELD(bool, UseConnect, false)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(EnumHorzAlign, HorzAlign, {})
    NORV_FIELD(int, TopBottomMargin, 0)
    NORV_FIELD(int, LeftRightMargin, 0)
    NORV_FIELD(bool, ActionChangeHide, false)
    NORV_FIELD(int, KeyId, 0)
    NORV_FIELD(bool, ObjectStop, false)
    NORV_FIELD(bool, GameStop, false)
    NORV_FIELD(bool, Priority, false)
    NORV_FIELD(int, PriorityType, 0)

    bool stopsObjects() const override { return getObjectStop() || getGameStop(); }
    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

// The fields of both images and movies.
class ObjectCommandPictureData : public ObjectCommandData {
public:
    static FieldTable getFields();
    enum EnumHorzAlign : int { AlignCentre, AlignLeft, AlignRight };
    enum EnumVertAlign : int { AlignMiddle, AlignTop, AlignBottom };

    NORV_FIELD(bool, DefaultSize, false)
    NORV_FIELD(int, Width, 0)
    NORV_FIELD(int, Height, 0)
    NORV_FIELD(EnumPosition, PositionType, {})
    NORV_FIELD(bool, UseConnect, false)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(EnumVertAlign, VertAlign, {})
    NORV_FIELD(EnumHorzAlign, HorzAlign, {})
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(bool, HideOnObjectActionChange, false)
    NORV_FIELD(bool, StopObject, false)
    NORV_FIELD(bool, StopGame, false)
    NORV_FIELD(bool, Priority, false)
    NORV_FIELD(int, PriorityType, 0)

    bool stopsObjects() const override { return getStopObject() || getStopGame(); }
    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandMessageShowData : public ObjectCommandTextData {
    NORV_SCRIPT_RECORD(ObjectCommandMessageShowData)
    enum EnumWindow : int { NoWindow = -1, TemplateWindow, ImageWindow };
    enum EnumWindowTemplate : int { BlackWithBorder, Black, White };
    enum EnumVertAlign : int { AlignTop, AlignMiddle, AlignBottom };

    NORV_FIELD(bool, TextFlag, false)
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableQualifierId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(int, FontId, 0)
    NORV_FIELD(bool, DigitFlag, false)
    NORV_FIELD(int, Digits, 0)
    NORV_FIELD(bool, ZeroPadding, false)
    NORV_FIELD(bool, Comma, false)
    NORV_FIELD(bool, WithoutDecimalPlaces, false)
    NORV_FIELD(EnumWindow, WindowType, {})
    NORV_FIELD(EnumWindowTemplate, TemplateId, {})
    NORV_FIELD(int, WindowTransparency, 0)
    NORV_FIELD(int, WindowWidth, 0)
    NORV_FIELD(int, WindowHeight, 0)
    NORV_FIELD(EnumVertAlign, VertAlign, {})
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, DurationUnlimited, false)
    NORV_FIELD(bool, CloseByKey, false)
    bool stopsObjects() const override {
        return ObjectCommandTextData::stopsObjects() && (getCloseByKey() || !getDurationUnlimited());
    }
};

class ObjectCommandScrollMessageShowData : public ObjectCommandTextData {
    NORV_SCRIPT_RECORD(ObjectCommandScrollMessageShowData)
    enum EnumBackground : int { NoBackground = -1, TemplateBackground, ImageBackground };
    enum EnumBackgroundTemplate : int { BlackWithBorder, Black, White };

    NORV_FIELD(EnumBackground, BackgroundType, {})
    NORV_FIELD(EnumBackgroundTemplate, TemplateId, {})
    NORV_FIELD(int, BackgroundTransparency, 0)
    NORV_FIELD(int, BackgroundWidth, 0)
    NORV_FIELD(int, BackgroundHeight, 0)
    NORV_FIELD(double, ScrollSpeed, 0)
    NORV_FIELD(bool, ScrollUp, false)
    NORV_FIELD(bool, SpeedUpByKey, false)
};

// Where and how long effects and particles are seen.
class ObjectCommandShowAtData : public ObjectCommandData {
public:
    static FieldTable getFields();
    NORV_FIELD(EnumPosition, PositionType, {})
    NORV_FIELD(bool, UseConnect, false)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, DurationUnlimited, false)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandEffectShowData : public ObjectCommandShowAtData {
    NORV_SCRIPT_RECORD(ObjectCommandEffectShowData)
    NORV_FIELD(int, EffectId, 0)
};

class ObjectCommandMovieShowData : public ObjectCommandPictureData {
    NORV_SCRIPT_RECORD(ObjectCommandMovieShowData)
    NORV_FIELD(int, MovieId, 0)
    NORV_FIELD(bool, Loop, false)
    NORV_FIELD(int, Volume, 0)
    NORV_FIELD(bool, FillBlack, false)
    bool stopsObjects() const override { return ObjectCommandPictureData::stopsObjects() && !getLoop(); }
};

class ObjectCommandImageShowData : public ObjectCommandPictureData {
    NORV_SCRIPT_RECORD(ObjectCommandImageShowData)
    NORV_FIELD(int, ImageId, 0)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, DurationUnlimited, false)
    NORV_FIELD(bool, CloseByOk, false)
    bool stopsObjects() const override {
        return ObjectCommandPictureData::stopsObjects() && (getCloseByOk() || !getDurationUnlimited());
    }
};

class ObjectCommandParticleShowData : public ObjectCommandShowAtData {
    NORV_SCRIPT_RECORD(ObjectCommandParticleShowData)
    NORV_FIELD(int, ParticleId, 0)
};

// On which objects effects and particles end.
class ObjectCommandHideOnData : public ObjectCommandData {
public:
    static FieldTable getFields();
    NORV_FIELD(int, TargetObjectId, 0)
    NORV_FIELD(int, TargetObjectGroup, 0)
    NORV_FIELD(EnumTargettingType, TargettingType, {})

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandEffectRemoveData : public ObjectCommandHideOnData {
    NORV_SCRIPT_RECORD(ObjectCommandEffectRemoveData)
    NORV_FIELD(int, EffectId, 0)
};

class ObjectCommandParticleRemoveData : public ObjectCommandHideOnData {
    NORV_SCRIPT_RECORD(ObjectCommandParticleRemoveData)
    static constexpr int ALL_PARTICLE = -2;
    static constexpr int NO_PARTICLE_TARGET = -1;

    NORV_FIELD(int, ParticleId, 0)
};

} // namespace norv::data
