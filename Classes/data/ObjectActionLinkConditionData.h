#pragma once

#include "data/TypedRecord.h"

namespace norv::data {

// One condition of a link between two actions. The class that belongs to the type holds the details.
class ObjectActionLinkConditionData : public TypedRecord {
public:
    static FieldTable getFields();
    enum EnumObjActionLinkConditionType : int {
#define LINK_CONDITION(number, Name, ...) Name = number,
#include "data/LinkConditionTypes.def"
        NoType = 26,
    };

    // A record of the class that "type" names; null for a type without one.
    static ObjectActionLinkConditionData* create(const rapidjson::Value& json);

    virtual bool init(const rapidjson::Value& json); // reads the fields below
    void setTypeNumber(int number) override { setType(static_cast<EnumObjActionLinkConditionType>(number)); }

    bool isActive() const { // the condition does something besides answering
        return mType == Probability || mType == Script || mType >= Custom;
    }

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(EnumObjActionLinkConditionType, Type, NoType)
    NORV_FIELD(bool, Ignored, false)
    NORV_FIELD(bool, CondAnd, true)  // joined by AND with the next condition; false ends the group
    NORV_FIELD(bool, NotFlag, false) // the result is inverted
};

} // namespace norv::data
