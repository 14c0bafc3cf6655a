#pragma once

#include "PlayedGame.h"

#include <gif_lib.h>
#include <string>
#include <vector>

// One image of a GIF file, filled with one colour of the table: 0 red, 1 green, 2 blue, 3 transparent.
struct GifImage {
    int x, y, width, height;
    int color;
    int delay = 10; // hundredths of a second
    int disposal = 1;
};

inline std::string makeGif(int width, int height, const std::vector<GifImage>& images) {
    std::string file;
    const auto write = [](GifFileType* gif, const GifByteType* bytes, int count) {
        static_cast<std::string*>(gif->UserData)->append(reinterpret_cast<const char*>(bytes), count);
        return count;
    };
    GifFileType* gif = EGifOpen(&file, write, nullptr);
    EGifSetGifVersion(gif, true);
    const GifColorType colors[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {9, 9, 9}};
    ColorMapObject* table = GifMakeMapObject(4, colors);
    EGifPutScreenDesc(gif, width, height, 2, 0, table);
    for (const GifImage& image : images) {
        const GraphicsControlBlock control{image.disposal, false, image.delay, 3};
        GifByteType extension[4];
        EGifGCBToExtension(&control, extension);
        EGifPutExtension(gif, GRAPHICS_EXT_FUNC_CODE, sizeof extension, extension);
        EGifPutImageDesc(gif, image.x, image.y, image.width, image.height, false, nullptr);
        std::vector<GifPixelType> row(image.width, static_cast<GifPixelType>(image.color));
        for (int y = 0; y < image.height; ++y) EGifPutLine(gif, row.data(), image.width);
    }
    GifFreeMapObject(table);
    EGifCloseFile(gif, nullptr);
    return file;
}
