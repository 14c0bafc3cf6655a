#pragma once

#include "data/TypedRecord.h"

namespace norv::data {

// One command of an action program. It never changes after it was read. The class that belongs to the type holds the
// details.
class ObjectCommandData : public TypedRecord {
public:
    static FieldTable getFields();
    enum EnumObjCommandType : int {
#define COMMAND(number, Name, ...) Name = number,
#include "data/CommandTypes.def"
        NoType = 62,
    };
    enum EnumVariableAssignOperatorType : int { Assign, Add, Subtract, Multiply, Divide, Remainder };
    enum EnumTargettingType : int { TargetGroup, TargetObject, TargetTouchingWalls, TargetLocked, TargetAll = 5 };
    enum EnumPosition : int { AtThisObject, AtLockedObjects, InScene };
    enum EnumSound : int { SoundEffect, Voice, Music };

    // A record of the class that "commandType" names; null for a type without one.
    static ObjectCommandData* create(const rapidjson::Value& json);
    // The title of a type in the action log, not translated; empty for a type without one.
    static const char* getCommandTypeName(EnumObjCommandType type);

    virtual bool init(const rapidjson::Value& json); // reads the fields below
    void setTypeNumber(int number) override { setCommandType(static_cast<EnumObjCommandType>(number)); }
    // Whether all objects stand still until a text is read or a picture over, if that ever comes.
    virtual bool stopsObjects() const { return false; }

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(EnumObjCommandType, CommandType, NoType)
    NORV_FIELD(bool, Ignored, false)
    NORV_FIELD(bool, InstanceConfigurable, false) // a placed object may bring its own record of the same id
};

// The fields of all commands that choose their target objects.
class ObjectCommandTargetData : public ObjectCommandData {
public:
    static FieldTable getFields();
    NORV_FIELD(EnumTargettingType, TargettingType, {})
    NORV_FIELD(int, TargetObjectGroup, 0) // -1: any
    NORV_FIELD(int, TargetObjectId, 0)
    NORV_FIELD(EnumQualifierType, TargetQualifierId, {})
    NORV_FIELD(int, ExcludeObjectGroupBit, 0) // bit n for group n

    bool readRest(const json::Value& own) override;

protected:
    void readTargets(void* context, void* object, int defaultGroup, const OlderGroupFlags& olderExcludeFlags);
};

} // namespace norv::data
