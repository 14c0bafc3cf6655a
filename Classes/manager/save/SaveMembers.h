#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"

#include <rapidjson/document.h>

#include <string>
#include <type_traits>

namespace norv {

// One object of a document that is being built; its members stand in the order in which they are added.
//     return Members(allocator).add("id", 5).add("x", 1.5f).take();
class Members {
public:
    using Allocator = rapidjson::Document::AllocatorType;
    using Value = rapidjson::Value;

    explicit Members(Allocator& allocator) : mJson(rapidjson::kObjectType), mAllocator(allocator) {}

    template<size_t length, class T>
    Members& add(const char (&key)[length], T value) {
        if constexpr (std::is_same_v<T, Value>) {
            mJson.AddMember(key, value, mAllocator);
        } else {
            mJson.AddMember(key, Value(value), mAllocator);
        }
        return *this;
    }
    Members& add(const std::string& key, Value value) {
        mJson.AddMember(text(key), value, mAllocator);
        return *this;
    }
    template<size_t length>
    Members& addText(const char (&key)[length], const std::string& text) {
        return add(key, this->text(text));
    }
    Value take() { return std::move(mJson); }

private:
    Value text(const std::string& text) const {
        return {text.data(), static_cast<rapidjson::SizeType>(text.size()), mAllocator};
    }

    Value mJson;
    Allocator& mAllocator;
};

// An array with what the function makes of each element.
template<class Element, class List, class Build>
rapidjson::Value buildList(const List* elements, Members::Allocator& allocator, Build build) {
    rapidjson::Value list(rapidjson::kArrayType);
    for (Element* element : cocos2d::walk<Element>(elements)) list.PushBack(build(element), allocator);
    return list;
}

inline rapidjson::Value buildPair(cocos2d::Vec2 pair, Members::Allocator& allocator) {
    rapidjson::Value json(rapidjson::kArrayType);
    json.PushBack(pair.x, allocator).PushBack(pair.y, allocator);
    return json;
}

} // namespace norv
