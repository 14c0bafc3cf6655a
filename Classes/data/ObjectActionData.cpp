#include "data/ObjectActionData.h"

#include "data/ObjectCommandData.h"
#include "data/RecordLists.h"

namespace norv::data {

FieldTable ObjectActionData::getFields() {
    using Self = ObjectActionData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mA>("a", required),
        field<&Self::mR>("r", required),
        field<&Self::mG>("g", required),
        field<&Self::mB>("b", required),
        field<&Self::mAnimMotionId>("animMotionId", required),
        field<&Self::mAnimDirectionId>("animDirectionId", optional),
        field<&Self::mTakeOverMotion>("takeOverMotion", required),
        field<&Self::mJumpable>("jumpable", required),
        field<&Self::mEnableCustomizedJump>("enableCustomizedJump", optional),
        field<&Self::mIgnoreMoveInput>("ignoreMoveInput", required),
        field<&Self::mKeepDirection>("keepDirection", required),
        field<&Self::mIgnoreGravity>("ignoreGravity", required),
        field<&Self::mGravity>("gravity", required),
        field<&Self::mReflectGravityToDisplayDirection>("reflectGravityToDisplayDirection", optional),
        field<&Self::mMoveSpeed>("moveSpeed", required),
        field<&Self::mUpDownMoveSpeed>("upDownMoveSpeed", required),
        field<&Self::mJumpSpeed>("jumpSpeed", required),
        field<&Self::mTurnSpeed>("turnSpeed", required),
        field<&Self::mMemo>("memo", required),
        field<&Self::mX>("x", required),
        field<&Self::mY>("y", required),
        field<&Self::mWidth>("width", required),
        field<&Self::mHeight>("height", required),
    };
    return fields;
}

bool ObjectActionData::init(const json::Value& json) {
    readFields(this, getFields(), json);
    const json::Value& motion = json::member(json, "animActionId"); // the older name wins
    if (!motion.IsNull()) setAnimMotionId(json::toInt(motion));
    setObjCommandList(readDictionary<ObjectCommandData>(json::member(json, "objCommandList")));
    return true;
}

ObjectCommandData* ObjectActionData::getObjectCommandData(int commandId) const {
    return mObjCommandList ? static_cast<ObjectCommandData*>(mObjCommandList->objectForKey(commandId)) : nullptr;
}

FieldTable ObjectActionGroupData::getFields() {
    using Self = ObjectActionGroupData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),       field<&Self::mName>("name", required),
        field<&Self::mX>("x", required),         field<&Self::mY>("y", required),
        field<&Self::mWidth>("width", required), field<&Self::mHeight>("height", required),
    };
    return fields;
}

bool ObjectActionGroupData::init(const json::Value& json) {
    setActionIdList(readIntegers(json::member(json, "actionIdList")));
    return readFields(this, getFields(), json);
}

} // namespace norv::data
