#include "data/Json.h"
#include "data/ProjectData.h"

#include <algorithm>

namespace norv::data {

rapidjson::Document ProjectData::serializeConfig() const {
    rapidjson::Document document(rapidjson::kObjectType);
    auto& allocator = document.GetAllocator();
    json::Value display(rapidjson::kObjectType);
    display.AddMember("screenSettings", mScreenSettings, allocator);
    display.AddMember("magnifyWindow", mMagnifyWindow, allocator);
    display.AddMember("windowMagnification", mWindowMagnification, allocator);
    display.AddMember("language", json::Value(mGameInformation->getMainLanguage(), allocator), allocator);
    document.AddMember("displayData", display, allocator);
    document.AddMember("soundData", mSoundSetting->serialize(allocator), allocator);
    document.AddMember("inputMapping", mInputMapping->serialize(allocator), allocator);
    return document;
}

void ProjectData::deserializeConfig(const json::Value& json) {
    const json::Value& display = json::member(json, "displayData");
    setScreenSettings(json::getInt(display, "screenSettings", mScreenSettings));
    setMagnifyWindow(json::getBool(display, "magnifyWindow", mMagnifyWindow));
    setWindowMagnification(std::max(json::getInt(display, "windowMagnification", mWindowMagnification), 1));

    // The language is named by its code or, in older documents, by its place in the list.
    const json::Value& language = json::member(display, "language");
    const char* code =
        language.IsString() ? language.GetString() : mGameInformation->getLanguage(json::toInt(language, -1));
    if (code && mGameInformation->getLanguageId(code) >= 0) {
        mGameInformation->setMainLanguage(cocos2d::__String::create(code));
    }
    mSoundSetting->deserialize(json::member(json, "soundData"));
    mInputMapping->deserialize(json::member(json, "inputMapping"));
}

} // namespace norv::data
