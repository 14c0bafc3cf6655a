#pragma once

#include <rapidjson/document.h>

#include <string_view>

namespace cocos2d {
class __String;
}

// The one tolerant way to read a document. Games are edited and shared by people, so any member may be missing or of
// the wrong type: it then reads as the caller's default, and nothing here can fail.
namespace norv::data::json {

using Value = rapidjson::Value;

// The first member of that name; a null value when there is none or when json is no object.
const Value& member(const Value& json, std::string_view key);

inline bool has(const Value& json, std::string_view key) { return !member(json, key).IsNull(); }

// Numbers with a fraction are cut towards zero; numbers outside the 32-bit range are of the wrong type.
int toInt(const Value& value, int otherwise = 0);
double toDouble(const Value& value, double otherwise = 0);
bool toBool(const Value& value, bool otherwise = false);                          // true only for the literal true
cocos2d::__String* toString(const Value& value, std::string_view otherwise = ""); // a new one

inline int getInt(const Value& json, std::string_view key, int otherwise = 0) {
    return toInt(member(json, key), otherwise);
}
inline double getDouble(const Value& json, std::string_view key, double otherwise = 0) {
    return toDouble(member(json, key), otherwise);
}
inline bool getBool(const Value& json, std::string_view key, bool otherwise = false) {
    return toBool(member(json, key), otherwise);
}
inline cocos2d::__String* getString(const Value& json, std::string_view key, std::string_view otherwise = "") {
    return toString(member(json, key), otherwise);
}

// The elements of a list, for range-for; none when the value is no list.
class Elements {
public:
    explicit Elements(const Value& list) {
        if (!list.IsArray()) return;
        mBegin = list.Begin();
        mEnd = list.End();
    }
    const Value* begin() const { return mBegin; }
    const Value* end() const { return mEnd; }
    int count() const { return static_cast<int>(mEnd - mBegin); }
    const Value& at(int index) const; // a null value outside the list

private:
    const Value* mBegin = nullptr;
    const Value* mEnd = nullptr;
};
inline Elements elements(const Value& json, std::string_view key) { return Elements(member(json, key)); }

} // namespace norv::data::json
