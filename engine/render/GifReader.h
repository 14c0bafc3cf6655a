#pragma once

#include <cstdint>
#include <span>
#include <vector>

struct GifFileType;

namespace cocos2d {

// Reads the frames of a GIF one after the other onto a canvas that the caller keeps, RGBA with the top row first. What
// becomes of the canvas between two frames (their disposal) is the caller's business too.
class GifReader {
public:
    struct Frame {
        int x = 0, y = 0, width = 0, height = 0; // its part of the canvas, already cut to it
        int delay = 0;                           // hundredths of a second
        int disposal = 0;                        // 2: its part is cleared afterwards, 3: becomes what it was before
    };

    explicit GifReader(std::span<const uint8_t> file); // the bytes must outlive the reader
    ~GifReader();
    GifReader(const GifReader&) = delete;
    GifReader& operator=(const GifReader&) = delete;

    int getWidth() const; // of the canvas; 0 when the file is no GIF
    int getHeight() const;

    // False at the end of the file and where it is damaged; the canvas may then hold a part of the frame.
    bool readFrame(uint8_t* canvas, Frame* frame);

private:
    bool readExtension(int* transparentColour, Frame* frame);
    bool readPixels(uint8_t* canvas, int transparentColour, Frame* frame);
    void drawRow(uint8_t* canvas, int y, int transparentColour, const Frame& frame) const;

    std::span<const uint8_t> mFile;
    GifFileType* mGif;
    std::vector<uint8_t> mRow;
};

} // namespace cocos2d
