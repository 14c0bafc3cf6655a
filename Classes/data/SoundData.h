#pragma once

#include "data/ResourceData.h"

namespace norv::data {

// The settings that background music, sound effects and voices share.
class SoundData : public ResourceData {
public:
    static FieldTable getFields();
    float getVolumeNormalize() const { return static_cast<float>(mVolume * 0.01); }

    NORV_FIELD(int, Volume, 100) // percent
    NORV_FIELD(int, Pan, 0)
    NORV_FIELD(int, Pitch, 0)
    NORV_FIELD(bool, Loop, false)
    NORV_FIELD(bool, SrcLoop, false) // of the source file

protected:
    bool readSound(const json::Value& json, const std::string& basePath);
};

class BgmData : public SoundData {
public:
    static BgmData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<BgmData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);
};

class SeData : public SoundData {
public:
    static SeData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<SeData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);
};

class VoiceData : public SoundData {
public:
    static VoiceData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<VoiceData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);
};

} // namespace norv::data
