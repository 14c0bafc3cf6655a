#pragma once

#include "audio/Sound.h"

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace cocos2d {
template<class Content>
class BackgroundLoader;
}

namespace cocos2d::experimental {

// The sounds that were used, by file name, and the files that can't be played. The main thread's.
class SoundLibrary {
public:
    // When nothing is ever heard, the lengths of sounds are enough: they are read on the spot, so that a game always
    // goes the same way.
    explicit SoundLibrary(bool isHeard);
    ~SoundLibrary();

    bool isAtHand(const std::string& file) const { return !mLoader || mEntries.count(file); } // get() takes no time
    std::shared_ptr<const Sound> get(const std::string& file); // null when it can't be played

    using Callback = std::function<void(std::shared_ptr<const Sound>)>;
    void load(const std::string& file, Callback callback); // in the background; answers in a later turn
    void clear();

private:
    void add(const std::string& file, std::shared_ptr<const Sound> sound);

    struct Entry {
        std::shared_ptr<const Sound> sound; // null: unplayable, and said so once
        uint64_t lastUse;
    };
    std::unordered_map<std::string, Entry> mEntries;
    size_t mSize = 0;
    uint64_t mUses = 0;
    std::unordered_map<std::string, std::vector<Callback>> mOpenRequests;
    std::shared_ptr<BackgroundLoader<std::shared_ptr<const Sound>>> mLoader;
};

} // namespace cocos2d::experimental
