#pragma once

#include "files/FileUtils.h"

#include <string>

// The key of one file: the resource key with the length of the file's plain content mixed into its first bytes.
std::string makeFileKey(const std::string& resourceKey, size_t plainLength);

namespace cocos2d {

// Reads enciphered files as if they were plain. Such a file begins with "enc" and the number of bytes (0 to 15) that
// fill its last block. All other files are given unchanged.
class FileUtilsRuntime : public FileUtils {
public:
    static FileUtilsRuntime* create() { return new FileUtilsRuntime; }

    Status getContents(const std::string& name, ResizableBuffer* buffer) override;
    Stream open(const std::string& name) override; // null for enciphered files
    Data getStart(const std::string& name, size_t size) override;

    // To be called once at start-up, before an enciphered file is read; then any thread may read. The key ends at its
    // first zero byte. Without a key, enciphered files are given unchanged.
    static void setResourceKey(const std::string& text);

    static bool isEnciphered(const std::string& content) { return content.starts_with("enc"); }
    // Gives the whole file with its header, or the plain text when the cipher fails.
    static std::string encipher(const std::string& text);

    // --- only for plug-ins: no part of the program calls these ---
    static const std::string& getResourceKey();
};

} // namespace cocos2d
