#pragma once

#include "data/ResourceData.h"

namespace norv::data {

class PluginData : public ResourceData {
public:
    static PluginData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<PluginData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);

    const char* getInternalJson() { return text(mInternalJson); } // null for a folder
    const char* getParamValueJson() { return text(mParamValueJson); }

    NORV_FIELD(bool, Enabled, false)
    NORV_REF(cocos2d::__String, InternalJson) // handed to the plug-in as it stands
    NORV_REF(cocos2d::__String, ParamValueJson)
};

} // namespace norv::data

// A path that starts with a drive letter stays as it is. Any other path gets the base in front, which ends with its
// separator.
std::string joinPath(std::string path, const std::string& base);
