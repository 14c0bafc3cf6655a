#include "data/ObjectCommands_show.h"

#include "data/Json.h"
#include "script/JsProperties.h"

namespace norv::data {

namespace {
using Text = ObjectCommandTextData;
constexpr Field textFields[] = {
    field<&Text::mTextId>("textId", required, -1),
    field<&Text::mColorA>("colorA", required, 255),
    field<&Text::mColorR>("colorR", required, 255),
    field<&Text::mColorG>("colorG", required, 255),
    field<&Text::mColorB>("colorB", required, 255),
    field<&Text::mImageId>("imageId", required, -1),
    field<&Text::mPositionType>("positionType", required),
    field<&Text::mUseConnect>("useConnect", required),
    field<&Text::mConnectId>("connectId", required, -1),
    field<&Text::mAdjustX>("adjustX", required),
    field<&Text::mAdjustY>("adjustY", required),
    field<&Text::mHorzAlign>("horzAlign", required),
    field<&Text::mTopBottomMargin>("topBottomMargin", optional, 10),
    field<&Text::mLeftRightMargin>("leftRightMargin", optional, 10),
    field<&Text::mActionChangeHide>("actionChangeHide", required),
    field<&Text::mKeyId>("keyId", required, -1),
    field<&Text::mObjectStop>("objectStop", required),
    field<&Text::mGameStop>("gameStop", required),
    field<&Text::mPriority>("priority", optional),
    field<&Text::mPriorityType>("priorityType", optional, 1),
};

using Picture = ObjectCommandPictureData;
constexpr Field pictureFields[] = {
    field<&Picture::mDefaultSize>("defaultSize", required, true),
    field<&Picture::mWidth>("width", required, 256),
    field<&Picture::mHeight>("height", required, 256),
    field<&Picture::mPositionType>("positionType", required),
    field<&Picture::mUseConnect>("useConnect", required),
    field<&Picture::mConnectId>("connectId", required, -1),
    field<&Picture::mVertAlign>("vertAlign", required),
    field<&Picture::mHorzAlign>("horzAlign", required),
    field<&Picture::mAdjustX>("adjustX", required),
    field<&Picture::mAdjustY>("adjustY", required),
    field<&Picture::mHideOnObjectActionChange>("hideOnObjectActionChange", optional),
    field<&Picture::mStopObject>("stopObject", required),
    field<&Picture::mStopGame>("stopGame", required),
    field<&Picture::mPriority>("priority", required),
    field<&Picture::mPriorityType>("priorityType", optional, 1),
};

using ShowAt = ObjectCommandShowAtData;
constexpr Field showAtFields[] = {
    field<&ShowAt::mPositionType>("positionType", required),
    field<&ShowAt::mUseConnect>("useConnect", required),
    field<&ShowAt::mConnectId>("connectId", required, -1),
    field<&ShowAt::mAdjustX>("adjustX", required),
    field<&ShowAt::mAdjustY>("adjustY", required),
    field<&ShowAt::mDuration300>("duration300", required, 300),
    field<&ShowAt::mDurationUnlimited>("durationUnlimited", required),
};

using HideOn = ObjectCommandHideOnData;
constexpr Field hideOnFields[] = {
    field<&HideOn::mTargetObjectId>("targetObjectId", required, -1),
    field<&HideOn::mTargetObjectGroup>("targetObjectGroup", required, -1),
    field<&HideOn::mTargettingType>("targettingType", required, 5),
};
} // namespace

FieldTable Text::getFields() { return textFields; }
// Older projects and scripts have one flag "priorityMostFront" for the drawing priority. For texts it says whether
// there is a priority at all, for pictures which one.
bool Text::readRest(const json::Value& own) {
    readFields(this, textFields, own);
    if (json::has(own, "priorityType")) return true;
    mPriority = json::getBool(own, "priorityMostFront");
    mPriorityType = 1;
    return true;
}
bool Text::readRest(void* context, void* object) {
    readScriptFields(this, textFields, context, object);
    if (hasJsProperty(context, object, "priorityType")) return true;
    if (getJsBoolProperty(context, object, "priorityMostFront", &mPriority)) mPriorityType = 1;
    return true;
}

FieldTable Picture::getFields() { return pictureFields; }
bool Picture::readRest(const json::Value& own) {
    readFields(this, pictureFields, own);
    if (!json::has(own, "priorityType")) mPriorityType = json::getBool(own, "priorityMostFront");
    return true;
}
bool Picture::readRest(void* context, void* object) {
    readScriptFields(this, pictureFields, context, object);
    bool mostFront;
    if (hasJsProperty(context, object, "priorityType")) return true;
    if (getJsBoolProperty(context, object, "priorityMostFront", &mostFront)) mPriorityType = mostFront;
    return true;
}

FieldTable ShowAt::getFields() { return showAtFields; }
bool ShowAt::readRest(const json::Value& own) { return readFields(this, showAtFields, own); }
bool ShowAt::readRest(void* context, void* object) { return readScriptFields(this, showAtFields, context, object); }

FieldTable HideOn::getFields() { return hideOnFields; }
bool HideOn::readRest(const json::Value& own) { return readFields(this, hideOnFields, own); }
bool HideOn::readRest(void* context, void* object) {
    readScriptFields(this, hideOnFields, context, object);
    readOlderGroup(context, object, "targetObjectGroup", "targetObjectType", &mTargetObjectGroup);
    return true;
}

FieldTable ObjectCommandMessageShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mTextFlag>("textFlag", required, true),
        field<&Self::mVariableObjectId>("variableObjectId", required, -1),
        field<&Self::mVariableQualifierId>("variableQualifierId", required, -1),
        field<&Self::mVariableId>("variableId", required, -1),
        field<&Self::mFontId>("fontId", required, -1),
        field<&Self::mDigitFlag>("digitFlag", required),
        field<&Self::mDigits>("digits", required),
        field<&Self::mZeroPadding>("zeroPadding", required),
        field<&Self::mComma>("comma", required),
        field<&Self::mWithoutDecimalPlaces>("withoutDecimalPlaces", optional),
        field<&Self::mWindowType>("windowType", required),
        field<&Self::mTemplateId>("templateId", required),
        field<&Self::mWindowTransparency>("windowTransparency", required),
        field<&Self::mWindowWidth>("windowWidth", required, 256),
        field<&Self::mWindowHeight>("windowHeight", required, 256),
        field<&Self::mVertAlign>("vertAlign", required),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
        field<&Self::mCloseByKey>("closeByKey", required),
    };
    return fields;
}

FieldTable ObjectCommandScrollMessageShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mBackgroundType>("backgroundType", required),
        field<&Self::mTemplateId>("templateId", required, 1),
        field<&Self::mBackgroundTransparency>("backgroundTransparency", required),
        field<&Self::mBackgroundWidth>("backgroundWidth", required, 256),
        field<&Self::mBackgroundHeight>("backgroundHeight", required, 256),
        field<&Self::mScrollSpeed>("scrollSpeed", required, 1),
        field<&Self::mScrollUp>("scrollUp", required, true),
        field<&Self::mSpeedUpByKey>("speedUpByKey", required),
    };
    return fields;
}

FieldTable ObjectCommandEffectShowData::getFields() {
    static constexpr Field fields[] = {field<&Self::mEffectId>("effectId", required, -1)};
    return fields;
}

FieldTable ObjectCommandMovieShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mMovieId>("movieId", required, -1),
        field<&Self::mLoop>("loop", required),
        field<&Self::mVolume>("volume", required, 100),
        field<&Self::mFillBlack>("fillBlack", required),
    };
    return fields;
}

FieldTable ObjectCommandImageShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mImageId>("imageId", required, -1),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
        field<&Self::mCloseByOk>("closeByOk", required),
    };
    return fields;
}

FieldTable ObjectCommandParticleShowData::getFields() {
    static constexpr Field fields[] = {field<&Self::mParticleId>("particleId", required, -1)};
    return fields;
}

FieldTable ObjectCommandEffectRemoveData::getFields() {
    static constexpr Field fields[] = {field<&Self::mEffectId>("effectId", required, -2)};
    return fields;
}

FieldTable ObjectCommandParticleRemoveData::getFields() {
    static constexpr Field fields[] = {field<&Self::mParticleId>("particleId", required, -2)};
    return fields;
}

} // namespace norv::data
