#include "files/FileUtils.h"

#include <cctype>
#include <cstdlib>
#include <tomcrypt.h>

namespace cocos2d {

int base64Decode(const unsigned char* text, unsigned int length, unsigned char** buffer) {
    *buffer = nullptr;
    std::string letters;
    for (unsigned int i = 0; i < length; ++i) {
        if (!std::isspace(text[i])) letters += static_cast<char>(text[i]);
    }
    unsigned long size = letters.size();
    auto* bytes = static_cast<unsigned char*>(std::malloc(size + 1));
    const auto* data = reinterpret_cast<const unsigned char*>(letters.data());
    if (base64_strict_decode(data, letters.size(), bytes, &size) != CRYPT_OK || size == 0) {
        std::free(bytes);
        return 0;
    }
    *buffer = bytes;
    return static_cast<int>(size);
}

} // namespace cocos2d
