#include "data/FontData.h"

#include "base/Utf8.h"
#include "data/MainLanguage.h"
#include "data/RecordLists.h"

#include <algorithm>

namespace norv::data {

namespace {

using FontSetting = FontData::FontSetting;

constexpr std::string_view ownSetting = "mainLanguage";

const Field settingFields[] = {
    field<&FontSetting::mImageFontFlag>("imageFontFlag", required),
    field<&FontSetting::mImageId>("imageId", required),
    field<&FontSetting::mFontName>("fontName", required),
    field<&FontSetting::mTtfName>("ttfName", required),
    field<&FontSetting::mFontSize>("fontSize", required),
    field<&FontSetting::mAntialiasDisabled>("antialiasDisabled", optional),
    field<&FontSetting::mAliasThreshold>("aliasThreshold", optional),
    field<&FontSetting::mFixedWidth>("fixedWidth", required),
    field<&FontSetting::mHankakuWidth>("hankakuWidth", required),
    field<&FontSetting::mZenkakuWidth>("zenkakuWidth", required),
    field<&FontSetting::mLetterLayout>("letterLayout", required),
};

const char* textOf(const cocos2d::__String* text) { return text ? text->getCString() : ""; }

} // namespace

FieldTable FontData::FontSetting::getFields() { return settingFields; }

bool FontData::FontSetting::init(const json::Value& json) {
    readFields(this, settingFields, json);
    if (mImageFontFlag) measureLetterLayout();
    return true;
}

// Each line of the layout is a row of the image. A line break at the very end starts no further row.
void FontData::FontSetting::measureLetterLayout() {
    std::string_view rest = mLetterLayout->getValue();
    std::string letters;
    std::u32string line;
    mLetterRowCount = 0;
    while (!rest.empty()) {
        const size_t length = std::min(rest.find('\n'), rest.size());
        std::string_view row = rest.substr(0, length);
        if (row.ends_with('\r')) row.remove_suffix(1);
        if (cocos2d::utf8ToCodePoints(row, &line))
            mLetterColumnCount = std::max(mLetterColumnCount, static_cast<int>(line.size()));
        letters += row;
        rest.remove_prefix(std::min(length + 1, rest.size()));
        ++mLetterRowCount;
    }
    setLetterLayoutWithoutLF(cocos2d::__String::create(letters));
}

bool FontData::init(const json::Value& json) {
    if (readFolder(this, json)) return true;
    setLocaleSettings(cocos2d::__Dictionary::create());
    mLocaleSettings->setObject(FontSetting::create(json), ownSetting);
    for (const auto& [language, setting] : json::members(json::member(json, "localeSettings")))
        mLocaleSettings->setObject(FontSetting::create(setting), json::text(language));
    return true;
}

FontData::FontSetting* FontData::getMainFontSetting() const {
    if (!mLocaleSettings) return nullptr;
    cocos2d::Ref* setting = mLocaleSettings->objectForKey(currentMainLanguage);
    return static_cast<FontSetting*>(setting ? setting : mLocaleSettings->objectForKey(ownSetting));
}

const char* FontData::getFontName() const {
    const FontSetting* setting = getMainFontSetting();
    return setting ? textOf(setting->getFontName()) : "";
}
const char* FontData::getTTFName() const {
    const FontSetting* setting = getMainFontSetting();
    return setting ? textOf(setting->getTtfName()) : "";
}
const char* FontData::getLetterLayout() const {
    const FontSetting* setting = getMainFontSetting();
    return setting ? textOf(setting->getLetterLayout()) : "";
}
const char* FontData::getLetterLayoutWithoutLF() const {
    const FontSetting* setting = getMainFontSetting();
    return setting ? textOf(setting->getLetterLayoutWithoutLF()) : "";
}

} // namespace norv::data
