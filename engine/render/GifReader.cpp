#include "render/GifReader.h"

#include <algorithm>
#include <gif_lib.h>

namespace cocos2d {

namespace {
int readNext(GifFileType* gif, GifByteType* target, int size) {
    auto& file = *static_cast<std::span<const uint8_t>*>(gif->UserData);
    size = static_cast<int>(std::min<size_t>(size, file.size()));
    std::copy_n(file.begin(), size, target);
    file = file.subspan(size);
    return size;
}
} // namespace

GifReader::GifReader(std::span<const uint8_t> file) : mFile(file), mGif(DGifOpen(&mFile, readNext, nullptr)) {}

GifReader::~GifReader() {
    if (mGif) DGifCloseFile(mGif, nullptr);
}

int GifReader::getWidth() const { return mGif ? mGif->SWidth : 0; }
int GifReader::getHeight() const { return mGif ? mGif->SHeight : 0; }

bool GifReader::readFrame(uint8_t* canvas, Frame* frame) {
    *frame = {};
    int transparentColour = NO_TRANSPARENT_COLOR;
    GifRecordType record;
    while (mGif && DGifGetRecordType(mGif, &record) == GIF_OK) {
        if (record == IMAGE_DESC_RECORD_TYPE) return readPixels(canvas, transparentColour, frame);
        if (record != EXTENSION_RECORD_TYPE || !readExtension(&transparentColour, frame)) return false;
    }
    return false;
}

bool GifReader::readExtension(int* transparentColour, Frame* frame) {
    int code;
    GifByteType* block; // the first byte is the block's length; null after the last block
    if (DGifGetExtension(mGif, &code, &block) == GIF_ERROR) return false;
    GraphicsControlBlock control;
    if (code == GRAPHICS_EXT_FUNC_CODE && block && DGifExtensionToGCB(block[0], block + 1, &control) == GIF_OK) {
        *transparentColour = control.TransparentColor;
        frame->delay = control.DelayTime;
        frame->disposal = control.DisposalMode;
    }
    while (block) {
        if (DGifGetExtensionNext(mGif, &block) == GIF_ERROR) return false;
    }
    return true;
}

bool GifReader::readPixels(uint8_t* canvas, int transparentColour, Frame* frame) {
    if (DGifGetImageDesc(mGif) == GIF_ERROR) return false;
    const GifImageDesc& image = mGif->Image;
    if ((!image.ColorMap && !mGif->SColorMap) || image.Width < 1) return false;
    frame->x = std::min(image.Left, getWidth());
    frame->y = std::min(image.Top, getHeight());
    frame->width = std::min(image.Width, getWidth() - frame->x);
    frame->height = std::min(image.Height, getHeight() - frame->y);

    mRow.resize(image.Width);
    constexpr struct Pass { int first, step; } interlaced[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}}, plain[] = {{0, 1}};
    for (const auto& [first, step] : image.Interlace ? std::span<const Pass>(interlaced) : plain) {
        for (int y = first; y < image.Height; y += step) {
            if (DGifGetLine(mGif, mRow.data(), image.Width) == GIF_ERROR) return false;
            if (y < frame->height) drawRow(canvas, y, transparentColour, *frame);
        }
    }
    return true;
}

void GifReader::drawRow(uint8_t* canvas, int y, int transparentColour, const Frame& frame) const {
    const ColorMapObject& colours = mGif->Image.ColorMap ? *mGif->Image.ColorMap : *mGif->SColorMap;
    uint8_t* texel = canvas + (size_t(frame.y + y) * getWidth() + frame.x) * 4;
    for (int x = 0; x < frame.width; ++x, texel += 4) {
        if (mRow[x] == transparentColour || mRow[x] >= colours.ColorCount) continue;
        const GifColorType& colour = colours.Colors[mRow[x]];
        texel[0] = colour.Red;
        texel[1] = colour.Green;
        texel[2] = colour.Blue;
        texel[3] = 255;
    }
}

} // namespace cocos2d
