#include "data/TimelineInfoData.h"

#include "data/RecordLists.h"

namespace norv::data {

namespace {

const Field areaFields[] = {
    field<&TimelineInfoAreaData::mFrame>("frame", required),
    field<&TimelineInfoAreaData::mX>("x", required),
    field<&TimelineInfoAreaData::mY>("y", required),
    field<&TimelineInfoAreaData::mWidth>("width", required),
    field<&TimelineInfoAreaData::mHeight>("height", required),
    field<&TimelineInfoAreaData::mBackside>("backside", required),
    field<&TimelineInfoAreaData::mValid>("valid", required),
    field<&TimelineInfoAreaData::mInterpType>("interpType", required),
};

const Field timelineFields[] = {
    field<&TimelineInfoData::mId>("id", required),
    field<&TimelineInfoData::mName>("name", required),
    field<&TimelineInfoData::mTimelineType>("timelineType", required),
};

} // namespace

FieldTable TimelineInfoAreaData::getFields() { return areaFields; }
bool TimelineInfoAreaData::init(const json::Value& json) { return readFields(this, areaFields, json); }

FieldTable TimelineInfoData::getFields() { return timelineFields; }

bool TimelineInfoData::init(const json::Value& json) {
    setAreaList(readArray<TimelineInfoAreaData>(json::member(json, "areaList")));
    return readFields(this, timelineFields, json);
}

TimelineInfoAreaData* TimelineInfoData::getAreaData(int index) const {
    return mAreaList ? static_cast<TimelineInfoAreaData*>(mAreaList->getObjectAtIndex(index)) : nullptr;
}

} // namespace norv::data
