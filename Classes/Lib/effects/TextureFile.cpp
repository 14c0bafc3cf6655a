#include "Lib/effects/TextureFile.h"

#include "base/Director.h"
#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "render/TextureCache.h"

using namespace cocos2d;

// Uses the name under which the scene's images were loaded.
Texture2D* getImageTexture(int imageId) {
    norv::data::ImageData* image = norv::data::project()->getImageData(imageId);
    const char* file = image ? image->getFilename() : nullptr;
    Texture2D* texture = file ? Director::getInstance()->getTextureCache()->addImage(file) : nullptr;
    if (texture) texture->setAliasTexParameters();
    return texture;
}
