#pragma once

#include "base/Color.h"
#include "base/Rect.h"
#include "data/RecordFields.h"

#include <string>
#include <vector>

// The pictures of objects, effects and particle emitters: animations with their motions, direction variants and frames.
// They are read once with the project and only looked up afterwards. Times are in 1/300 s; in a direction set, bit n
// stands for the direction of key n on the number pad.
namespace norv::data {

class AnimationData;
class TimelineInfoData;

// One keyframe. Scaling is in percent, rotation in degrees.
class FrameData : public cocos2d::Ref {
public:
    enum Interpolate : int { None, Linear, Spline }; // how the values lead to the next frame's values

    static FrameData* create(const json::Value& json) { return createRecord<FrameData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    cocos2d::Color3B getColor() const { return {mR, mG, mB}; }
    cocos2d::Vec2 getScale() const {
        return {static_cast<float>(mScalingX * 0.01), static_cast<float>(mScalingY * 0.01)};
    }
    cocos2d::Vec2 getOffset() const { return {static_cast<float>(mOffsetX), static_cast<float>(mOffsetY)}; }
    cocos2d::Vec2 getCenter() const { return {static_cast<float>(mCenterX), static_cast<float>(mCenterY)}; }

    NORV_FIELD(unsigned int, Id, -1)
    NORV_FIELD(int, FrameCount300, 0)
    NORV_FIELD(Interpolate, InterpType, None)
    NORV_FIELD(bool, PlaySe, false)
    NORV_FIELD(int, PlaySeId, -1)
    NORV_FIELD(bool, PlayVoice, false)
    NORV_FIELD(int, PlayVoiceId, -1)
    NORV_FIELD(bool, CenterOrigin, false)
    NORV_FIELD(double, OriginX, 0)
    NORV_FIELD(double, OriginY, 0)
    NORV_FIELD(double, OffsetX, 0)
    NORV_FIELD(double, OffsetY, 0)
    NORV_FIELD(double, CenterX, 0) // of rotation and scaling
    NORV_FIELD(double, CenterY, 0)
    NORV_FIELD(double, ScalingX, 0)
    NORV_FIELD(double, ScalingY, 0)
    NORV_FIELD(bool, FlipX, false)
    NORV_FIELD(bool, FlipY, false)
    NORV_FIELD(double, Rotation, 0)
    NORV_FIELD(uint8_t, Alpha, 0)
    NORV_FIELD(uint8_t, R, 0)
    NORV_FIELD(uint8_t, G, 0)
    NORV_FIELD(uint8_t, B, 0)
    NORV_FIELD(int, ImageTileX, 0) // the cell of the resource's image
    NORV_FIELD(int, ImageTileY, 0)
};

// One picture that the frames are cut from. An animation can have alternative pictures: one for each resource set.
class ResourceInfoData : public cocos2d::Ref {
public:
    static ResourceInfoData* create(const json::Value& json) { return createRecord<ResourceInfoData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    const std::vector<int>& getImageIdList() const { return mImageIdList; }
    const std::vector<int>& getResourceSetIdList() const { return mResourceSetIdList; } // one for each image id
    int getImageIdByResourceSetId(int resourceSetId) const; // -2 for an unknown set: the caller takes getImageId()

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(bool, Image, false) // an image of the project; otherwise the id names an animation-only resource
    NORV_FIELD(int, ImageId, 0)
    NORV_FIELD(unsigned int, HDivCount, 0) // columns and rows, for ImageData::getCellSize
    NORV_FIELD(unsigned int, VDivCount, 0)

    // --- only for plug-ins: no part of the program calls these ---
    bool compareImage(const ResourceInfoData* other) const; // true when they DIFFER in what they show

private:
    std::vector<int> mImageIdList;
    std::vector<int> mResourceSetIdList;
};

// A motion as seen from a set of directions.
class DirectionData : public cocos2d::Ref {
public:
    static DirectionData* create(const json::Value& json) { return createRecord<DirectionData>(json); }
    static DirectionData* create(AnimationData* animation) { return createRecord<DirectionData>(animation); }
    virtual bool init(AnimationData* animation); // the one direction of a single-motion animation
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    TimelineInfoData* getTimelineInfoData(int id) const;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, DirectionBit, 0)
    NORV_FIELD(bool, AutoGeneration, false) // stands in for all directions that no other variant covers
    NORV_FIELD(bool, YFlip, false)
    NORV_FIELD(int, ResourceInfoId, 0)
    NORV_TEXT(AnimationName)                          // inside the resource's file
    NORV_REF(cocos2d::__Dictionary, TimelineInfoList) // TimelineInfoData by id
    NORV_REF(cocos2d::__Dictionary, FrameList)        // FrameData by id
    NORV_FIELD(int, ImageWidth, 0)
    NORV_FIELD(int, ImageHeight, 0)
};

// One movement, such as walking.
class MotionData : public cocos2d::Ref {
public:
    static MotionData* create(const json::Value& json) { return createRecord<MotionData>(json); }
    static MotionData* create(AnimationData* animation) { return createRecord<MotionData>(animation); }
    virtual bool init(AnimationData* animation); // the one motion of a single-motion animation
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    DirectionData* getDirectionData(int id) const;
    DirectionData* getFirstDirectionData() const; // null without any

