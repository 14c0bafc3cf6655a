#pragma once

#include "data/RecordFields.h"

// The collision areas and connection points that one direction variant of an animation carries.
namespace norv::data {

// One key of a timeline: a rectangle in the picture's coordinates, y downwards; of a connection point only x and y
// count. Frames are 1/60 s from the start of the direction.
class TimelineInfoAreaData : public cocos2d::Ref {
public:
    enum EnumInterpType : int { None, Linear, Spline }; // how the rectangle goes on to the next key

    static TimelineInfoAreaData* create(const json::Value& json) { return createRecord<TimelineInfoAreaData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, Frame, 0)
    NORV_FIELD(double, X, 0)
    NORV_FIELD(double, Y, 0)
    NORV_FIELD(double, Width, 0)
    NORV_FIELD(double, Height, 0)
    NORV_FIELD(bool, Backside, false)
    NORV_FIELD(bool, Valid, false) // false: there is no area from this key to the next
    NORV_FIELD(EnumInterpType, InterpType, None)
};

class TimelineInfoData : public cocos2d::Ref {
public:
    // The last two types are no timelines. A search for areas can ask for them.
    enum EnumTimelineType : int { Wall, Hit, Attack, Connection, All, AllAreas };

    static TimelineInfoData* create(const json::Value& json) { return createRecord<TimelineInfoData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    TimelineInfoAreaData* getAreaData(int index) const; // null outside the list

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(EnumTimelineType, TimelineType, Wall)
    NORV_REF(cocos2d::__Array, AreaList) // TimelineInfoAreaData by rising frame, as the document lists them
};

} // namespace norv::data
