#pragma once

#include "render/Texture2D.h"

#include <cstdint>
#include <vector>

// The texture of an image file; null and zeroed outputs when it can't be loaded. With `pad` its sides are enlarged to
// powers of two: the image stands in the first corner, the rest is empty, and the buffer, when asked for, gets the
// pixels. The sizes given back are the image's own.
cocos2d::RefPtr<cocos2d::Texture2D> createTextureFromFile(const char* path, bool pad,
                                                          std::vector<uint8_t>* buffer = nullptr,
                                                          float* width = nullptr, float* height = nullptr);

// The project's image of that id, from the cache and shown texel by texel; null when there is none.
cocos2d::Texture2D* getImageTexture(int imageId);
