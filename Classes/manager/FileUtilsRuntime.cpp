#include "manager/FileUtilsRuntime.h"

#include "external/twofish/Twofish.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <span>
#include <vector>

namespace {

constexpr size_t headerSize = 4;
constexpr size_t fillPlace = 3;
std::string resourceKey;

// Deciphers the given bytes of a file of this size; the result includes the fill of the last block. False for a plain
// file.
bool decipher(std::span<const uint8_t> file, size_t fileSize, std::vector<uint8_t>* plain) {
    if (resourceKey.empty() || file.size() < headerSize || std::memcmp(file.data(), "enc", 3) != 0) return false;
    const size_t cipherSize = fileSize - headerSize;
    const size_t fill = file[fillPlace];
    if (fill > cipherSize) return false; // the file wasn't enciphered by this format
    return decryptData(makeFileKey(resourceKey, cipherSize - fill), file.data() + headerSize, file.size() - headerSize,
                       plain);
}

} // namespace

std::string makeFileKey(const std::string& resourceKey, size_t plainLength) {
    std::string key = resourceKey.substr(0, twofish::maxKeyLength);
    for (size_t i = 0; plainLength > 0; ++i, plainLength /= 256) {
        const int lengthByte = plainLength % 256;
        if (i == key.size()) key += '\0';
        const int mixed = static_cast<uint8_t>(key[i]) ^ lengthByte;
        key[i] = static_cast<char>(mixed ? mixed : 1); // a zero would end the key
    }
    return key;
}

namespace cocos2d {

void FileUtilsRuntime::setResourceKey(const std::string& text) { resourceKey = text.substr(0, text.find('\0')); }
const std::string& FileUtilsRuntime::getResourceKey() { return resourceKey; }

FileUtils::Status FileUtilsRuntime::getContents(const std::string& name, ResizableBuffer* buffer) {
    const Status status = FileUtils::getContents(name, buffer);
    const auto* file = static_cast<const uint8_t*>(buffer->buffer());
    std::vector<uint8_t> plain;
    if (status != Status::OK || !decipher({file, buffer->size()}, buffer->size(), &plain)) return status;
    buffer->resize(plain.size() - file[fillPlace]);
    std::copy_n(plain.begin(), buffer->size(), static_cast<uint8_t*>(buffer->buffer()));
    return status;
}

// Deciphering a block only needs the block before it, so the file's start is enough.
Data FileUtilsRuntime::getStart(const std::string& name, size_t size) {
    const size_t blocks = (size + twofish::blockSize - 1) / twofish::blockSize;
    Data start = FileUtils::getStart(name, headerSize + blocks * twofish::blockSize);
    std::error_code error;
    const size_t fileSize = std::filesystem::file_size(fullPathForFilename(name), error);
    std::vector<uint8_t> plain;
    if (!error && decipher(start.bytes(), fileSize, &plain)) {
        size = std::min(size, fileSize - headerSize - start.bytes()[fillPlace]);
        start.bytes() = std::move(plain);
    }
    start.bytes().resize(std::min(size, start.getSize()));
    return start;
}

FileUtils::Stream FileUtilsRuntime::open(const std::string& name) {
    Stream file = FileUtils::open(name);
    if (!file || resourceKey.empty()) return file;
    char start[3];
    if (std::fread(start, 1, 3, file.get()) == 3 && std::memcmp(start, "enc", 3) == 0) return {nullptr, std::fclose};
    std::rewind(file.get());
    return file;
}

std::string FileUtilsRuntime::encipher(const std::string& text) {
    std::vector<uint8_t> cipher;
    if (!encryptData(makeFileKey(resourceKey, text.size()), reinterpret_cast<const uint8_t*>(text.data()), text.size(),
                     &cipher)) {
        return text;
    }
    return "enc" + std::string(1, static_cast<char>(cipher.size() - text.size())) +
           std::string(cipher.begin(), cipher.end());
}

} // namespace cocos2d
