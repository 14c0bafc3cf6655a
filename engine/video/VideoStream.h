#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace cocos2d {

// One movie file being played: its pictures for the caller to take, its sound straight to the speakers. Pictures are
// decoded on threads of the library's own. Without a window there are neither, and the movie takes the game's time.
class VideoStream {
public:
    // Does in the background what would make the first movie late.
    static void prepare();

    // Null when the file doesn't exist or the size is none that a texture can have. Pictures are scaled to the size.
    static std::unique_ptr<VideoStream> open(const std::string& file, int width, int height, bool loop);
    virtual ~VideoStream() = default;

    virtual void play() = 0;
    virtual void setPaused(bool paused) = 0;
    virtual void setVolume(int percent) = 0;
    virtual void advance(float seconds) = 0; // once a turn, unless it is paused

    // The newest picture, RGBA, first row on top; null when there is none since the last call. Valid until the next
    // one.
    virtual const uint8_t* takePicture() = 0;
    virtual bool hasEnded() const = 0; // after its last picture, or because it can't be played
};

} // namespace cocos2d
