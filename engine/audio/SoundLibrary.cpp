#include "audio/SoundLibrary.h"

#include "base/BackgroundLoader.h"

#include <algorithm>

namespace cocos2d::experimental {

namespace {

// In bytes. Above this, the sounds that were not used for longest are dropped, because games hold hours of speech.
constexpr size_t greatestLibrary = 128 << 20;

size_t getSize(const std::shared_ptr<const Sound>& sound) { return sound ? sound->getSize() : 0; }

} // namespace

SoundLibrary::SoundLibrary(bool isHeard) {
    if (!isHeard) return;
    mLoader = std::make_shared<BackgroundLoader<std::shared_ptr<const Sound>>>(
        1, [](const std::string& file) { return Sound::load(file, true); }, getSize,
        [this](const std::string& file, const std::shared_ptr<const Sound>& sound) {
            const auto request = mOpenRequests.extract(file);
            add(file, sound);
            for (const Callback& callback : request.mapped()) callback(sound);
        });
}

SoundLibrary::~SoundLibrary() = default;

std::shared_ptr<const Sound> SoundLibrary::get(const std::string& file) {
    const auto entry = mEntries.find(file);
    if (entry != mEntries.end()) {
        entry->second.lastUse = ++mUses;
        return entry->second.sound;
    }
    std::shared_ptr<const Sound> sound = Sound::load(file, mLoader != nullptr);
    add(file, sound);
    return sound;
}

void SoundLibrary::load(const std::string& file, Callback callback) {
    if (isAtHand(file)) {
        return Director::getInstance()->runOnMainThread(
            [sound = get(file), callback = std::move(callback)] { callback(sound); });
    }
    auto& callbacks = mOpenRequests[file];
    if (callbacks.empty()) mLoader->request(file);
    callbacks.push_back(std::move(callback));
}

void SoundLibrary::add(const std::string& file, std::shared_ptr<const Sound> sound) {
    const auto [entry, isNew] = mEntries.try_emplace(file);
    if (!isNew) mSize -= getSize(entry->second.sound);
    mSize += getSize(sound);
    entry->second = {std::move(sound), ++mUses};
    while (mSize > greatestLibrary && mEntries.size() > 1) {
        const auto oldest = std::min_element(mEntries.begin(), mEntries.end(), [](const auto& a, const auto& b) {
            return a.second.lastUse < b.second.lastUse;
        });
        mSize -= getSize(oldest->second.sound);
        mEntries.erase(oldest);
    }
}

void SoundLibrary::clear() {
    mEntries.clear();
    mSize = 0;
}

} // namespace cocos2d::experimental
