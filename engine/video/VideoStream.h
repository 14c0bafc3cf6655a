#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace cocos2d {

// One movie file being played: its pictures for the caller to take, its sound straight to the speakers. Pictures are
// decoded on threads of the library's own.
class VideoStream {
public:
    // Does in the background what would make the first movie late.
    static void prepare();

    // Null when the file doesn't exist or the size is none that a texture can have. Pictures are scaled to the size.
    static std::unique_ptr<VideoStream> open(const std::string& file, int width, int height, bool loop);
    ~VideoStream();

    void play();
    void setPaused(bool paused);
    void setVolume(int percent);

    // The newest picture, RGBA, first row on top; null when there is none since the last call. Valid until the next
    // one.
    const uint8_t* takePicture();
    bool hasEnded() const; // after its last picture, or because it can't be played

private:
    struct Decoder;
    explicit VideoStream(std::unique_ptr<Decoder> decoder);
    std::unique_ptr<Decoder> mDecoder;
};

} // namespace cocos2d
