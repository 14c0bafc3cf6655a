#include "data/RecordFields.h"

#include "data/Json.h"
#include "data/Mistakes.h"
#include "script/JsProperties.h"

#include <bitset>

namespace norv::data {

namespace {

// False when the value is of the wrong type; the place then keeps its value. A flag takes any value.
bool store(void* place, Field::Kind kind, const json::Value& value) {
    switch (kind) {
    case Field::Kind::Int:
        return json::read(value, *static_cast<int*>(place));
    case Field::Kind::Byte: {
        int number;
        if (!json::read(value, number)) return false;
        *static_cast<uint8_t*>(place) = static_cast<uint8_t>(number);
        return true;
    }
    case Field::Kind::Double:
        return json::read(value, *static_cast<double*>(place));
    case Field::Kind::Float:
        return json::read(value, *static_cast<float*>(place));
    case Field::Kind::Bool:
        json::read(value, *static_cast<bool*>(place));
        return true;
    case Field::Kind::Text:
        return json::read(value, *static_cast<cocos2d::RefPtr<cocos2d::__String>*>(place));
    }
    return false;
}

void storeNumber(void* place, Field::Kind kind, double number) {
    switch (kind) {
    case Field::Kind::Int:
        *static_cast<int*>(place) = static_cast<int>(number);
        break;
    case Field::Kind::Byte:
        *static_cast<uint8_t*>(place) = static_cast<uint8_t>(number);
        break;
    case Field::Kind::Double:
        *static_cast<double*>(place) = number;
        break;
    case Field::Kind::Float:
        *static_cast<float*>(place) = static_cast<float>(number);
        break;
    case Field::Kind::Bool:
        *static_cast<bool*>(place) = number != 0;
        break;
    case Field::Kind::Text:
        *static_cast<cocos2d::RefPtr<cocos2d::__String>*>(place) = json::emptyText();
        break;
    }
}

} // namespace

// Documents hold their members in the order of the table, with few exceptions. Each member is therefore first compared
// with the row after the last row found: reading costs one comparison a member instead of a search.
bool readFields(void* record, const Field* fields, size_t count, const json::Value& json) {
    if (count == 0) return true; // records without fields may stand as a list
    std::bitset<128> found, usable;
    for (size_t row = 0; row < count; ++row) {
        if (fields[row].need == required)
            storeNumber(fields[row].place(record), fields[row].kind, 0);
        else
            usable.set(row);
    }
    size_t next = 0;
    for (const auto& member : json::members(json)) {
        const std::string_view key = json::text(member.name);
        for (size_t tried = 0; tried < count; ++tried) {
            const size_t row = next + tried < count ? next + tried : next + tried - count;
            if (!json::isSame(fields[row].key, key)) continue;
            if (!found[row] && store(fields[row].place(record), fields[row].kind, member.value)) {
                usable.set(row);
                if (key.ends_with("Id")) Mistakes::noteNumber(member.value, key, json);
            }
            found.set(row); // the first member of that name counts
            next = row + 1 < count ? row + 1 : 0;
            break;
        }
    }
    for (size_t row = 0; row < count && found.count() < count; ++row) {
        if (!found[row]) Mistakes::noteMissing(json, fields[row].key, {fields, count});
    }
    return usable.count() == count;
}

bool readScriptFields(void* record, const Field* fields, size_t count, void* context, void* object) {
    for (size_t row = 0; row < count; ++row) {
        const Field& field = fields[row];
        void* place = field.place(record);
        storeNumber(place, field.kind, field.scriptDefault);
        if (!object) continue;
        const char* key = field.key.data(); // a literal, so it ends with a zero
        switch (field.kind) {
        case Field::Kind::Int:
            getJsIntProperty(context, object, key, static_cast<int*>(place));
            break;
        case Field::Kind::Double:
            getJsDoubleProperty(context, object, key, static_cast<double*>(place));
            break;
        case Field::Kind::Bool:
            getJsBoolProperty(context, object, key, static_cast<bool*>(place));
            break;
        case Field::Kind::Float: {
            double number;
            if (getJsDoubleProperty(context, object, key, &number))
                *static_cast<float*>(place) = static_cast<float>(number);
            break;
        }
        case Field::Kind::Byte:
        case Field::Kind::Text:
            break; // scripts set no bytes, and only one text, assignScript, which its record reads itself
        }
    }
    return true;
}

} // namespace norv::data
