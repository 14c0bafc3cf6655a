#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

// The block cipher of enciphered games and saves: Twofish in chained blocks of 16 bytes. There is no checksum, so a
// wrong key gives nonsense.
namespace twofish {
constexpr size_t blockSize = 16;
constexpr size_t maxKeyLength = 32;
} // namespace twofish

// Both give whole blocks. The rest of the last block is filled with zeros before. Only the key's bytes before the first
// zero count, and at most 32 of them. False only when the cipher library fails.
//
// Keys of up to 8 bytes protect nothing, because the result doesn't depend on them. Stored files need this behaviour.
bool encryptData(std::string_view key, const uint8_t* data, size_t size, std::vector<uint8_t>* result);
bool decryptData(std::string_view key, const uint8_t* data, size_t size, std::vector<uint8_t>* result);
