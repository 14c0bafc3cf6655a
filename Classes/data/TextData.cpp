#include "data/TextData.h"

#include "data/MainLanguage.h"
#include "data/RecordLists.h"

namespace norv::data {

FieldTable TextData::getFields() {
    static constexpr Field fields[] = {
        field<&TextData::mFontId>("fontId", required),
        field<&TextData::mLetterSpacing>("letterSpacing", required),
        field<&TextData::mLineSpacing>("lineSpacing", required),
    };
    return fields;
}

bool TextData::init(const json::Value& json, cocos2d::__Array* languageList) {
    if (readFolder(this, json, languageList)) return true;
    readFields(this, getFields(), json);
    setTextList(cocos2d::__Dictionary::create());
    const json::Value& texts = json::member(json, "text");
    for (const auto* language : cocos2d::walk<cocos2d::__String>(languageList)) {
        const json::Value& text = json::member(texts, language->getValue());
        if (text.IsString()) mTextList->setObject(json::toString(text), language->getValue());
    }
    return true;
}

const char* TextData::getText(const char* language) const {
    const std::string_view key = language ? std::string_view(language) : currentMainLanguage;
    const cocos2d::Ref* text = mTextList ? mTextList->objectForKey(key) : nullptr;
    return text ? static_cast<const cocos2d::__String*>(text)->getCString() : "";
}

} // namespace norv::data
