#pragma once

#include "base/Ref.h"

#include <cstdint>
#include <string>
#include <vector>

namespace cocos2d {

// A decoded picture: RGBA, 8 bits each, straight alpha, top row first. Reads PNG, JPEG and the first frame of a GIF,
// which are told apart by their first bytes. Loading a picture that can't be decoded gives false and one line in the
// log, and changes nothing.
class Image : public Ref {
public:
    Image() = default;
    bool initWithImageFile(const std::string& path);
    bool initWithImageData(const uint8_t* data, size_t length);
    bool initWithRawData(const uint8_t* rgba, int width, int height);

    int getWidth() const { return mWidth; }
    int getHeight() const { return mHeight; }
    const uint8_t* getData() const { return mPixels.data(); }
    size_t getDataLen() const { return mPixels.size(); }

    // Reads only the start of the file.
    static bool readSize(const std::string& path, int* width, int* height);

private:
    bool decode(const uint8_t* data, size_t length);

    int mWidth = 0;
    int mHeight = 0;
    std::vector<uint8_t> mPixels;
};

} // namespace cocos2d
