#include "external/twofish/Twofish.h"
#include "manager/FileUtilsRuntime.h"
#include "PlayedGame.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using Bytes = std::vector<uint8_t>;

namespace {

// The first block is mixed with this one before it is enciphered.
constexpr uint8_t chainStart[] = {0x3c, 0x9e, 0x51, 0xa7, 0xf0, 0x28, 0x6b, 0xd4,
                                  0xe1, 0x7a, 0x4c, 0x0b, 0x9f, 0x53, 0xd8, 0x62};

Bytes encipherBlock(const std::string& key, Bytes block) {
    for (size_t i = 0; i < block.size(); ++i) block[i] ^= chainStart[i];
    Bytes result;
    EXPECT_TRUE(encryptData(key, block.data(), block.size(), &result));
    return result;
}

} // namespace

TEST(Cipher, givesTheBlocksThatItsAuthorsPublished) {
    const std::string key = "\x9F\x58\x9F\x5C\xF6\x12\x2C\x32\xB6\xBF\xEC\x2F\x2A\xE8\xC3\x5A";
    const Bytes plain = {0xD4, 0x91, 0xDB, 0x16, 0xE7, 0xB1, 0xC3, 0x9E,
                         0x86, 0xCB, 0x08, 0x6B, 0x78, 0x9F, 0x54, 0x19};
    const Bytes cipher = {0x01, 0x9F, 0x98, 0x09, 0xDE, 0x17, 0x11, 0x85,
                          0x8F, 0xAA, 0xC3, 0xA3, 0xBA, 0x20, 0xFB, 0xC3};
    EXPECT_EQ(encipherBlock(key, plain), cipher);
}

// With every subkey zero only the rounds' rotations are left: the halves change places, and the bytes of each word move
// on by one, in turn to the left and to the right.
TEST(Cipher, onlyTurnsTheBytesWithAShortKey) {
    const Bytes plain = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    const Bytes cipher = {9, 10, 11, 8, 15, 12, 13, 14, 1, 2, 3, 0, 7, 4, 5, 6};
    for (const char* key : {"vqz", "8 letter"}) EXPECT_EQ(encipherBlock(key, plain), cipher) << key;
    EXPECT_NE(encipherBlock("9 letters", plain), cipher);
}

TEST(Cipher, mixesTheLengthIntoTheKeyOfAFile) {
    const struct {
        std::string key;
        size_t length;
        std::string fileKey;
    } cases[] = {
        {"abcdef", 0, "abcdef"},
        {"abcdef", 3, "bbcdef"},
        {"abcdef", 'a',
         "\x01"
         "bcdef"}, // never a zero, which would end the key
        {"abcdef", 0x01020304, "eaaeef"},
        {"a", 0x200, "a\x02"},
        {"a", 0x100, "a\x01"},
        {"a", 0x10000, "a\x01\x01"},
        {std::string(40, 'x'), 0, std::string(32, 'x')},
    };
    for (const auto& [key, length, fileKey] : cases) EXPECT_EQ(makeFileKey(key, length), fileKey) << key << length;
}

TEST(Cipher, readsEncipheredFilesAsPlainOnes) {
    const TestFolder folder;
    const std::unique_ptr<FileUtils> files(FileUtilsRuntime::create());
    const auto read = [&](const std::string& content) {
        return files->getStringFromFile(folder.write("file", content));
    };
    FileUtilsRuntime::setResourceKey("0123456789abcdef");
    for (const size_t size : {0, 1, 15, 16, 17, 300, 70000}) {
        std::string text(size, 'x');
        for (size_t i = 0; i < size; ++i) text[i] = static_cast<char>('a' + i % 26);
        const std::string file = FileUtilsRuntime::encipher(text);
        EXPECT_EQ(file.size(), 4 + (size + 15) / 16 * 16);
        EXPECT_EQ(read(file), text) << size;
        for (const size_t length : {1, 16, 100, 100000}) {
            const Data start = files->getStart(folder.write("file", file), length);
            EXPECT_EQ(std::string(start.getBytes(), start.getBytes() + start.getSize()), text.substr(0, length))
                << size;
        }
    }
    // No files of ours: a cut one, a plain one, and one that claims to end before it begins.
    for (const std::string& raw : {std::string("enc"), std::string("plain text"), "enc\xC8" + std::string(16, 'x')}) {
        EXPECT_EQ(read(raw), raw);
    }
    const std::string file = FileUtilsRuntime::encipher("text");
    EXPECT_TRUE(files->open(folder.write("file", "plain text")));
    EXPECT_FALSE(files->open(folder.write("file", file))) << "its pieces would be no plain ones";
    FileUtilsRuntime::setResourceKey("");
    EXPECT_EQ(read(file), file) << "without a key";
}
