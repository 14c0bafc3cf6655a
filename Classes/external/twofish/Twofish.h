#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

// The block cipher of enciphered games and saves: Twofish in chained blocks of 16 bytes. There is no checksum: a wrong
// key gives nonsense.
namespace twofish {
constexpr size_t blockSize = 16;
constexpr size_t maxKeyLength = 32;
} // namespace twofish

// Both give whole blocks; the rest of the last one is filled with zeros first. The key's bytes up to the first zero
// count, at most 32 of them. False only when the library fails.
//
// Keys of up to 8 bytes protect nothing: the result does not depend on them. Stored files need it so.
bool encryptData(std::string_view key, const uint8_t* data, size_t size, std::vector<uint8_t>* result);
bool decryptData(std::string_view key, const uint8_t* data, size_t size, std::vector<uint8_t>* result);
