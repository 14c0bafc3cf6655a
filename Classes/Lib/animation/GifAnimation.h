#pragma once

#include "base/Ref.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace cocos2d {
class Texture2D;
}

namespace norv {

// The pictures of a GIF file and the time for which each is shown, in ticks of 1/300 s. The animation always repeats.
// All living animations of a file share its decoded pictures.
class GifAnimation : public cocos2d::Ref {
public:
    struct Bitmap {
        const uint8_t* data; // RGBA, top row first
        size_t length;       // bytes
        int width, height;
    };

    static bool isGifFile(const char* path); // false for null

    // Null when the file can't be read, holds no picture or would take too much memory. A damaged file ends with its
    // last readable picture.
    static GifAnimation* create(const std::string& path);
    ~GifAnimation() override;

    void play(int start);  // begins at the start of that picture
    bool update(float dt); // seconds; true when the picture on show has changed
    cocos2d::Texture2D* getCurrentTexture() const { return getTexture(mCurrent); }

    const Bitmap* getBitmap(int index) const;        // null outside the list
    cocos2d::Texture2D* getTexture(int index) const; // shared, too; made when it is first shown
    int getWidth() const { return getBitmap(0)->width; }
    int getHeight() const { return getBitmap(0)->height; }
    int getFrameCount() const;
    int getLength() const;
    int getFrameAt(int tick) const;
    int getFirstTick(int index) const; // beyond the last picture, that of the last

    // --- only for plug-ins: no part of the program calls these ---
    const Bitmap* getCurrentBitmap() const { return getBitmap(mCurrent); }

private:
    struct Picture;
    using Pictures = std::vector<Picture>;
    explicit GifAnimation(std::shared_ptr<const Pictures> pictures);
    static Pictures decode(const std::string& path);

    const std::shared_ptr<const Pictures> mPictures;
    int mCurrent = 0;
    double mShownFor = 0; // ticks
};

} // namespace norv
