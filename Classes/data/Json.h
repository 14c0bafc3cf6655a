#pragma once

#include "base/Ref.h"

#include <rapidjson/document.h>

#include <string>
#include <string_view>

namespace cocos2d {
class __String;
}

// The one way to write a document, and the one tolerant way to read it. Games are edited and shared by people, so any
// member may be missing or of the wrong type. Such a member reads as the caller's default, and nothing here can fail.
namespace norv::data::json {

using Value = rapidjson::Value;
using Allocator = rapidjson::Document::AllocatorType;

// Parses a whole document in place: the text is changed and must live as long as the document. It may begin with a byte
// order mark. False when the text is no JSON, or nested so deeply that readers of folders within folders would run out
// of stack.
bool parse(rapidjson::Document& document, std::string& text);

// Why a text is no document, with the place: "line 3, column 7: Missing a comma ...". Empty for a sound one.
std::string findFault(std::string text);

// The whole text of a document, indented by four spaces. Numbers that JSON has no notation for (a division by zero
// leaves them in variables) become null.
std::string write(const Value& json);

// For documents of many megabytes: memory in one block, which goes back to the system as a whole instead of leaving a
// hole below the records that were made meanwhile.
//     json::Allocator allocator = json::allocatorFor(text);
//     rapidjson::Document document(&allocator);
inline Allocator allocatorFor(const std::string& text) { return Allocator(4 * text.size() + 1024); }

// The first member of that name; a null value when there is none or when json is no object.
const Value& member(const Value& json, std::string_view key);
const Value* find(const Value& json, std::string_view key); // null: no such member, unlike for a null value

inline bool has(const Value& json, std::string_view key) { return !member(json, key).IsNull(); }

// These take over a value of the right type. Otherwise they return false, and the variable stays as it is. For an int,
// numbers are cut towards zero; a number outside the 32-bit range is of the wrong type.
bool read(const Value& value, int& number);
bool read(const Value& value, double& number);
bool read(const Value& value, float& number);
bool read(const Value& value, bool& flag);
bool read(const Value& value, cocos2d::RefPtr<cocos2d::__String>& text);

inline int toInt(const Value& value, int otherwise = 0) { return read(value, otherwise), otherwise; }
inline double toDouble(const Value& value, double otherwise = 0) { return read(value, otherwise), otherwise; }
inline bool toBool(const Value& value, bool otherwise = false) { return read(value, otherwise), otherwise; }
cocos2d::__String* toString(const Value& value, std::string_view otherwise = "");
cocos2d::__String* emptyText(); // always the same text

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

// The text of a script member. A script written in the editor's second language has its translation beside it.
inline cocos2d::__String* getScript(const Value& json, std::string_view key) {
    return getString(json, getBool(json, "useCoffeeScript") ? "javaScript" : key);
}

// The characters of a string value or a member's name; empty for any other value.
inline std::string_view text(const Value& value) {
    return value.IsString() ? std::string_view(value.GetString(), value.GetStringLength()) : std::string_view();
}

// Most names differ in length or in their first letter, which is quicker to see than to call a comparison.
inline bool isSame(std::string_view a, std::string_view b) {
    return a.size() == b.size() && (a.empty() || (a.front() == b.front() && a == b));
}

// The elements of a list, for range-for; none when the value is no list.
class Elements {
public:
    explicit Elements(const Value& list);
    const Value* begin() const { return mBegin; }
    const Value* end() const { return mEnd; }
    int count() const { return static_cast<int>(mEnd - mBegin); }
    const Value& at(int index) const; // a null value outside the list

private:
    const Value* mBegin = nullptr;
    const Value* mEnd = nullptr;
};
inline Elements elements(const Value& json, std::string_view key) { return Elements(member(json, key)); }

// The members of an object in document order, each with a name and a value; none when the value is no object.
class Members {
public:
    explicit Members(const Value& json);
    const Value::Member* begin() const { return mBegin; }
    const Value::Member* end() const { return mEnd; }

private:
    const Value::Member* mBegin = nullptr;
    const Value::Member* mEnd = nullptr;
};
inline Members members(const Value& json) { return Members(json); }

} // namespace norv::data::json
