#pragma once

#include <cstdint>
#include <span>
#include <vector>

struct GifFileType;

namespace cocos2d {

// Reads the frames of a GIF one after the other onto a canvas, RGBA with the top row first. The caller keeps the canvas
// and also carries out the frames' disposal.
class GifReader {
public:
    struct Frame {
        int x = 0, y = 0, width = 0, height = 0; // the changed part of the canvas, cut to its size
        int delay = 0;                           // hundredths of a second
        int disposal = 0; // 2: the changed part is cleared afterwards, 3: it becomes what it was before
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