    // The variant to show for a set of wanted directions (usually one), given the bit of the direction shown now.
    DirectionData* getDirectionDataByDirectionBit(int wanted, int current) const;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, DispFrameCount300, 0)
    NORV_FIELD(unsigned int, LoopCount, 0)
    NORV_FIELD(bool, InfiniteLoop, false)
    NORV_FIELD(bool, ReversePlay, false)
    NORV_REF(cocos2d::__Dictionary, DirectionList) // DirectionData by id
};

class AnimationData : public cocos2d::Ref {
public:
    enum EnumAnimType : int { Motion, SingleMotion, Particle };
    enum EnumOriginType : int { TopLeft, Center, BottomCenter, Free };

    static AnimationData* create(const json::Value& json) { return createRecord<AnimationData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields(); // of all types

    const std::vector<int>& getResourceSetIdList() const { return mResourceSetIdList; }
    const std::vector<std::string>& getResourceSetNameList() const { return mResourceSetNameList; }

    ResourceInfoData* getResourceInfoData(int id) const; // a negative id gives the first one
    MotionData* getMotionData(int id) const;
    DirectionData* getDirectionData(int motionId, int directionId) const;

    // From the origin to the top-left corner of an image of that size, y upwards.
    cocos2d::Vec2 calcOriginPosition(const cocos2d::Size& size) const;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(EnumAnimType, Type, Motion)
    NORV_FIELD(EnumOriginType, OriginType, TopLeft)
    NORV_FIELD(int, OriginX, 0) // of a free origin, from the top-left corner, y downwards
    NORV_FIELD(int, OriginY, 0)
    NORV_FIELD(int, FrameCount300, 0) // the frame counts belong to a single-motion animation
    NORV_FIELD(bool, InfiniteLoop, false)
    NORV_FIELD(int, LoopCount, 0)
    NORV_FIELD(bool, ReversePlay, false)
    NORV_REF(cocos2d::__Dictionary, ResourceInfoList) // ResourceInfoData by id
    NORV_REF(cocos2d::__Dictionary, MotionList)       // MotionData by id
    NORV_REF(cocos2d::__Dictionary, FrameList)        // FrameData by id, of a single-motion animation
    NORV_REF(cocos2d::__Dictionary, ParticleList)     // AnimeParticleData by id, of a particle animation
    NORV_TEXT(Memo)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
    NORV_TEXT(AnimationName) // inside the resource's file, of a single-motion animation

private:
    void readResourceSets(const json::Value& json);

    std::vector<int> mResourceSetIdList;
    std::vector<std::string> mResourceSetNameList; // one for each id
};

} // namespace norv::data
