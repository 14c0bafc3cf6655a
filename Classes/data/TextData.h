#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// A text of the project in all its languages.
class TextData : public cocos2d::Ref {
public:
    static TextData* create(const json::Value& json, cocos2d::__Array* languageList) {
        return createRecord<TextData>(json, languageList);
    }
    static TextData* create() { return createRecord<TextData>(); } // stands in for a missing text
    virtual bool init(const json::Value& json, cocos2d::__Array* languageList);
    virtual bool init() { return true; }
    static FieldTable getFields();

    const char* getText(const char* language) const; // null: the project's main language; "" when there is no text

    NORV_FIELD(unsigned int, Id, -1)
    NORV_REF(cocos2d::__String, Name)
    NORV_FIELD(unsigned int, FontId, -1)
    NORV_FIELD(int, LetterSpacing, 0)
    NORV_FIELD(int, LineSpacing, 0)
    NORV_REF(cocos2d::__Dictionary, TextList) // __String by language
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
};

} // namespace norv::data
