#pragma once

#include "data/RecordFields.h"

// Which physical inputs press the game's abstract buttons, the operation keys.
namespace norv::data {

// One operation key with one input on every kind of controller; a negative input is none.
class InputMapping : public cocos2d::Ref {
public:
    static InputMapping* create(const json::Value& json);
    static InputMapping* create(const InputMapping* other); // null for null
    virtual bool init(const json::Value& json) { return deserialize(json); }
    static FieldTable getFields();
    virtual bool init(const InputMapping* other);

    bool deserialize(const json::Value& json);
    json::Value serialize(json::Allocator& allocator) const;
    void copy(const InputMapping* other);
    bool operator==(const InputMapping& other) const;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(bool, System, false)
    NORV_FIELD(int, KeyId, 0)        // of an operation key, or -1 to -12 for a system key
    NORV_FIELD(int, Custom1Input, 0) // pads named "Xbox 360 Controller"
    NORV_FIELD(int, Custom2Input, 0) // pads named "Wireless Controller"
    NORV_FIELD(int, DiInput, 0)      // all other pads
    NORV_FIELD(int, PcInput, 0)      // below 32 the mouse; from 32 on a key of the keyboard, 32 + its key code
};

class OperationKey : public cocos2d::Ref {
public:
    static OperationKey* create(const json::Value& json);
    static OperationKey* create(int id, const char* name);
    static OperationKey* create(const OperationKey* other); // null for null
    virtual bool init(const json::Value& json);
    static FieldTable getFields();
    virtual bool init(int id, const char* name);
    virtual bool init(const OperationKey* other);

    void copy(const OperationKey* other);

    NORV_FIELD(unsigned int, Id, -1u)
    NORV_TEXT(Name)
};

class InputMappingData : public cocos2d::Ref {
public:
    static InputMappingData* create(const json::Value& json);
    static InputMappingData* create(const InputMappingData& other); // shares no record with the other
    virtual bool init(const json::Value& json);
    virtual bool init(const InputMappingData& other);

    // Takes over the inputs that the player has chosen, by the ids of the rows. All other rows stay: a game may have
    // got new keys.
    bool deserialize(const json::Value& json);
    json::Value serialize(json::Allocator& allocator) const;
    void copy(const InputMappingData& other);

    InputMapping* getInputMapping(int id) const;
    OperationKey* getOperationKey(int id) const;
    static bool checkSystemKey(int keyId) { return keyId >= -12 && keyId <= -1; }

    NORV_REF(cocos2d::__Dictionary, InputMappingList) // InputMapping by id
    NORV_REF(cocos2d::__Dictionary, OperationKeyList) // OperationKey by id

    // --- only for plug-ins: no part of the program calls these ---
    int getInputMappingCount() const { return mInputMappingList ? mInputMappingList->count() : 0; }
    int getOperationKeyCount() const { return mOperationKeyList ? mOperationKeyList->count() : 0; }

private:
    void fillSystemKeys();
};

} // namespace norv::data
