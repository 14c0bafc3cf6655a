#pragma once

#include "external/spriteanimation/ResourceSet.h"

#include <map>
#include <memory>
#include <string>

namespace ss {

// The sprite-animation files by data key. Each file is read once, even a damaged one.
class ResourceManager {
public:
    static ResourceManager* getInstance();
    static void purge(); // at the program's end; also destroys the collecting PartPainter

    // The file's name without folder and last extension. A second file of the same name has its whole path as its key.
    std::string getDataKey(const std::string& path) const;
    // Reads the file and gives its key. For a file that is known already, nothing happens and the result is empty.
    std::string addData(const std::string& path);
    ResourceSet* getData(const std::string& key) const; // null: unknown or damaged

private:
    struct Entry {
        std::string path;
        cocos2d::RefPtr<ResourceSet> set;
    };
    std::map<std::string, Entry> mEntries;
};

// Wrap mode: 0 clamp, 1 repeat, 2 mirrored repeat; filter mode: 0 nearest, 1 linear. Null, with a log line, when the
// picture can't be loaded.
cocos2d::Texture2D* loadTexture(const std::string& path, int wrapMode, int filterMode);

} // namespace ss
