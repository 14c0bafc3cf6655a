#pragma once

#include "data/RecordFields.h"

#include <optional>
#include <vector>

namespace norv::data {

class ObjectActionLinkData;
class ObjectCommandData;

// One action of an object: the motion it shows, how it moves the object, and the commands that run when the action is
// entered.
class ObjectActionData : public cocos2d::Ref {
public:
    static ObjectActionData* create(const json::Value& json) { return createRecord<ObjectActionData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    ObjectCommandData* getObjectCommandData(int commandId) const; // null when missing

    // The links that lead on from here, in the order in which they are tried. They are empty until the first object of
    // this definition is made; then all its objects share them. The object's definition holds the links.
    std::optional<std::vector<ObjectActionLinkData*>> links;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, A, 255) // colour, place and size of the action's box in the editor
    NORV_FIELD(int, R, 255)
    NORV_FIELD(int, G, 255)
    NORV_FIELD(int, B, 255)
    NORV_FIELD(int, AnimMotionId, 0)
    NORV_FIELD(int, AnimDirectionId, -1) // -1: none
    NORV_FIELD(bool, TakeOverMotion, false)
    NORV_FIELD(bool, Jumpable, false) // entering it starts a jump
    NORV_FIELD(bool, EnableCustomizedJump, false)
    NORV_FIELD(bool, IgnoreMoveInput, false)
    NORV_FIELD(bool, KeepDirection, false)
    NORV_FIELD(bool, IgnoreGravity, false)
    NORV_FIELD(double, Gravity, 0)
    NORV_FIELD(bool, ReflectGravityToDisplayDirection, false)
    NORV_FIELD(double, MoveSpeed, 0)
    NORV_FIELD(double, UpDownMoveSpeed, 0)
    NORV_FIELD(double, JumpSpeed, 0)
    NORV_FIELD(double, TurnSpeed, 0)
    NORV_REF(cocos2d::__Dictionary, ObjCommandList) // ObjectCommandData by id, in the order of execution
    NORV_TEXT(Memo)
    NORV_FIELD(float, X, 0)
    NORV_FIELD(float, Y, 0)
    NORV_FIELD(float, Width, 0)
    NORV_FIELD(float, Height, 0)
};

// A frame around some actions in the editor.
class ObjectActionGroupData : public cocos2d::Ref {
public:
    static ObjectActionGroupData* create(const json::Value& json) { return createRecord<ObjectActionGroupData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_REF(cocos2d::__Array, ActionIdList) // __Integer
    NORV_FIELD(float, X, 0)
    NORV_FIELD(float, Y, 0)
    NORV_FIELD(float, Width, 0)
    NORV_FIELD(float, Height, 0)
};

} // namespace norv::data
