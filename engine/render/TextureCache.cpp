#include "render/TextureCache.h"

#include "base/Director.h"
#include "files/FileUtils.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "render/Image.h"
#include "render/PictureFormats.h"
#include "render/Texture2D.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_map>

namespace cocos2d {

namespace {

constexpr size_t mostWaitingBytes = size_t(256) << 20; // of decoded pictures; then the loader waits, too
constexpr double secondsPerTurn = 0.004;               // for making loaded textures; more would make fades stutter

// Reads and decodes pictures in a thread of its own, which touches nothing else.
class PictureLoader {
public:
    struct Result {
        std::string path;
        Picture picture; // of width 0 when it can't be decoded
    };

    PictureLoader() : mThread([this] { run(); }) {}
    ~PictureLoader() {
        {
            const std::lock_guard lock(mMutex);
            mEnding = true;
        }
        mChanged.notify_all();
        mThread.join();
    }

    void request(const std::string& path) {
        const std::lock_guard lock(mMutex);
        mPaths.push_back(path);
        mChanged.notify_all();
    }

    bool takeResult(bool wait, Result* result) {
        std::unique_lock lock(mMutex);
        if (wait) mChanged.wait(lock, [this] { return !mResults.empty(); });
        if (mResults.empty()) return false;
        *result = std::move(mResults.front());
        mResults.pop_front();
        mWaitingBytes -= result->picture.pixels.size();
        mChanged.notify_all();
        return true;
    }

private:
    void run() {
        std::unique_lock lock(mMutex);
        while (true) {
            mChanged.wait(lock, [this] { return mEnding || (!mPaths.empty() && mWaitingBytes < mostWaitingBytes); });
            if (mEnding) return;
            Result result{std::move(mPaths.front()), {}};
            mPaths.pop_front();
            lock.unlock();
            const Data file = FileUtils::getInstance()->getDataFromFile(result.path);
            if (!readPicture({file.getBytes(), file.getSize()}, true, &result.picture)) {
                logOnce("The picture " + result.path + " is missing or damaged.");
                result.picture = {};
            }
            lock.lock();
            mWaitingBytes += result.picture.pixels.size();
            mResults.push_back(std::move(result));
            mChanged.notify_all();
        }
    }

    std::mutex mMutex;
    std::condition_variable mChanged;
    std::deque<std::string> mPaths;
    std::deque<Result> mResults;
    size_t mWaitingBytes = 0; // of the results
    bool mEnding = false;
    std::thread mThread; // last: it uses all of the above
};

} // namespace

struct TextureCache::Implementation : std::enable_shared_from_this<Implementation> {
    using Callback = std::function<void(Texture2D*)>;

    std::unordered_map<std::string, RefPtr<Texture2D>> textures;
    std::unordered_map<std::string, std::vector<Callback>> openRequests;
    std::unique_ptr<PictureLoader> loader; // once it is needed
    bool isDeliveryDue = false;

    Texture2D* find(const std::string& key) const;
    Texture2D* add(const std::string& key, const void* pixels, int width, int height);
    void deliverInNextTurn();
    void deliver();
    void deliver(const PictureLoader::Result& result);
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

void TextureCache::Implementation::deliverInNextTurn() {
    if (std::exchange(isDeliveryDue, true)) return;
    Director::getInstance()->runOnMainThread([self = weak_from_this()] {
        if (const auto cache = self.lock()) cache->deliver();
    });
}

// Without a window the clock is virtual. So that a game goes the same way every time, the turn then waits for all
// pictures instead of taking those that happen to be ready.
void TextureCache::Implementation::deliver() {
    isDeliveryDue = false;
    const bool takesAll = GLView::isHeadless();
    const double end = platform::clockSeconds() + secondsPerTurn;
    PictureLoader::Result result;
    while (!openRequests.empty() && loader->takeResult(takesAll, &result)) {
        deliver(result);
        if (!takesAll && platform::clockSeconds() >= end) break;
    }
    if (!openRequests.empty()) deliverInNextTurn();
}

void TextureCache::Implementation::deliver(const PictureLoader::Result& result) {
    const auto request = openRequests.extract(result.path);
    const Picture& picture = result.picture;
    RefPtr<Texture2D> texture = find(result.path); // addImage() may have been quicker
    if (!texture && picture.width) texture = add(result.path, picture.pixels.data(), picture.width, picture.height);
    for (const Callback& callback : request.mapped()) callback(texture);
}

TextureCache::TextureCache() : mImplementation(std::make_shared<Implementation>()) {}
TextureCache::~TextureCache() = default;

Texture2D* TextureCache::addImage(const std::string& path) {
    if (Texture2D* known = getTextureForKey(path)) return known;
    const auto image = RefPtr<Image>::adopt(new Image);
    return image->initWithImageFile(path) ? addImage(image, path) : nullptr;
}

Texture2D* TextureCache::addImage(Image* image, const std::string& key) {
    if (Texture2D* known = getTextureForKey(key)) return known;
    return mImplementation->add(key, image->getData(), image->getWidth(), image->getHeight());
}

void TextureCache::addImageAsync(const std::string& path, std::function<void(Texture2D*)> callback) {
    if (Texture2D* known = getTextureForKey(path)) return callback(known);
    if (!mImplementation->loader) mImplementation->loader = std::make_unique<PictureLoader>();
    mImplementation->deliverInNextTurn();
    auto& callbacks = mImplementation->openRequests[path];
    if (callbacks.empty()) mImplementation->loader->request(path);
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
