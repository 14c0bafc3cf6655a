#pragma once

#include "render/Texture2D.h"

#include <cstdint>
#include <vector>

// The texture of an image file. Null, with outputs of 0, when the file can't be loaded. With `pad` the sides grow to
// powers of two: the image stands in the first corner, and the rest is empty. `buffer` gets the pixels. `width` and
// `height` are those of the image itself.
cocos2d::RefPtr<cocos2d::Texture2D> createTextureFromFile(const char* path, bool pad,
                                                          std::vector<uint8_t>* buffer = nullptr,
                                                          float* width = nullptr, float* height = nullptr);
