#include "render/Image.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/PictureFormats.h"

namespace cocos2d {

bool Image::initWithImageFile(const std::string& path) {
    const Data file = FileUtils::getInstance()->getDataFromFile(path);
    if (decode(file.getBytes(), file.getSize())) return true;
    logOnce("The picture " + path + " is missing, damaged or too large.");
    return false;
}

bool Image::initWithImageData(const uint8_t* data, size_t length) {
    if (decode(data, length)) return true;
    log("A picture of %zu bytes is damaged.", length);
    return false;
}

bool Image::decode(const uint8_t* data, size_t length) {
    Picture picture;
    if (!readPicture({data, length}, true, &picture)) return false;
    mWidth = picture.width;
    mHeight = picture.height;
    mPixels = std::move(picture.pixels);
    return true;
}

bool Image::initWithRawData(const uint8_t* rgba, int width, int height) {
    if (width < 1 || height < 1) return false;
    mWidth = width;
    mHeight = height;
    mPixels.assign(rgba, rgba + size_t(width) * height * 4);
    return true;
}

bool Image::readSize(const std::string& path, int* width, int* height) {
    // The size mostly stands in the first kilobyte, but a JPEG may begin with a small picture of itself.
    for (size_t length = 1024;; length *= 8) {
        const Data start = FileUtils::getInstance()->getStart(path, length);
        Picture picture;
        if (readPicture({start.getBytes(), start.getSize()}, false, &picture)) {
            *width = picture.width;
            *height = picture.height;
            return true;
        }
        if (start.getSize() < length) break; // the file is shorter than this: all of it was read
    }
    logOnce("The picture " + path + " is missing, damaged or too large.");
    return false;
}

} // namespace cocos2d
