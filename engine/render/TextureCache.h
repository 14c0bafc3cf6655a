#pragma once

#include "base/Ref.h"

#include <functional>
#include <memory>
#include <string>

namespace cocos2d {

class Image;
class Texture2D;

// The textures of the game's pictures by file name, exactly as the callers write it.
class TextureCache {
public:
    TextureCache();
    ~TextureCache(); // waits for the loading threads and drops open callbacks

    // Null when the picture can't be decoded; the failure isn't remembered. If the picture is being loaded in the
    // background, the call waits for it.
    Texture2D* addImage(const std::string& path);
    Texture2D* addImage(Image* image, const std::string& key);
    // Decodes in the background. For a known path, the callback comes at once, inside the call. For a picture that
    // can't be decoded, it gets null.
    void addImageAsync(const std::string& path, std::function<void(Texture2D*)> callback);

    Texture2D* getTextureForKey(const std::string& key) const;
    void removeTextureForKey(const std::string& key);
    void removeTexture(Texture2D* texture);
    void removeAllTextures();
    void removeUnusedVolatileTextures(); // textures that only the cache refers to

private:
    struct Implementation;
    std::shared_ptr<Implementation> mImplementation;
};

} // namespace cocos2d
