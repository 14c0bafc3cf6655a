#include "external/spriteanimation/ResourceManager.h"

#include "base/Director.h"
#include "external/spriteanimation/PartPainter.h"
#include "external/spriteanimation/SpriteFile.h"
#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/Image.h"
#include "render/TextureCache.h"

#include <algorithm>

using namespace cocos2d;

namespace ss {

namespace {

std::unique_ptr<ResourceManager> manager;

size_t findName(const std::string& path) { // behind the last "/", or behind the last "\" when there is no "/"
    const size_t slash = path.rfind('/');
    return (slash != path.npos ? slash : path.rfind('\\')) + 1; // npos + 1 is 0
}

} // namespace

ResourceManager* ResourceManager::getInstance() {
    if (!manager) manager = std::make_unique<ResourceManager>();
    return manager.get();
}

void ResourceManager::purge() {
    manager = nullptr;
    PartPainter::purge();
}

std::string ResourceManager::getDataKey(const std::string& path) const {
    const std::string name = path.substr(findName(path));
    const std::string key = name.substr(0, name.rfind('.'));
    const auto known = mEntries.find(key);
    return known == mEntries.end() || known->second.path == path ? key : path;
}

std::string ResourceManager::addData(const std::string& path) {
    std::string key = getDataKey(path);
    const auto [entry, isNew] = mEntries.try_emplace(key, Entry{path, nullptr});
    if (!isNew) return "";
    const Data file = FileUtils::getInstance()->getDataFromFile(path);
    entry->second.set = readSpriteFile({file.getBytes(), file.getSize()}, path.substr(0, findName(path)));
    if (!entry->second.set) log("Can't load project data > %s", path.c_str());
    return key;
}

ResourceSet* ResourceManager::getData(const std::string& key) const {
    const auto found = mEntries.find(key);
    return found == mEntries.end() ? nullptr : found->second.set.get();
}

// Wrapping and filtering belong to the texture, but the game or another file may show the same picture in another way.
// So each combination has a texture of its own, with a key that can't be a file name.
Texture2D* loadTexture(const std::string& path, int wrapMode, int filterMode) {
    constexpr unsigned int wraps[] = {0x812F, 0x2901, 0x8370}, filters[] = {0x2600, 0x2601}; // of OpenGL
    const unsigned int wrap = wraps[std::clamp(wrapMode, 0, 2)], filter = filters[std::clamp(filterMode, 0, 1)];
    const std::string key = path + "?" + std::to_string(wrap) + "," + std::to_string(filter);
    TextureCache* cache = Director::getInstance()->getTextureCache();
    if (Texture2D* known = cache->getTextureForKey(key)) return known;

    const auto image = RefPtr<Image>::adopt(new Image);
    Texture2D* texture = image->initWithImageFile(path) ? cache->addImage(image, key) : nullptr;
    if (texture) {
        texture->setTexParameters(filter, filter, wrap, wrap);
    } else {
        log("テクスチャの読み込み失敗");
    }
    return texture;
}

} // namespace ss
