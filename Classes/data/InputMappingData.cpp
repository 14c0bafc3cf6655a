#include "data/InputMappingData.h"

#include "data/RecordLists.h"
#include "data/RunningGame.h"

namespace norv::data {

namespace {

// Documents hold the key codes of the editor, records hold those of the engine. Several engine keys share an editor
// code, and some have none (-1). The first run that fits counts, so such keys come back as a neighbour.
struct KeyRun {
    int engine, editor, count; // both sides rise together
};
constexpr int K = 0x1000000;
const KeyRun keyRuns[] = {
    {1, K + 0x08, 1},   {2, K + 0x26, 1},   {3, K + 0x09, 2},   {5, K + 0x20001, 1},   {6, K + 0x00, 1},
    {6, K + 0x61, 1},   {7, K + 0x03, 1},   {8, K + 0x01, 2},   {10, K + 0x04, 1},     {11, K + 0x24, 1},
    {12, K + 0x20, 1},  {13, K + 0x20, 1},  {14, K + 0x21, 1},  {15, K + 0x21, 1},     {16, K + 0x23, 1},
    {17, K + 0x23, 1},  {18, K + 0x55, 1},  {19, K + 0x22, 1},  {20, K + 0x06, 1},     {21, K + 0x10, 1},
    {22, K + 0x16, 1},  {23, K + 0x07, 1},  {24, K + 0x11, 1},  {25, K + 0x17, 1},     {26, K + 0x12, 1},
    {27, K + 0x14, 1},  {28, K + 0x13, 1},  {29, K + 0x15, 1},  {30, K + 0x25, 1},     {35, K + 0x05, 1},
    {36, K + 0x10, 1},  {37, K + 0x13, 1},  {38, K + 0x16, 1},  {39, K + 0x12, 1},     {40, K + 0x0B, 1},
    {41, K + 0x14, 1},  {42, K + 0x11, 1},  {43, K + 0x15, 1},  {44, K + 0x17, 1},     {45, K + 0x06, 2},
    {47, K + 0x30, 12}, {59, 32, 6},        {65, 94, 1},        {66, 38, 56},          {122, 95, 2},
    {124, 65, 26},      {150, 123, 4},      {154, -1, 1},       {155, -1, 1},          {156, 165, 1},
    {157, -1, 1},       {158, K + 0x92, 1}, {159, -1, 1},       {160, -1, 1},          {161, -1, 1},
    {162, -1, 1},       {163, -1, 1},       {164, K + 0x05, 1}, {165, K + 0x20005, 1},
};

constexpr int firstKey = 32; // PC inputs below it are not keys

int translate(int pcInput, int KeyRun::*from, int KeyRun::*to) {
    if (pcInput < firstKey) return pcInput;
    const int key = pcInput - firstKey;
    for (const KeyRun& run : keyRuns) {
        if (key >= run.*from && key < run.*from + run.count) return firstKey + run.*to + key - run.*from;
    }
    return pcInput;
}

const Field mappingFields[] = {
    field<&InputMapping::mId>("id", required),
    field<&InputMapping::mSystem>("system", required),
    field<&InputMapping::mKeyId>("keyId", required),
    field<&InputMapping::mCustom1Input>("custom1Input", required),
    field<&InputMapping::mCustom2Input>("custom2Input", required),
    field<&InputMapping::mDiInput>("diInput", required),
    field<&InputMapping::mPcInput>("pcInput", required),
};

const Field operationKeyFields[] = {
    field<&OperationKey::mId>("id", required),
    field<&OperationKey::mName>("name", required),
};

struct BuiltInKey {
    int id;
    const char* name;
};
const BuiltInKey builtInKeys[] = {
    {1, "A"},
    {2, "B"},
    {3, "X"},
    {4, "Y"},
    {5, "R1"},
    {6, "R2"},
    {7, "L1"},
    {8, "L2"},
    {9, "Up"},
    {10, "Down"},
    {11, "Left"},
    {12, "Right"},
    {13, "Left stick(Up)"},
    {14, "Left stick(Down)"},
    {15, "Left stick(Left)"},
    {16, "Left stick(Right)"},
    {17, "Right stick(Up)"},
    {18, "Right stick(Down)"},
    {19, "Right stick(Left)"},
    {20, "Right stick(Right)"},
    {26, "OK"},
    {27, "CANCEL"},
};

constexpr int InputMapping::*inputKinds[] = {&InputMapping::mCustom1Input, &InputMapping::mCustom2Input,
                                             &InputMapping::mDiInput, &InputMapping::mPcInput};

} // namespace

// --- InputMapping ---

FieldTable InputMapping::getFields() { return mappingFields; }
InputMapping* InputMapping::create(const json::Value& json) { return createRecord<InputMapping>(json); }
InputMapping* InputMapping::create(const InputMapping* other) { return createRecord<InputMapping>(other); }

bool InputMapping::init(const InputMapping* other) {
    if (other) copy(other);
    return other != nullptr;
}

bool InputMapping::deserialize(const json::Value& json) {
    readFields(this, mappingFields, json);
    mPcInput = translate(mPcInput, &KeyRun::editor, &KeyRun::engine);
    return true;
}

json::Value InputMapping::serialize(json::Allocator& allocator) const {
    json::Value json(rapidjson::kObjectType);
    json.AddMember("id", mId, allocator);
    json.AddMember("system", mSystem, allocator);
    json.AddMember("keyId", mKeyId, allocator);
    json.AddMember("custom1Input", mCustom1Input, allocator);
    json.AddMember("custom2Input", mCustom2Input, allocator);
    json.AddMember("diInput", mDiInput, allocator);
    json.AddMember("pcInput", translate(mPcInput, &KeyRun::engine, &KeyRun::editor), allocator);
    return json;
}

void InputMapping::copy(const InputMapping* other) {
    mId = other->mId;
    mSystem = other->mSystem;
    mKeyId = other->mKeyId;
    for (const auto kind : inputKinds) this->*kind = other->*kind;
}

bool InputMapping::operator==(const InputMapping& other) const {
    for (const auto kind : inputKinds) {
        if (this->*kind != other.*kind) return false;
    }
    return mId == other.mId && mSystem == other.mSystem && mKeyId == other.mKeyId;
}

// --- OperationKey ---

FieldTable OperationKey::getFields() { return operationKeyFields; }
OperationKey* OperationKey::create(const json::Value& json) { return createRecord<OperationKey>(json); }
OperationKey* OperationKey::create(int id, const char* name) { return createRecord<OperationKey>(id, name); }
OperationKey* OperationKey::create(const OperationKey* other) { return createRecord<OperationKey>(other); }

bool OperationKey::init(const json::Value& json) { return readFields(this, operationKeyFields, json); }

bool OperationKey::init(int id, const char* name) {
    mId = id;
    mName = cocos2d::__String::create(name);
    return true;
}

bool OperationKey::init(const OperationKey* other) {
    if (other) copy(other);
    return other != nullptr;
}

void OperationKey::copy(const OperationKey* other) {
    mId = other->mId;
    mName = other->mName; // texts never change, so that two keys can share one
}

// --- InputMappingData ---

InputMappingData* InputMappingData::create(const json::Value& json) { return createRecord<InputMappingData>(json); }
InputMappingData* InputMappingData::create(const InputMappingData& other) {
    return createRecord<InputMappingData>(other);
}

bool InputMappingData::init(const json::Value& json) {
    cocos2d::__Dictionary* rows = readDictionary<InputMapping>(json::member(json, "inputMappingList"));
    for (InputMapping* row :
         walk<InputMapping>(readDictionary<InputMapping>(json::member(json, "systemInputMappingList")))) {
        rows->setObject(row, static_cast<int>(row->getId()));
    }
    setInputMappingList(rows);
    fillSystemKeys();
    if (!json::member(json, "operationKeyList").IsArray()) return true;
    cocos2d::__Dictionary* keys = cocos2d::__Dictionary::create();
    for (const BuiltInKey& key : builtInKeys) {
        keys->setObject(OperationKey::create(key.id, RunningGame::get().translate(key.name).c_str()), key.id);
    }
    for (OperationKey* key : walk<OperationKey>(readDictionary<OperationKey>(json::member(json, "operationKeyList")))) {
        keys->setObject(key, static_cast<int>(key->getId()));
    }
    setOperationKeyList(keys);
    for (const OperationKey* key : walk<OperationKey>(keys)) Mistakes::know("Key", static_cast<int>(key->getId()));
    for (const InputMapping* row : walk<InputMapping>(rows)) Mistakes::know("Key", row->getKeyId());
    return true;
}

bool InputMappingData::init(const InputMappingData& other) {
    copy(other);
    return true;
}

bool InputMappingData::deserialize(const json::Value& json) {
    for (const InputMapping* kept :
         walk<InputMapping>(readDictionary<InputMapping>(json::member(json, "inputMappingList")))) {
        InputMapping* row = getInputMapping(static_cast<int>(kept->mId));
        if (!row || row->mKeyId != kept->mKeyId) continue; // the id stood for another key when the settings were saved
        for (const auto kind : inputKinds) row->*kind = kept->*kind;
    }
    fillSystemKeys();
    return true;
}

// The system keys come in three groups of four, with a key for each direction. A direction without an input on some
// kind of controller takes over the input of the last other direction in its group.
void InputMappingData::fillSystemKeys() {
    const auto groupOf = [](const InputMapping* row) {
        return checkSystemKey(row->getKeyId()) ? (-row->getKeyId() - 1) / 4 : -1;
    };
    for (const auto kind : inputKinds) {
        int inputs[3] = {-1, -1, -1};
        for (InputMapping* row : walk<InputMapping>(mInputMappingList)) {
            if (groupOf(row) >= 0 && row->*kind >= 0) inputs[groupOf(row)] = row->*kind;
        }
        for (InputMapping* row : walk<InputMapping>(mInputMappingList)) {
            if (groupOf(row) >= 0 && row->*kind < 0 && inputs[groupOf(row)] >= 0) row->*kind = inputs[groupOf(row)];
        }
    }
}

json::Value InputMappingData::serialize(json::Allocator& allocator) const {
    json::Value rows(rapidjson::kArrayType);
    for (InputMapping* row : walk<InputMapping>(mInputMappingList)) rows.PushBack(row->serialize(allocator), allocator);
    json::Value json(rapidjson::kObjectType);
    json.AddMember("inputMappingList", rows, allocator);
    return json;
}

void InputMappingData::copy(const InputMappingData& other) {
    cocos2d::__Dictionary* rows = cocos2d::__Dictionary::create();
    for (InputMapping* row : walk<InputMapping>(other.mInputMappingList)) {
        rows->setObject(InputMapping::create(row), static_cast<int>(row->getId()));
    }
    cocos2d::__Dictionary* keys = cocos2d::__Dictionary::create();
    for (OperationKey* key : walk<OperationKey>(other.mOperationKeyList)) {
        keys->setObject(OperationKey::create(key), static_cast<int>(key->getId()));
    }
    setInputMappingList(rows);
    setOperationKeyList(keys);
}

InputMapping* InputMappingData::getInputMapping(int id) const {
    return mInputMappingList ? static_cast<InputMapping*>(mInputMappingList->objectForKey(id)) : nullptr;
}

OperationKey* InputMappingData::getOperationKey(int id) const {
    return mOperationKeyList ? static_cast<OperationKey*>(mOperationKeyList->objectForKey(id)) : nullptr;
}

} // namespace norv::data
