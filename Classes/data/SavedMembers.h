#pragma once

#include "base/Ref.h"
#include "base/Vec2.h"
#include "data/Json.h"

#include <cmath>
#include <cstring>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

// Save slots are written and read by one table: every record has a function that names its members in the order of the
// document. A writer takes them from there, a reader fills them in. An absent member, or a member of the wrong type,
// keeps the value that the record starts with.
//
//     struct SavedChild {
//         int instanceId = -1;
//         cocos2d::Vec2 offset;
//     };
//     template<class Members>
//     void listMembers(Members& members, SavedChild& child) {
//         members("instanceId", child.instanceId);
//         members("offsetX", child.offset.x);
//         members("offsetY", child.offset.y);
//     }
//
// Members may be numbers, flags, texts, vectors (two numbers), other records, lists of all these, lists with names (an
// object in the document), and optional values, which are written when they are there.
namespace norv::data {

template<class T>
using NamedList = std::vector<std::pair<std::string, T>>;

namespace detail {
template<class T>
constexpr bool isList = false;
template<class T>
constexpr bool isList<std::vector<T>> = true;
template<class T>
constexpr bool isNamedList = false;
template<class T>
constexpr bool isNamedList<NamedList<T>> = true;
template<class T>
constexpr bool isOptional = false;
template<class T>
constexpr bool isOptional<std::optional<T>> = true;
template<class T>
constexpr bool isReference = false;
template<class T>
constexpr bool isReference<cocos2d::RefPtr<T>> = true;
} // namespace detail

// Tells a document its values one by one, so that each record takes only the memory of its members. A record that gets
// members added keeps room for 16 of them, and a save holds thousands of variables that have two.
class SaveWriter {
public:
    static constexpr bool isReading = false;

    template<class T>
    static json::Value toJson(T& value, json::Allocator& allocator) {
        rapidjson::Document document(&allocator);
        const auto tell = [&value](rapidjson::Document& events) { return SaveWriter(events).write(value), true; };
        json::Value json;
        json.Swap(document.Populate(tell));
        return json;
    }

    template<class T>
    void operator()(const char* key, T& value) {
        if constexpr (detail::isOptional<T>) {
            if (value) (*this)(key, *value);
        } else {
            mEvents.Key(key, static_cast<rapidjson::SizeType>(std::strlen(key)), true);
            write(value);
            ++mCount;
        }
    }
    // A member that is only written when it differs from the usual value.
    template<class T>
    void unless(const T& usual, const char* key, T& value) {
        if (value != usual) (*this)(key, value);
    }
    // A list or a record that is only written when it isn't empty.
    template<class T>
    void unlessEmpty(const char* key, T& value) {
        const json::Value member = toJson(value, mEvents.GetAllocator());
        const bool isEmpty = member.IsArray() ? member.Empty() : member.ObjectEmpty();
        if (!isEmpty) (*this)(key, member);
    }
    // A member behind accessors.
    template<class Record, class Get, class Set>
    void property(const char* key, Record& record, Get get, Set) {
        auto value = std::invoke(get, record);
        (*this)(key, value);
    }
    // Members of a part that writes and reads them itself, among the members of the record.
    template<class T>
    void include(cocos2d::RefPtr<T>& part) {
        json::Value members(rapidjson::kObjectType);
        part->getJsonData(members, mEvents.GetAllocator());
        for (const auto& member : json::members(members)) (*this)(member.name.GetString(), member.value);
    }

private:
    explicit SaveWriter(rapidjson::Document& events) : mEvents(events) {}

    void write(const json::Value& value) { value.Accept(mEvents); }
    template<class T>
    void write(T& value) {
        if constexpr (std::is_floating_point_v<T>) {
            write(std::isfinite(value) ? json::Value(value) : json::Value()); // JSON has no notation for other numbers
        } else if constexpr (std::is_enum_v<T>) {
            write(json::Value(static_cast<int>(value)));
        } else if constexpr (std::is_arithmetic_v<T>) {
            write(json::Value(value));
        } else if constexpr (std::is_same_v<T, std::string>) {
            mEvents.String(value.data(), static_cast<rapidjson::SizeType>(value.size()), true);
        } else if constexpr (std::is_same_v<T, cocos2d::Vec2>) {
            mEvents.StartArray();
            write(value.x);
            write(value.y);
            mEvents.EndArray(2);
        } else if constexpr (detail::isReference<T>) {
            write(*value);
        } else if constexpr (detail::isList<T> && !detail::isNamedList<T>) {
            mEvents.StartArray();
            for (auto& element : value) write(element);
            mEvents.EndArray(static_cast<rapidjson::SizeType>(value.size()));
        } else {
            SaveWriter record(mEvents);
            mEvents.StartObject();
            if constexpr (detail::isNamedList<T>) {
                for (auto& [name, element] : value) record(name.c_str(), element);
            } else {
                listMembers(record, value);
            }
            mEvents.EndObject(record.mCount);
        }
    }

    rapidjson::Document& mEvents;
    rapidjson::SizeType mCount = 0; // of the members told so far
};

class SaveReader {
public:
    static constexpr bool isReading = true;

    explicit SaveReader(const json::Value& json) : mJson(json) {}

    template<class T>
    void operator()(const char* key, T& value) {
        if (const json::Value* member = json::find(mJson, key)) read(*member, value);
    }
    template<class T>
    void unless(const T&, const char* key, T& value) {
        (*this)(key, value);
    }
    template<class T>
    void unlessEmpty(const char* key, T& value) {
        (*this)(key, value);
    }
    template<class Record, class Get, class Set>
    void property(const char* key, Record& record, Get get, Set set) {
        auto value = std::invoke(get, record);
        (*this)(key, value);
        std::invoke(set, record, value);
    }
    template<class T>
    void include(cocos2d::RefPtr<T>& part) {
        part = T::create();
        part->setJsonData(mJson);
    }

    template<class T>
    static void read(const json::Value& json, T& value) {
        if constexpr (std::is_floating_point_v<T>) {
            if (json.IsNull()) value = std::numeric_limits<T>::quiet_NaN();
            json::read(json, value);
        } else if constexpr (std::is_same_v<T, unsigned int>) {
            int number = 0;
            if (json.IsUint()) {
                value = json.GetUint();
            } else if (json::read(json, number)) {
                value = static_cast<unsigned int>(number);
            }
        } else if constexpr (std::is_enum_v<T>) {
            value = static_cast<T>(json::toInt(json, static_cast<int>(value)));
        } else if constexpr (std::is_arithmetic_v<T>) {
            json::read(json, value);
        } else if constexpr (std::is_same_v<T, std::string>) {
            if (json.IsString()) value = json::text(json);
        } else if constexpr (std::is_same_v<T, cocos2d::Vec2>) {
            if (!json.IsArray() || json.Size() != 2) return;
            read(json[0], value.x);
            read(json[1], value.y);
        } else if constexpr (detail::isNamedList<T>) {
            for (const auto& member : json::members(json)) {
                read(member.value,
                     value.emplace_back(json::text(member.name), typename T::value_type::second_type()).second);
            }
        } else if constexpr (detail::isList<T>) {
            for (const json::Value& element : json::Elements(json)) read(element, value.emplace_back());
        } else if constexpr (detail::isOptional<T>) {
            read(json, value.emplace());
        } else if constexpr (detail::isReference<T>) {
            value = value.adopt(new std::remove_pointer_t<decltype(value.get())>);
            read(json, *value);
        } else {
            SaveReader reader(json);
            listMembers(reader, value);
        }
    }

private:
    const json::Value& mJson;
};

} // namespace norv::data
