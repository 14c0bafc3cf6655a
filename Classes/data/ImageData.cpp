#include "data/ImageData.h"

#include "data/RecordLists.h"
#include "render/Image.h"

#include <algorithm>

namespace norv::data {

namespace {

const Field imageFields[] = {
    field<&ImageData::mHorzDivCount>("horzDivCount", required),
    field<&ImageData::mVertDivCount>("vertDivCount", required),
};

} // namespace

FieldTable ImageData::getFields() { return imageFields; }
bool ImageData::init(const json::Value& json, const std::string& basePath) {
    if (readFolder(this, json, basePath)) return true;
    readFilenames(json, basePath);
    if (!cocos2d::Image::readSize(mFilename->getValue(), &mTexWidth, &mTexHeight)) mTexWidth = mTexHeight = 0;
    return readFields(this, imageFields, json);
}

cocos2d::Size ImageData::getCellSize(int columns, int rows) const {
    return cocos2d::Size(mTexWidth / std::max(columns, 1), mTexHeight / std::max(rows, 1));
}

} // namespace norv::data
