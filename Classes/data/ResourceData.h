#pragma once

#include "data/RecordFields.h"

#include <string>

namespace norv::data {

// The common part of all records of a resource file: pictures, movies, sounds, plug-ins. A folder has no file.
class ResourceData : public cocos2d::Ref {
public:
    static FieldTable getFields();
    const char* getFilename() { return text(mFilename); } // null when there is none
    const char* getSrcFilename() { return text(mSrcFilename); }

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_REF(cocos2d::__String, Filename)    // complete, with the project's folder
    NORV_REF(cocos2d::__String, SrcFilename) // the name of the source file in the document
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children) // of a folder: records of the same class by id

protected:
    static const char* text(cocos2d::__String* value) { return value ? value->getCString() : nullptr; }
    void readFilenames(const json::Value& json, const std::string& basePath);
};

} // namespace norv::data
