#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace cocos2d {

// In texels. Larger pictures are refused before decoding, because no graphics card can hold them.
constexpr int maxPictureSide = 16384;

struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels; // RGBA, straight alpha, top row first; the stored values without colour correction
};

// Reads PNG, JPEG or the first frame of a GIF, told apart by their first bytes. Gives false for other formats, for
// damaged data, for sides of 0 and for sizes above the limits. Without wantsPixels, only the header is read.
bool readPicture(std::span<const uint8_t> file, bool wantsPixels, Picture* picture);

} // namespace cocos2d
