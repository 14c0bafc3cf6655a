#pragma once

#include "render/Texture2D.h"

// The project's image with this id, from the cache and with sharp texels. Null when there is none.
cocos2d::Texture2D* getImageTexture(int imageId);
