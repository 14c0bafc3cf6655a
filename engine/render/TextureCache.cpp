#include "render/TextureCache.h"

#include "base/BackgroundLoader.h"
#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/Image.h"
#include "render/PictureFormats.h"
#include "render/Texture2D.h"

#include <algorithm>
#include <optional>
#include <thread>
#include <unordered_map>

namespace cocos2d {

namespace {

constexpr int mostThreads = 4; // threads that decode pictures

Picture readFile(const std::string& path) {
    const Data file = FileUtils::getInstance()->getDataFromFile(path);
    Picture picture; // width 0 when the picture can't be decoded
    if (readPicture({file.getBytes(), file.getSize()}, true, &picture)) return picture;
    logOnce("The picture " + path + " is missing, damaged or too large.");
    return {};
}

} // namespace

struct TextureCache::Implementation {
    using Callback = std::function<void(Texture2D*)>;

    std::unordered_map<std::string, RefPtr<Texture2D>> textures;
    std::unordered_map<std::string, std::vector<Callback>> openRequests;
    std::shared_ptr<BackgroundLoader<Picture>> loader; // null until it is needed

    Texture2D* find(const std::string& key) const;
    Texture2D* add(const std::string& key, const void* pixels, int width, int height);
    void load(const std::string& path);
    void receive(const std::string& path, const Picture& picture);
};

Texture2D* TextureCache::Implementation::find(const std::string& key) const {
    const auto entry = textures.find(key);
    return entry == textures.end() ? nullptr : entry->second.get();
}

Texture2D* TextureCache::Implementation::add(const std::string& key, const void* pixels, int width, int height) {
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!texture->initWithData(pixels, size_t(width) * height * 4, Texture2D::PixelFormat::RGBA8888, width, height,
                               Size(width, height))) {
        return nullptr;
    }
    texture->setPath(key);
    textures[key] = texture;
    return texture;
}

void TextureCache::Implementation::load(const std::string& path) {
    if (!loader) {
        const int spareCores = static_cast<int>(std::thread::hardware_concurrency()) - 1;
        loader = std::make_shared<BackgroundLoader<Picture>>(
            std::clamp(spareCores, 1, mostThreads), readFile,
            [](const Picture& picture) { return picture.pixels.size(); },
            [this](const std::string& file, const Picture& picture) { receive(file, picture); });
    }
    loader->request(path);
}

void TextureCache::Implementation::receive(const std::string& path, const Picture& picture) {
    const auto request = openRequests.extract(path);
    RefPtr<Texture2D> texture = find(path); // addImage() may have loaded it meanwhile
    if (!texture && picture.width) texture = add(path, picture.pixels.data(), picture.width, picture.height);
    for (const Callback& callback : request.mapped()) callback(texture);
}

TextureCache::TextureCache() : mImplementation(std::make_shared<Implementation>()) {}
TextureCache::~TextureCache() = default;

Texture2D* TextureCache::addImage(const std::string& path) {
    if (Texture2D* known = getTextureForKey(path)) return known;
    std::optional<Picture> requested;
    if (mImplementation->loader) requested = mImplementation->loader->take(path);
    const Picture picture = requested ? std::move(*requested) : readFile(path);
    if (!picture.width) return nullptr;
    return mImplementation->add(path, picture.pixels.data(), picture.width, picture.height);
}

Texture2D* TextureCache::addImage(Image* image, const std::string& key) {
    if (Texture2D* known = getTextureForKey(key)) return known;
    return mImplementation->add(key, image->getData(), image->getWidth(), image->getHeight());
}

void TextureCache::addImageAsync(const std::string& path, std::function<void(Texture2D*)> callback) {
    if (Texture2D* known = getTextureForKey(path)) return callback(known);
    auto& callbacks = mImplementation->openRequests[path];
    if (callbacks.empty()) mImplementation->load(path);
    callbacks.push_back(std::move(callback));
}

Texture2D* TextureCache::getTextureForKey(const std::string& key) const { return mImplementation->find(key); }
void TextureCache::removeTextureForKey(const std::string& key) { mImplementation->textures.erase(key); }
void TextureCache::removeAllTextures() { mImplementation->textures.clear(); }

void TextureCache::removeTexture(Texture2D* texture) {
    std::erase_if(mImplementation->textures, [=](const auto& entry) { return entry.second == texture; });
}

void TextureCache::removeUnusedVolatileTextures() {
    std::erase_if(mImplementation->textures, [](const auto& entry) { return entry.second->getReferenceCount() == 1; });
}

} // namespace cocos2d
