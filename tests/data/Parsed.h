#pragma once

#include "base/Containers.h"
#include "data/Json.h"

#include <gtest/gtest.h>

#include <vector>

// A JSON document for a test. Single quotes stand for double ones, to keep the text readable.
class Parsed {
public:
    explicit Parsed(std::string text) : mText(std::move(text)) {
        for (char& c : mText) {
            if (c == '\'') c = '"';
        }
        EXPECT_TRUE(norv::data::json::parse(mDocument, mText)) << "The test's own document is no JSON";
    }
    operator const rapidjson::Value&() const { return mDocument; }

private:
    std::string mText;
    rapidjson::Document mDocument;
};

// The keys of the records in the order of the list.
inline std::vector<int> keysOf(const cocos2d::__Dictionary* records) {
    std::vector<int> keys;
    for (const auto& entry : *records) keys.push_back(entry.key);
    return keys;
}
