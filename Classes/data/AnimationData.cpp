#include "data/AnimationData.h"

#include "data/AnimeParticleData.h"
#include "data/RecordLists.h"
#include "data/TimelineInfoData.h"

#include <algorithm>

namespace norv::data {

using cocos2d::__Dictionary;
using cocos2d::walk;

namespace {

template<class Record>
Record* find(const __Dictionary* records, int id) {
    return records ? static_cast<Record*>(records->objectForKey(id)) : nullptr;
}

template<class Record>
Record* first(const __Dictionary* records) {
    for (Record* record : walk<Record>(records)) return record;
    return nullptr;
}

__Dictionary* only(cocos2d::Ref* record, int id) {
    __Dictionary* records = __Dictionary::create();
    records->setObject(record, id);
    return records;
}

const Field frameFields[] = {
    field<&FrameData::mId>("id", required),
    field<&FrameData::mFrameCount300>("frameCount300", required),
    field<&FrameData::mInterpType>("interpType", required),
    field<&FrameData::mPlaySe>("playSe", required),
    field<&FrameData::mPlaySeId>("playSeId", required),
    field<&FrameData::mPlayVoice>("playVoice", required),
    field<&FrameData::mPlayVoiceId>("playVoiceId", required),
    field<&FrameData::mCenterOrigin>("centerOrigin", required),
    field<&FrameData::mOriginX>("originX", required),
    field<&FrameData::mOriginY>("originY", required),
    field<&FrameData::mOffsetX>("offsetX", required),
    field<&FrameData::mOffsetY>("offsetY", required),
    field<&FrameData::mCenterX>("centerX", required),
    field<&FrameData::mCenterY>("centerY", required),
    field<&FrameData::mScalingX>("scalingX", required),
    field<&FrameData::mScalingY>("scalingY", required),
    field<&FrameData::mFlipX>("flipX", required),
    field<&FrameData::mFlipY>("flipY", required),
    field<&FrameData::mRotation>("rotation", required),
    field<&FrameData::mAlpha>("alpha", required),
    field<&FrameData::mR>("r", required),
    field<&FrameData::mG>("g", required),
    field<&FrameData::mB>("b", required),
    field<&FrameData::mImageTileX>("imageTileX", required),
    field<&FrameData::mImageTileY>("imageTileY", required),
};

const Field resourceFields[] = {
    field<&ResourceInfoData::mId>("id", required),
    field<&ResourceInfoData::mImage>("image", required),
    field<&ResourceInfoData::mImageId>("imageId", required),
    field<&ResourceInfoData::mHDivCount>("hdivCount", required),
    field<&ResourceInfoData::mVDivCount>("vdivCount", required),
};

const Field directionFields[] = {
    field<&DirectionData::mId>("id", required),
    field<&DirectionData::mName>("name", required),
    field<&DirectionData::mDirectionBit>("directionBit", required),
    field<&DirectionData::mAutoGeneration>("autoGeneration", required),
    field<&DirectionData::mYFlip>("yFlip", required),
    field<&DirectionData::mResourceInfoId>("resourceInfoId", required),
    field<&DirectionData::mAnimationName>("animationName", required),
    field<&DirectionData::mImageWidth>("imageWidth", required),
    field<&DirectionData::mImageHeight>("imageHeight", required),
};

const Field motionFields[] = {
    field<&MotionData::mId>("id", required),
    field<&MotionData::mName>("name", required),
    field<&MotionData::mDispFrameCount300>("dispFrameCount300", required),
    field<&MotionData::mLoopCount>("loopCount", required),
    field<&MotionData::mInfiniteLoop>("infiniteLoop", required),
    field<&MotionData::mReversePlay>("reversePlay", required),
};

const Field animationFields[] = {
    field<&AnimationData::mType>("type", required),
    field<&AnimationData::mMemo>("memo", required),
};

const Field originFields[] = {
    field<&AnimationData::mOriginType>("originType", optional),
    field<&AnimationData::mOriginX>("originX", optional),
    field<&AnimationData::mOriginY>("originY", optional),
};

const Field singleMotionFields[] = {
    field<&AnimationData::mFrameCount300>("frameCount300", optional),
    field<&AnimationData::mInfiniteLoop>("infiniteLoop", optional),
    field<&AnimationData::mLoopCount>("loopCount", optional),
    field<&AnimationData::mReversePlay>("reversePlay", optional),
    field<&AnimationData::mAnimationName>("animationName", optional),
};

} // namespace

FieldTable FrameData::getFields() { return frameFields; }
bool FrameData::init(const json::Value& json) { return readFields(this, frameFields, json); }

FieldTable ResourceInfoData::getFields() { return resourceFields; }
bool ResourceInfoData::init(const json::Value& json) {
    readFields(this, resourceFields, json);
    if (json::has(json, "resourceSetIdImageIdList")) { // set, image, set, image ...
        const json::Elements pairs = json::elements(json, "resourceSetIdImageIdList");
        for (int i = 0; i + 1 < pairs.count(); i += 2) {
            mResourceSetIdList.push_back(json::toInt(pairs.at(i)));
            mImageIdList.push_back(json::toInt(pairs.at(i + 1)));
        }
    } else {
        mResourceSetIdList = {1};
        mImageIdList = {mImageId};
    }
    return true;
}

int ResourceInfoData::getImageIdByResourceSetId(int resourceSetId) const {
    const auto found = std::find(mResourceSetIdList.begin(), mResourceSetIdList.end(), resourceSetId);
    return found == mResourceSetIdList.end() ? -2 : mImageIdList[found - mResourceSetIdList.begin()];
}

bool ResourceInfoData::compareImage(const ResourceInfoData* other) const {
    if (!other || mImage != other->mImage || mImageIdList != other->mImageIdList ||
        mResourceSetIdList != other->mResourceSetIdList)
        return true;
    return !mImage && mImageId != other->mImageId;
}

FieldTable DirectionData::getFields() { return directionFields; }
bool DirectionData::init(const json::Value& json) {
    setTimelineInfoList(readDictionary<TimelineInfoData>(json::member(json, "timelineInfoList")));
    setFrameList(readDictionary<FrameData>(json::member(json, "frameList")));
    return readFields(this, directionFields, json);
}

bool DirectionData::init(AnimationData* animation) {
    mId = 1;
    __Dictionary* frames = __Dictionary::create();
    for (FrameData* frame : walk<FrameData>(animation->getFrameList()))
        frames->setObject(frame, static_cast<int>(frame->getId()));
    setFrameList(frames);
    if (const ResourceInfoData* resource = animation->getResourceInfoData(-1))
        mResourceInfoId = static_cast<int>(resource->getId());
    return true;
}

TimelineInfoData* DirectionData::getTimelineInfoData(int id) const {
    return find<TimelineInfoData>(mTimelineInfoList, id);
}

FieldTable MotionData::getFields() { return motionFields; }
bool MotionData::init(const json::Value& json) {
    setDirectionList(readDictionary<DirectionData>(json::member(json, "directionList")));
    return readFields(this, motionFields, json);
}

bool MotionData::init(AnimationData* animation) {
    mId = 1;
    mName = animation->mName;
    mDispFrameCount300 = animation->getFrameCount300();
    mLoopCount = animation->getLoopCount();
    mInfiniteLoop = animation->getInfiniteLoop();
    mReversePlay = animation->getReversePlay();
    setDirectionList(only(DirectionData::create(animation), 1));
    return true;
}

DirectionData* MotionData::getDirectionData(int id) const { return find<DirectionData>(mDirectionList, id); }

DirectionData* MotionData::getFirstDirectionData() const { return first<DirectionData>(mDirectionList); }

namespace {

// The directions of the number pad with their neighbours, in the order in which the neighbours are tried.
struct Neighbours {
    int direction, first, second;
};
constexpr Neighbours neighbours[] = {
    {1, 4, 2}, {2, 1, 3}, {3, 2, 6}, {4, 7, 1}, {6, 3, 9}, {7, 8, 4}, {8, 7, 9}, {9, 6, 8},
};

// The first variant drawn for one of the directions.
DirectionData* drawnFor(const __Dictionary* variants, int directions) {
    for (DirectionData* variant : walk<DirectionData>(variants)) {
        if (!variant->getAutoGeneration() && variant->getDirectionBit() & directions) return variant;
    }
    return nullptr;
}

DirectionData* nextTo(const __Dictionary* variants, int wanted, int current) {
    for (const auto [direction, first, second] : neighbours) {
        if (!(wanted & 1 << direction)) continue;
        if (current & (1 << first | 1 << second)) return nullptr; // the present variant is as good as any other
        if (DirectionData* variant = drawnFor(variants, 1 << first)) return variant;
        if (DirectionData* variant = drawnFor(variants, 1 << second)) return variant;
    }
    return nullptr;
}

} // namespace

DirectionData* MotionData::getDirectionDataByDirectionBit(int wanted, int current) const {
    if (DirectionData* variant = drawnFor(mDirectionList, wanted)) return variant;
    for (DirectionData* variant : walk<DirectionData>(mDirectionList)) {
        if (variant->getAutoGeneration()) return variant;
    }
    DirectionData* present = drawnFor(mDirectionList, current);
    const int shown = present ? present->getDirectionBit() : 0;
    if (DirectionData* variant = nextTo(mDirectionList, wanted, current | shown)) return variant;
    return present ? present : getFirstDirectionData();
}

FieldTable AnimationData::getFields() { return animationFields; }

bool AnimationData::init(const json::Value& json) {
    if (readFolder(this, json)) return true;
    readFields(this, animationFields, json);
    if (mType == Particle) {
        setParticleList(readDictionary<AnimeParticleData>(json::member(json, "particleList")));
        return true;
    }
    if (mType != Motion && mType != SingleMotion) return true;

    readFields(this, originFields, json);
    readResourceSets(json);
    if (mType == Motion) {
        setResourceInfoList(readDictionary<ResourceInfoData>(json::member(json, "resourceInfoList")));
        setMotionList(readDictionary<MotionData>(json::member(json, "motionList")));
    } else {
        readFields(this, singleMotionFields, json);
        setFrameList(readDictionary<FrameData>(json::member(json, "frameList")));
        ResourceInfoData* resource = ResourceInfoData::create(json::member(json, "resourceInfo"));
        setResourceInfoList(only(resource, static_cast<int>(resource->getId())));
        setMotionList(only(MotionData::create(this), 1));
    }
    return true;
}

void AnimationData::readResourceSets(const json::Value& json) {
    if (!json::has(json, "resourceSetIdNameList")) {
        mResourceSetIdList = {1};
        mResourceSetNameList = {"1"};
        return;
    }
    const json::Elements pairs = json::elements(json, "resourceSetIdNameList"); // id, name, id, name ...
    for (int i = 0; i + 1 < pairs.count(); i += 2) {
        mResourceSetIdList.push_back(json::toInt(pairs.at(i)));
        mResourceSetNameList.emplace_back(json::text(pairs.at(i + 1)));
    }
}

ResourceInfoData* AnimationData::getResourceInfoData(int id) const {
    return id < 0 ? first<ResourceInfoData>(mResourceInfoList) : find<ResourceInfoData>(mResourceInfoList, id);
}

MotionData* AnimationData::getMotionData(int id) const { return find<MotionData>(mMotionList, id); }

DirectionData* AnimationData::getDirectionData(int motionId, int directionId) const {
    const MotionData* motion = getMotionData(motionId);
    return motion ? motion->getDirectionData(directionId) : nullptr;
}

cocos2d::Vec2 AnimationData::calcOriginPosition(const cocos2d::Size& size) const {
    switch (mOriginType) {
    case TopLeft:
        break;
    case Center:
        return {-0.5f * size.width, 0.5f * size.height};
    case BottomCenter:
        return {-0.5f * size.width, size.height};
    case Free:
        return {-static_cast<float>(mOriginX), static_cast<float>(mOriginY)};
    }
    return {};
}

} // namespace norv::data
