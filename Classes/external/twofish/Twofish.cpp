#include "external/twofish/Twofish.h"

#include <tomcrypt.h>

#include <algorithm>
#include <array>

using namespace twofish;

namespace {

using Block = std::array<uint8_t, blockSize>;

constexpr Block firstChainBlock = {0x3c, 0x9e, 0x51, 0xa7, 0xf0, 0x28, 0x6b, 0xd4,
                                   0xe1, 0x7a, 0x4c, 0x0b, 0x9f, 0x53, 0xd8, 0x62};

bool setUp(std::string_view key, symmetric_key* schedule) {
    key = key.substr(0, std::min(key.find('\0'), maxKeyLength));
    if (key.size() <= 8) {
        *schedule = {}; // a short key leaves every subkey and every substitution at zero
        return true;
    }
    std::array<uint8_t, maxKeyLength> padded = {};
    std::copy(key.begin(), key.end(), padded.begin());
    const int length = static_cast<int>((key.size() + 7) / 8 * 8); // 16, 24 or 32 bytes
    return twofish_setup(padded.data(), length, 0, schedule) == CRYPT_OK;
}

void mix(uint8_t* block, const Block& chain) {
    for (size_t i = 0; i < blockSize; ++i) block[i] ^= chain[i];
}

Block blockAt(const uint8_t* place) {
    Block block;
    std::copy_n(place, blockSize, block.begin());
    return block;
}

void takeWholeBlocks(const uint8_t* data, size_t size, std::vector<uint8_t>* result) {
    result->assign(data, data + size);
    result->resize((size + blockSize - 1) / blockSize * blockSize);
}

} // namespace

bool encryptData(std::string_view key, const uint8_t* data, size_t size, std::vector<uint8_t>* result) {
    symmetric_key schedule;
    if (!setUp(key, &schedule)) return false;
    takeWholeBlocks(data, size, result);
    Block chain = firstChainBlock;
    for (size_t i = 0; i < result->size(); i += blockSize) {
        uint8_t* block = result->data() + i;
        mix(block, chain);
        if (twofish_ecb_encrypt(block, block, &schedule) != CRYPT_OK) return false;
        chain = blockAt(block);
    }
    return true;
}

bool decryptData(std::string_view key, const uint8_t* data, size_t size, std::vector<uint8_t>* result) {
    symmetric_key schedule;
    if (!setUp(key, &schedule)) return false;
    takeWholeBlocks(data, size, result);
    Block chain = firstChainBlock;
    for (size_t i = 0; i < result->size(); i += blockSize) {
        uint8_t* block = result->data() + i;
        const Block cipher = blockAt(block);
        if (twofish_ecb_decrypt(block, block, &schedule) != CRYPT_OK) return false;
        mix(block, chain);
        chain = cipher;
    }
    return true;
}
