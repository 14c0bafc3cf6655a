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

// The sounds that were used, by file name, and the files that can't be played. For the main thread only.
class SoundLibrary {
public:
    // When no sound is ever heard, only the lengths are needed. They are read on the spot, so that a game always goes
    // the same way.
    explicit SoundLibrary(bool isHeard);
    ~SoundLibrary();

    bool isAtHand(const std::string& file) const { return !mLoader || mEntries.count(file); } // get() takes no time
    std::shared_ptr<const Sound> get(const std::string& file); // null when it can't be played

    using Callback = std::function<void(std::shared_ptr<const Sound>)>;
    // Reads in the background; the callback comes in a later turn.
    void load(const std::string& file, Callback callback);
    void clear();

private:
    void add(const std::string& file, std::shared_ptr<const Sound> sound);

    struct Entry {
        std::shared_ptr<const Sound> sound; // null: the file can't be played, and the log says so
        uint64_t lastUse;
    };
    std::unordered_map<std::string, Entry> mEntries;
    size_t mSize = 0;
    uint64_t mUses = 0;
    std::unordered_map<std::string, std::vector<Callback>> mOpenRequests;
    std::shared_ptr<BackgroundLoader<std::shared_ptr<const Sound>>> mLoader;
};

} // namespace cocos2d::experimental
