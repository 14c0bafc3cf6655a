#include "data/ResourceData.h"

#include "data/MovieData.h"
#include "data/PluginData.h"
#include "data/RecordLists.h"
#include "data/SoundData.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace norv::data {

namespace {

const Field fileFields[] = {
    field<&ResourceData::mFilename>("filename", required),
    field<&ResourceData::mSrcFilename>("srcFilename", required),
};

const Field movieFields[] = {
    field<&MovieData::mVolume>("volume", required),
    field<&MovieData::mWidth>("width", required),
    field<&MovieData::mHeight>("height", required),
};

const Field soundFields[] = {
    field<&SoundData::mVolume>("volume", required),   field<&SoundData::mPan>("pan", required),
    field<&SoundData::mPitch>("pitch", required),     field<&SoundData::mLoop>("loop", required),
    field<&SoundData::mSrcLoop>("srcLoop", required),
};

// A member of any type as JSON text without white space.
cocos2d::__String* writeMember(const json::Value& json, std::string_view key) {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    json::member(json, key).Accept(writer);
    return cocos2d::__String::create({buffer.GetString(), buffer.GetSize()});
}

} // namespace

FieldTable ResourceData::getFields() { return fileFields; }

void ResourceData::readFilenames(const json::Value& json, const std::string& basePath) {
    readFields(this, fileFields, json);
    setFilename(cocos2d::__String::create(basePath + mFilename->getValue()));
}

FieldTable MovieData::getFields() { return movieFields; }
bool MovieData::init(const json::Value& json, const std::string& basePath) {
    if (readFolder(this, json, basePath)) return true;
    readFilenames(json, basePath);
    return readFields(this, movieFields, json);
}

FieldTable SoundData::getFields() { return soundFields; }
bool SoundData::readSound(const json::Value& json, const std::string& basePath) {
    readFilenames(json, basePath);
    return readFields(this, soundFields, json);
}

bool BgmData::init(const json::Value& json, const std::string& basePath) {
    return readFolder(this, json, basePath) || readSound(json, basePath);
}
bool SeData::init(const json::Value& json, const std::string& basePath) {
    return readFolder(this, json, basePath) || readSound(json, basePath);
}
bool VoiceData::init(const json::Value& json, const std::string& basePath) {
    return readFolder(this, json, basePath) || readSound(json, basePath);
}

bool PluginData::init(const json::Value& json, const std::string& basePath) {
    if (readFolder(this, json, basePath)) return true;
    readFilenames(json, basePath);
    setEnabled(json::getBool(json, "enabled"));
    setInternalJson(writeMember(json, "internalJson"));
    setParamValueJson(writeMember(json, "paramValueJson"));
    return true;
}

} // namespace norv::data

std::string joinPath(std::string path, const std::string& base) {
    const auto isLetter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
    return path.size() >= 2 && isLetter(path[0]) && path[1] == ':' ? path : base + path;
}
