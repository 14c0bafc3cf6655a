#include "manager/FileUtilsRuntime.h"

#include "external/twofish/Twofish.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace {

constexpr size_t headerSize = 4;
std::string resourceKey;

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
    if (status != Status::OK || resourceKey.empty() || buffer->size() < headerSize) return status;
    const auto* file = static_cast<const uint8_t*>(buffer->buffer());
    if (std::memcmp(file, "enc", 3) != 0) return status;

    const size_t cipherSize = buffer->size() - headerSize;
    const size_t fill = file[3];
    if (fill > cipherSize) return status; // no file of ours
    std::vector<uint8_t> plain;
    if (!decryptData(makeFileKey(resourceKey, cipherSize - fill), file + headerSize, cipherSize, &plain)) {
        return status;
    }
    buffer->resize(plain.size() - fill);
    std::copy_n(plain.begin(), plain.size() - fill, static_cast<uint8_t*>(buffer->buffer()));
    return status;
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
