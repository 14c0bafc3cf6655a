#include "data/Json.h"

#include "base/Numbers.h"
#include "base/Values.h"
#include "data/Mistakes.h"

#include <rapidjson/error/en.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace norv::data::json {

namespace {

const Value nullValue;

constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

// A folder costs two levels, so this allows folders about 250 deep.
constexpr int deepestNesting = 512;

// Hands the parser's events on to the document and stops it at too deep a level. Numbers come as text and are read
// here, in full precision, so that a saved number comes back unchanged.
class DepthGuard {
public:
    explicit DepthGuard(rapidjson::Document& document) : mDocument(document) {}
    bool Null() { return mDocument.Null(); }
    bool Bool(bool value) { return mDocument.Bool(value); }
    bool Int(int value) { return mDocument.Int(value); }
    bool Uint(unsigned value) { return mDocument.Uint(value); }
    bool Int64(int64_t value) { return mDocument.Int64(value); }
    bool Uint64(uint64_t value) { return mDocument.Uint64(value); }
    bool Double(double value) { return mDocument.Double(value); }
    bool RawNumber(const char* text, rapidjson::SizeType length, bool copy) { return number(text, text + length); }
    bool String(const char* text, rapidjson::SizeType length, bool copy) {
        return mDocument.String(text, length, copy);
    }
    bool Key(const char* text, rapidjson::SizeType length, bool copy) { return mDocument.Key(text, length, copy); }
    bool StartObject() { return ++mDepth <= deepestNesting && mDocument.StartObject(); }
    bool EndObject(rapidjson::SizeType count) { return --mDepth, mDocument.EndObject(count); }
    bool StartArray() { return ++mDepth <= deepestNesting && mDocument.StartArray(); }
    bool EndArray(rapidjson::SizeType count) { return --mDepth, mDocument.EndArray(count); }

private:
    // The library has checked the notation. Its own conversion reads outside one of its tables for some long numbers.
    bool number(const char* text, const char* end) {
        int64_t whole;
        const auto [stop, error] = std::from_chars(text, end, whole);
        if (stop == end && error == std::errc()) return mDocument.Int64(whole);
        uint64_t large;
        if (stop == end && std::from_chars(text, end, large).ec == std::errc()) return mDocument.Uint64(large);
        double real;
        if (std::from_chars(text, end, real).ec == std::errc()) return mDocument.Double(real);
        long double extreme = 0; // its value tells a too small number, which reads as 0, from a too large one
        std::from_chars(text, end, extreme);
        return mDocument.Double(static_cast<double>(extreme));
    }

    rapidjson::Document& mDocument;
    int mDepth = 0;
};

// Writes numbers that aren't finite as null. The library itself would stop in the middle of the text.
class FiniteWriter : public rapidjson::PrettyWriter<rapidjson::StringBuffer> {
public:
    using PrettyWriter::PrettyWriter;
    bool Double(double value) { return std::isfinite(value) ? PrettyWriter::Double(value) : Null(); }
};

} // namespace

static rapidjson::ParseResult parseText(rapidjson::Document& document, std::string& text) {
    rapidjson::ParseResult result;
    auto generate = [&](rapidjson::Document& events) {
        constexpr unsigned flags = rapidjson::kParseInsituFlag | rapidjson::kParseNumbersAsStringsFlag;
        rapidjson::InsituStringStream stream(text.data() +
                                             (text.starts_with(byteOrderMark) ? byteOrderMark.size() : 0));
        DepthGuard guard(events);
        result = rapidjson::Reader().Parse<flags>(stream, guard);
        return !result.IsError();
    };
    document.Populate(generate);
    return result;
}

bool parse(rapidjson::Document& document, std::string& text) { return !parseText(document, text).IsError(); }

std::string findFault(std::string text) {
    if (text.starts_with(byteOrderMark)) text.erase(0, byteOrderMark.size());
    rapidjson::Document document;
    std::string changed = text;
    const rapidjson::ParseResult result = parseText(document, changed);
    if (!result.IsError()) return "";
    std::string fault = result.Code() == rapidjson::kParseErrorTermination ? "lists are nested too deeply"
                                                                           : rapidjson::GetParseError_En(result.Code());
    if (fault.ends_with('.')) fault.pop_back();
    const std::string before = text.substr(0, result.Offset());
    const auto isCharacter = [](char byte) { return (byte & 0xC0) != 0x80; }; // not a further byte of a character
    const auto lineStart = before.begin() + static_cast<long>(before.rfind('\n') + 1);
    return "line " + std::to_string(1 + std::count(before.begin(), before.end(), '\n')) + ", column " +
           std::to_string(1 + std::count_if(lineStart, before.end(), isCharacter)) + ": " + fault;
}

std::string write(const Value& json) {
    rapidjson::StringBuffer text;
    FiniteWriter writer(text);
    json.Accept(writer);
    return {text.GetString(), text.GetSize()};
}

const Value* find(const Value& json, std::string_view key) {
    for (const auto& entry : members(json)) {
        if (isSame(text(entry.name), key)) return &entry.value;
    }
    Mistakes::noteMissing(json, key);
    return nullptr;
}

const Value& member(const Value& json, std::string_view key) {
    const Value* found = find(json, key);
    return found ? *found : nullValue;
}

namespace {
bool refuse(const Value& value, const char* mistake) {
    Mistakes::note(value, mistake);
    return false;
}
} // namespace

bool read(const Value& value, int& number) {
    if (value.IsInt()) {
        number = value.GetInt();
        return true;
    }
    if (!value.IsNumber()) return refuse(value, "should be a number");
    if (!cocos2d::fitsInt(value.GetDouble())) return refuse(value, "is too large");
    number = static_cast<int>(value.GetDouble());
    return true;
}

bool read(const Value& value, double& number) {
    if (!value.IsNumber()) return refuse(value, "should be a number");
    number = value.GetDouble();
    return true;
}

bool read(const Value& value, float& number) {
    double real;
    if (!read(value, real)) return false;
    if (std::abs(real) > std::numeric_limits<float>::max()) return refuse(value, "is too large");
    number = static_cast<float>(real);
    return true;
}

bool read(const Value& value, bool& flag) {
    if (!value.IsBool()) return refuse(value, "should be true or false");
    flag = value.GetBool();
    return true;
}

bool read(const Value& value, cocos2d::RefPtr<cocos2d::__String>& text) {
    if (!value.IsString()) return refuse(value, "should be a text");
    text = toString(value);
    return true;
}

cocos2d::__String* toString(const Value& value, std::string_view otherwise) {
    if (!value.IsString()) refuse(value, "should be a text");
    const std::string_view characters = value.IsString() ? text(value) : otherwise;
    return characters.empty() ? emptyText() : cocos2d::__String::create(characters);
}

// Documents are full of empty notes, and texts never change, so one text serves all of them.
cocos2d::__String* emptyText() {
    static const cocos2d::RefPtr<cocos2d::__String> empty = cocos2d::__String::create("");
    return empty;
}

Elements::Elements(const Value& list) {
    if (!list.IsArray()) {
        refuse(list, "should be a list: [...]");
        return;
    }
    mBegin = list.Begin();
    mEnd = list.End();
}

Members::Members(const Value& json) {
    if (!json.IsObject()) refuse(json, "should be an object: {...}");
    if (!json.IsObject() || json.ObjectEmpty()) return; // an empty object has no first member to point to
    mBegin = &*json.MemberBegin();
    mEnd = mBegin + json.MemberCount();
}

const Value& Elements::at(int index) const { return index >= 0 && index < count() ? mBegin[index] : nullValue; }

} // namespace norv::data::json
