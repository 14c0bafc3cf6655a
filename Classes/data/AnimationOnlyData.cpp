#include "data/AnimationOnlyData.h"

#include "data/RecordLists.h"
#include "files/FileUtils.h"

#include <cstdio>

namespace norv::data {

namespace {

const Field infoFields[] = {
    field<&AnimationOnlyData::AnimationInfoData::mName>("name", required),
    field<&AnimationOnlyData::AnimationInfoData::mTotalFrameCount>("totalFrameCount", required),
    field<&AnimationOnlyData::AnimationInfoData::mImageWidth>("imageWidth", optional),
    field<&AnimationOnlyData::AnimationInfoData::mImageHeight>("imageHeight", optional),
    field<&AnimationOnlyData::AnimationInfoData::mOriginX>("originX", optional),
    field<&AnimationOnlyData::AnimationInfoData::mOriginY>("originY", optional),
};

cocos2d::__String* withExtension(const std::string& filename, std::string_view extension) {
    return cocos2d::__String::create(filename.substr(0, filename.rfind('.') + 1).append(extension));
}

} // namespace

FieldTable AnimationOnlyData::AnimationInfoData::getFields() { return infoFields; }
bool AnimationOnlyData::AnimationInfoData::init(const json::Value& json) {
    setKeyframeList(readIntegers(json::member(json, "keyframeList")));
    return readFields(this, infoFields, json);
}

bool AnimationOnlyData::init(const json::Value& json, const std::string& basePath) {
    if (readFolder(this, json, basePath)) return true;
    return json::has(json, "animationInfoList") ? readFile(json, basePath) : readSeparateFile(basePath);
}

bool AnimationOnlyData::readSeparateFile(const std::string& basePath) {
    char name[32];
    std::snprintf(name, sizeof name, "animations/%03d.json", static_cast<int>(mId));
    std::string text = cocos2d::FileUtils::getInstance()->getStringFromFile(basePath + name);
    rapidjson::Document document;
    return json::parse(document, text) && document.IsObject() && readFile(document, basePath);
}

bool AnimationOnlyData::readFile(const json::Value& json, const std::string& basePath) {
    readFilenames(json, basePath);
    recogniseType(json::text(json::member(json, "filename")));
    setAnimationInfoList(readArray<AnimationInfoData>(json::member(json, "animationInfoList")));
    return true;
}

// The document's own name tells the type, so that a project's folder can have any name.
void AnimationOnlyData::recogniseType(std::string_view filename) {
    const auto contains = [&](std::string_view small, std::string_view capital) {
        return filename.find(small) != filename.npos || filename.find(capital) != filename.npos;
    };
    if (contains(".sspj", ".SSPJ")) {
        mDataType = SpriteAnimation;
        setBinFilename(withExtension(mFilename->getValue(), "ssbp"));
    } else if (contains(".gif", ".GIF")) {
        mDataType = Gif;
    } else if (contains(".json", ".JSON")) {
        mDataType = JsonWithAtlas;
        setAtlasFilename(withExtension(mFilename->getValue(), "atlas"));
    }
}

AnimationOnlyData::AnimationInfoData* AnimationOnlyData::getAnimationInfoData(int index) const {
    return mAnimationInfoList ? static_cast<AnimationInfoData*>(mAnimationInfoList->getObjectAtIndex(index)) : nullptr;
}

AnimationOnlyData::AnimationInfoData* AnimationOnlyData::getAnimationInfoData(std::string name) const {
    for (AnimationInfoData* animation : cocos2d::walk<AnimationInfoData>(mAnimationInfoList)) {
        if (animation->getName() == name) return animation;
    }
    return nullptr;
}

} // namespace norv::data
