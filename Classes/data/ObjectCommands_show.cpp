#include "data/ObjectCommands_show.h"

#include "data/Json.h"
#include "script/JsProperties.h"

namespace norv::data {

namespace {

// Older projects and scripts have one flag "priorityMostFront" for the drawing priority. For texts it says whether
// there is a priority at all, for pictures and movies which one.
template<class Text>
void readTextPriority(Text* text, const json::Value& own) {
    if (json::has(own, "priorityType")) return;
    text->setPriority(json::getBool(own, "priorityMostFront"));
    text->setPriorityType(1);
}
template<class Text>
void readTextPriority(Text* text, void* context, void* object) {
    bool mostFront;
    if (hasJsProperty(context, object, "priorityType")) return;
    if (!getJsBoolProperty(context, object, "priorityMostFront", &mostFront)) return;
    text->setPriority(mostFront);
    text->setPriorityType(1);
}
template<class Picture>
void readPicturePriority(Picture* picture, const json::Value& own) {
    if (!json::has(own, "priorityType")) picture->setPriorityType(json::getBool(own, "priorityMostFront"));
}
template<class Picture>
void readPicturePriority(Picture* picture, void* context, void* object) {
    bool mostFront;
    if (hasJsProperty(context, object, "priorityType")) return;
    if (getJsBoolProperty(context, object, "priorityMostFront", &mostFront)) picture->setPriorityType(mostFront);
}

} // namespace

FieldTable ObjectCommandMessageShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mTextFlag>("textFlag", required, true),
        field<&Self::mTextId>("textId", required, -1),
        field<&Self::mVariableObjectId>("variableObjectId", required, -1),
        field<&Self::mVariableQualifierId>("variableQualifierId", required, -1),
        field<&Self::mVariableId>("variableId", required, -1),
        field<&Self::mFontId>("fontId", required, -1),
        field<&Self::mDigitFlag>("digitFlag", required),
        field<&Self::mDigits>("digits", required),
        field<&Self::mZeroPadding>("zeroPadding", required),
        field<&Self::mComma>("comma", required),
        field<&Self::mWithoutDecimalPlaces>("withoutDecimalPlaces", optional),
        field<&Self::mColorA>("colorA", required, 255),
        field<&Self::mColorR>("colorR", required, 255),
        field<&Self::mColorG>("colorG", required, 255),
        field<&Self::mColorB>("colorB", required, 255),
        field<&Self::mWindowType>("windowType", required),
        field<&Self::mTemplateId>("templateId", required),
        field<&Self::mImageId>("imageId", required, -1),
        field<&Self::mWindowTransparency>("windowTransparency", required),
        field<&Self::mWindowWidth>("windowWidth", required, 256),
        field<&Self::mWindowHeight>("windowHeight", required, 256),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mTopBottomMargin>("topBottomMargin", optional, 10),
        field<&Self::mLeftRightMargin>("leftRightMargin", optional, 10),
        field<&Self::mHorzAlign>("horzAlign", required),
        field<&Self::mVertAlign>("vertAlign", required),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
        field<&Self::mActionChangeHide>("actionChangeHide", required),
        field<&Self::mCloseByKey>("closeByKey", required),
        field<&Self::mKeyId>("keyId", required, -1),
        field<&Self::mObjectStop>("objectStop", required),
        field<&Self::mGameStop>("gameStop", required),
        field<&Self::mPriority>("priority", optional),
        field<&Self::mPriorityType>("priorityType", optional, 1),
    };
    return fields;
}

bool ObjectCommandMessageShowData::readRest(const json::Value& own) {
    readTextPriority(this, own);
    return true;
}
bool ObjectCommandMessageShowData::readRest(void* context, void* object) {
    readTextPriority(this, context, object);
    return true;
}

FieldTable ObjectCommandScrollMessageShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mTextId>("textId", required, -1),
        field<&Self::mColorA>("colorA", required, 255),
        field<&Self::mColorR>("colorR", required, 255),
        field<&Self::mColorG>("colorG", required, 255),
        field<&Self::mColorB>("colorB", required, 255),
        field<&Self::mBackgroundType>("backgroundType", required),
        field<&Self::mTemplateId>("templateId", required, 1),
        field<&Self::mImageId>("imageId", required, -1),
        field<&Self::mBackgroundTransparency>("backgroundTransparency", required),
        field<&Self::mBackgroundWidth>("backgroundWidth", required, 256),
        field<&Self::mBackgroundHeight>("backgroundHeight", required, 256),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mHorzAlign>("horzAlign", required),
        field<&Self::mTopBottomMargin>("topBottomMargin", optional, 10),
        field<&Self::mLeftRightMargin>("leftRightMargin", optional, 10),
        field<&Self::mScrollSpeed>("scrollSpeed", required, 1),
        field<&Self::mScrollUp>("scrollUp", required, true),
        field<&Self::mActionChangeHide>("actionChangeHide", required),
        field<&Self::mSpeedUpByKey>("speedUpByKey", required),
        field<&Self::mKeyId>("keyId", required, -1),
        field<&Self::mObjectStop>("objectStop", required),
        field<&Self::mGameStop>("gameStop", required),
        field<&Self::mPriority>("priority", optional),
        field<&Self::mPriorityType>("priorityType", optional, 1),
    };
    return fields;
}

