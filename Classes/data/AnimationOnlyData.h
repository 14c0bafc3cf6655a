#pragma once

#include "data/ResourceData.h"

namespace norv::data {

// A file that brings its own animations instead of cells of a sprite sheet.
class AnimationOnlyData : public ResourceData {
public:
    enum DataType : int { Unknown, Gif, JsonWithAtlas, SpriteAnimation };

    // One animation inside the file.
    class AnimationInfoData : public cocos2d::Ref {
    public:
        static AnimationInfoData* create(const json::Value& json) { return createRecord<AnimationInfoData>(json); }
        virtual bool init(const json::Value& json);
        static FieldTable getFields();

        NORV_TEXT(Name)
        NORV_FIELD(int, TotalFrameCount, 0)
        NORV_REF(cocos2d::__Array, KeyframeList) // __Integer
        NORV_FIELD(int, ImageWidth, 512)
        NORV_FIELD(int, ImageHeight, 512)
        NORV_FIELD(int, OriginX, 0)
        NORV_FIELD(int, OriginY, 0)
    };

    // Null when the resource's data stand in a separate file that can't be read.
    static AnimationOnlyData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<AnimationOnlyData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);

    AnimationInfoData* getAnimationInfoData(int index) const;
    AnimationInfoData* getAnimationInfoData(std::string name) const; // the first of that name
    DataType getDataType() const { return mDataType; }

    NORV_REF(cocos2d::__Array, AnimationInfoList)
    NORV_TEXT(BinFilename)   // the file to load for a sprite-animation project
    NORV_TEXT(AtlasFilename) // beside a JSON animation

private:
    bool readSeparateFile(const std::string& basePath);
    bool readFile(const json::Value& json, const std::string& basePath);
    void recogniseType(std::string_view filename);

    DataType mDataType = Unknown;
};

} // namespace norv::data
