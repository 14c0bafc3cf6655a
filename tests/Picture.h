#pragma once

#include "base/Color.h"
#include "render/Image.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stb/stb_image_write.h>
#include <string>
#include <vector>

// The content of the window, for tests that look at it. (0, 0) is the lower left corner; one unit is one pixel.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels; // RGBA, lowest row first

    cocos2d::Color4B at(int x, int y) const;

    // Whether no channel of any pixel differs by more than the tolerance from the PNG file in tests/fixtures. If one
    // does, the picture is written beside the running program, so that it can be looked at.
    bool looksLike(const std::string& file, int tolerance = 2) const;
};

inline cocos2d::Color4B Picture::at(int x, int y) const {
    const uint8_t* pixel = &pixels[(static_cast<size_t>(y) * width + x) * 4];
    return {pixel[0], pixel[1], pixel[2], 255}; // the window's own alpha doesn't matter
}

inline bool Picture::looksLike(const std::string& file, int tolerance) const {
    const auto expected = cocos2d::RefPtr<cocos2d::Image>::adopt(new cocos2d::Image);
    int worst = 256;
    if (expected->initWithImageFile(FIXTURES + file) && expected->getWidth() == width &&
        expected->getHeight() == height) {
        worst = 0;
        for (int y = 0; y < height; ++y) {
            const uint8_t* row = expected->getData() + static_cast<size_t>(height - 1 - y) * width * 4;
            for (int i = 0; i < width * 4; ++i) {
                if (i % 4 == 3) continue;
                worst = std::max(worst, std::abs(row[i] - pixels[static_cast<size_t>(y) * width * 4 + i]));
            }
        }
    }
    if (worst <= tolerance) return true;

    std::vector<uint8_t> rows;
    for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x) {
            const cocos2d::Color4B color = at(x, y);
            rows.insert(rows.end(), {color.r, color.g, color.b});
        }
    }
    stbi_write_png(file.c_str(), width, height, 3, rows.data(), width * 3);
    std::printf("The picture differs from fixtures/%s by up to %d; it was written to ./%s\n", file.c_str(), worst,
                file.c_str());
    return false;
}
