#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace cocos2d {

// A movie file that plays. The caller takes its pictures; its sound goes straight to the speakers. The movie library
// decodes on threads of its own. Without a window there are neither pictures nor sound, and the movie ends after its
// length in game time.
class VideoStream {
public:
    // Starts the library in the background, so that the first movie isn't late.
    static void prepare();

    // Null when the file doesn't exist or no texture can have the size. Pictures are scaled to the size.
    static std::unique_ptr<VideoStream> open(const std::string& file, int width, int height, bool loop);
    virtual ~VideoStream() = default;

    virtual void play() = 0;
    virtual void setPaused(bool paused) = 0;
    virtual void setVolume(int percent) = 0;
    virtual void advance(float seconds) = 0; // called once a turn, unless the movie is paused

    // The newest picture, RGBA, top row first; null when there is no new one since the last call. Valid until the next
    // call.
    virtual const uint8_t* takePicture() = 0;
    virtual bool hasEnded() const = 0; // after the last picture, and also when the file can't be played
};

} // namespace cocos2d
