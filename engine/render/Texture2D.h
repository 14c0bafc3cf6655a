#pragma once

#include "base/Rect.h"
#include "base/Ref.h"

#include <cstdint>
#include <string>

namespace cocos2d {

class Image;

// A picture on the graphics card. Without a graphics context it only has a running number and its sizes; all calls
// still work.
class Texture2D : public Ref {
public:
    enum class PixelFormat { RGBA8888, A8 }; // A8 is read as white with alpha

    Texture2D() = default;
    ~Texture2D() override;
    bool initWithImage(const Image* image);
    // Null data makes a texture to be drawn into. It is one transparent texel until reserveMemory().
    bool initWithData(const void* data, size_t length, PixelFormat format, int width, int height,
                      const Size& contentSize);
    void reserveMemory();
    void updateWithData(const void* data); // the whole picture
    void updateWithData(const void* data, int x, int y, int width, int height);

    int getPixelsWide() const { return mWidth; }
    int getPixelsHigh() const { return mHeight; }
    const Size& getContentSize() const { return mContentSize; }
    unsigned int getName() const { return mName; }       // of OpenGL
    const std::string& getPath() const { return mPath; } // as the caller wrote it
    void setPath(const std::string& path) { mPath = path; }

    void setAliasTexParameters();     // nearest
    void setAntiAliasTexParameters(); // linear, the default
    void setTexParameters(unsigned int min, unsigned int mag, unsigned int wrapS, unsigned int wrapT);

    // Whether this is the picture of a render target: its colours are multiplied by their alpha already, and its first
    // row is the lowest. Sprites take care of both, so callers can show it like any other picture.
    bool isTarget() const { return mTarget; }
    void setTarget(bool target) { mTarget = target; }

    bool isPreloaded() const { return mPreloaded; }
    void setPreloaded(bool preloaded) { mPreloaded = preloaded; }

private:
    unsigned int mName = 0;
    int mWidth = 0;
    int mHeight = 0;
    PixelFormat mFormat = PixelFormat::RGBA8888;
    Size mContentSize;
    std::string mPath;
    bool mPreloaded = false;
    bool mTarget = false;
};

} // namespace cocos2d
