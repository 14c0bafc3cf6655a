#pragma once

#include "base/Containers.h"
#include "base/Values.h"

#include <rapidjson/fwd.h>

#include <cstdint>
#include <span>
#include <type_traits>

// The fields of the data records. A field is written once in the header of its class, which makes the member and its
// accessors, and once in the class's field table, from which the readers for documents and for script objects follow.
//
//     class WaitData : public ObjectCommandData {
//         NORV_FIELD(int, Duration300, 300)        // mDuration300, getDuration300(), setDuration300()
//         NORV_REF(cocos2d::__String, Script)      // mScript retains what it holds
//     };
//
//     const Field waitFields[] = {
//         field<&WaitData::mDuration300>("duration300", required, 300),
//         field<&WaitData::mScript>("script", optional),
//     };
//     bool WaitData::init(const json::Value& json) { return readFields(this, waitFields, json::member(json, "wait")); }

// Members are public, since the field tables stand outside the class.
#define NORV_FIELD(Type, Name, Default)                                                                                \
public:                                                                                                                \
    Type get##Name() const { return m##Name; }                                                                         \
    void set##Name(Type value) { m##Name = value; }                                                                    \
    Type m##Name = Default;

#define NORV_REF(Type, Name)                                                                                           \
public:                                                                                                                \
    Type* get##Name() const { return m##Name.get(); }                                                                  \
    void set##Name(Type* value) { m##Name = value; }                                                                   \
    cocos2d::RefPtr<Type> m##Name;

// A text with a second getter for plain characters. Records reached through a non-const pointer use that getter.
#define NORV_TEXT(Name)                                                                                                \
    NORV_REF(cocos2d::__String, Name)                                                                                  \
    const char* get##Name() { return m##Name ? m##Name->getCString() : ""; }

namespace norv::data {

namespace json {
using Value = rapidjson::Value; // read with the functions of data/Json.h, which only the .cpp files need
using Allocator = rapidjson::MemoryPoolAllocator<rapidjson::CrtAllocator>;
} // namespace json

enum Need : uint8_t {
    required, // an absent member reads as 0, false or the empty text
    optional, // an absent member leaves the field at its default
};

struct Field {
    enum class Kind : uint8_t { Int, Byte, Double, Float, Bool, Text };

    std::string_view key;
    Need need;
    Kind kind;
    double scriptDefault;
    void* (*place)(void* record); // the address of the member in a record of the table's class
};

// What every record class returns as getFields(), so that scripts and other code read its fields by name. The fields of
// a base class stand in that class's table.
using FieldTable = std::span<const Field>;

namespace detail {
template<class T>
struct MemberOf;
template<class Record, class Member>
struct MemberOf<Member Record::*> {
    using record = Record;
    using type = Member;
};

template<class T>
constexpr Field::Kind kindOf() {
    if constexpr (std::is_same_v<T, bool>)
        return Field::Kind::Bool;
    else if constexpr (std::is_same_v<T, uint8_t>)
        return Field::Kind::Byte; // keeps the low 8 bits
    else if constexpr (std::is_same_v<T, double>)
        return Field::Kind::Double;
    else if constexpr (std::is_same_v<T, float>)
        return Field::Kind::Float;
    else if constexpr (std::is_same_v<T, cocos2d::RefPtr<cocos2d::__String>>)
        return Field::Kind::Text;
    else {
        // An enumeration needs a fixed type ("enum EnumX : int"): documents may hold any number.
        static_assert(sizeof(T) == sizeof(int) && requires { T{0}; });
        return Field::Kind::Int;
    }
}
} // namespace detail

// One row of a field table. A record made from a script object starts with the script default.
template<auto Member>
constexpr Field field(std::string_view key, Need need, double scriptDefault = 0) {
    using Pointer = detail::MemberOf<decltype(Member)>;
    return {key, need, detail::kindOf<typename Pointer::type>(), scriptDefault,
            [](void* record) -> void* { return &(static_cast<typename Pointer::record*>(record)->*Member); }};
}

// Read all fields of a table. The record must be of exactly the class that the table names; a table of a base class is
// read through a pointer to that base. False when a required member is missing or of the wrong type.
bool readFields(void* record, const Field* fields, size_t count, const json::Value& json);
bool readScriptFields(void* record, const Field* fields, size_t count, void* context, void* object);

// Most records accept any document: the result is always true, so that init() can end with this call.
template<class Record, size_t count>
bool readFields(Record* record, const Field (&fields)[count], const json::Value& json) {
    static_assert(count <= 128);
    readFields(static_cast<void*>(record), fields, count, json);
    return true;
}
template<class Record>
bool readFields(Record* record, FieldTable fields, const json::Value& json) {
    readFields(static_cast<void*>(record), fields.data(), fields.size(), json);
    return true;
}
// For records that don't exist without all their required members.
template<class Record, size_t count>
bool readAllFields(Record* record, const Field (&fields)[count], const json::Value& json) {
    static_assert(count <= 128);
    return readFields(static_cast<void*>(record), fields, count, json);
}
template<class Record>
bool readAllFields(Record* record, FieldTable fields, const json::Value& json) {
    return readFields(static_cast<void*>(record), fields.data(), fields.size(), json);
}
template<class Record, size_t count>
bool readScriptFields(Record* record, const Field (&fields)[count], void* context, void* object) {
    return readScriptFields(static_cast<void*>(record), fields, count, context, object);
}

// The two factories of a record: made, read, and handed to the pool, or null when init() fails.
template<class Record, class... Arguments>
Record* createRecord(Arguments&&... arguments) {
    auto* record = new Record;
    return cocos2d::autoreleaseIf(record->init(std::forward<Arguments>(arguments)...), record);
}

} // namespace norv::data