bool ObjectCommandScrollMessageShowData::readRest(const json::Value& own) {
    readTextPriority(this, own);
    return true;
}
bool ObjectCommandScrollMessageShowData::readRest(void* context, void* object) {
    readTextPriority(this, context, object);
    return true;
}

FieldTable ObjectCommandEffectShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mEffectId>("effectId", required, -1),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
    };
    return fields;
}

FieldTable ObjectCommandMovieShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mMovieId>("movieId", required, -1),
        field<&Self::mLoop>("loop", required),
        field<&Self::mVolume>("volume", required, 100),
        field<&Self::mDefaultSize>("defaultSize", required, true),
        field<&Self::mWidth>("width", required, 256),
        field<&Self::mHeight>("height", required, 256),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mVertAlign>("vertAlign", required),
        field<&Self::mHorzAlign>("horzAlign", required),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mHideOnObjectActionChange>("hideOnObjectActionChange", optional),
        field<&Self::mStopObject>("stopObject", required),
        field<&Self::mStopGame>("stopGame", required),
        field<&Self::mFillBlack>("fillBlack", required),
        field<&Self::mPriority>("priority", required),
        field<&Self::mPriorityType>("priorityType", optional, 1),
    };
    return fields;
}

bool ObjectCommandMovieShowData::readRest(const json::Value& own) {
    readPicturePriority(this, own);
    return true;
}
bool ObjectCommandMovieShowData::readRest(void* context, void* object) {
    readPicturePriority(this, context, object);
    return true;
}

FieldTable ObjectCommandImageShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mImageId>("imageId", required, -1),
        field<&Self::mDefaultSize>("defaultSize", required, true),
        field<&Self::mWidth>("width", required, 256),
        field<&Self::mHeight>("height", required, 256),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mVertAlign>("vertAlign", optional),
        field<&Self::mHorzAlign>("horzAlign", optional),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
        field<&Self::mHideOnObjectActionChange>("hideOnObjectActionChange", optional),
        field<&Self::mCloseByOk>("closeByOk", required),
        field<&Self::mStopObject>("stopObject", required),
        field<&Self::mStopGame>("stopGame", required),
        field<&Self::mPriority>("priority", required),
        field<&Self::mPriorityType>("priorityType", optional, 1),
    };
    return fields;
}

bool ObjectCommandImageShowData::readRest(const json::Value& own) {
    readPicturePriority(this, own);
    return true;
}
bool ObjectCommandImageShowData::readRest(void* context, void* object) {
    readPicturePriority(this, context, object);
    return true;
}

FieldTable ObjectCommandParticleShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mParticleId>("particleId", required, -1),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
        field<&Self::mPositionType>("positionType", required),
    };
    return fields;
}

FieldTable ObjectCommandEffectRemoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mEffectId>("effectId", required, -2),
        field<&Self::mTargetObjectId>("targetObjectId", required, -1),
        field<&Self::mTargetObjectGroup>("targetObjectGroup", required, -1),
        field<&Self::mTargettingType>("targettingType", required, 5),
    };
    return fields;
}

bool ObjectCommandEffectRemoveData::readRest(void* context, void* object) {
    readOlderGroup(context, object, "targetObjectGroup", "targetObjectType", &mTargetObjectGroup);
    return true;
}

FieldTable ObjectCommandParticleRemoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mParticleId>("particleId", required, -2),
        field<&Self::mTargetObjectId>("targetObjectId", required, -1),
        field<&Self::mTargetObjectGroup>("targetObjectGroup", required, -1),
        field<&Self::mTargettingType>("targettingType", required, 5),
    };
    return fields;
}

bool ObjectCommandParticleRemoveData::readRest(void* context, void* object) {
    readOlderGroup(context, object, "targetObjectGroup", "targetObjectType", &mTargetObjectGroup);
    return true;
}

} // namespace norv::data
