#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/GifReader.h"
#include "render/Image.h"

#include <algorithm>
#include <cstdio> // jpeglib.h needs it
#include <filesystem>
#include <gtest/gtest.h>
#include <jpeglib.h>
#include <random>
#include <stb/stb_image_write.h>
#include <zlib.h>

using namespace cocos2d;
using Bytes = std::vector<uint8_t>;

namespace {

const Bytes texels = {255, 0, 0, 128, 0, 255, 0, 255, 0, 0, 255, 0, 9, 8, 7, 1}; // 2 x 2

void append(void* target, void* data, int size) {
    auto* bytes = static_cast<Bytes*>(target);
    bytes->insert(bytes->end(), static_cast<uint8_t*>(data), static_cast<uint8_t*>(data) + size);
}

Bytes png(int width, int height, const Bytes& rgba) {
    Bytes file;
    stbi_write_png_to_func(append, &file, width, height, 4, rgba.data(), 0);
    return file;
}

Bytes jpeg(int width, int height) {
    Bytes file, noise(width * height * 3);
    std::generate(noise.begin(), noise.end(), std::minstd_rand());
    stbi_write_jpg_to_func(append, &file, width, height, 3, noise.data(), 90);
    return file;
}

// A JPEG of one colour, given as the light that cyan, magenta, yellow and black let through, as programs for print save
// it.
Bytes printedJpeg(Bytes inks) {
    jpeg_error_mgr errors;
    jpeg_compress_struct jpeg = {};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* memory = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &memory, &size);
    jpeg.image_width = jpeg.image_height = 1;
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_CMYK;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, true);
    uint8_t* row = inks.data();
    jpeg_write_scanlines(&jpeg, &row, 1);
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    const Bytes file(memory, memory + size);
    std::free(memory);
    return file;
}

// A GIF with a canvas of 3 x 2. Its first frame is a red texel and a transparent one at (1, 0), its second a green one
// at (0, 1).
const Bytes gif = {'G', 'I', 'F', '8', '9', 'a', 3,   0, 2, 0, 0x80, 0, 0, 255, 0, 0, 0, 255,  0,    '!',  0xF9, 4,
                   1,   10,  0,   1,   0,   ',', 1,   0, 0, 0, 2,    0, 1, 0,   0, 2, 2, 0x44, 0x0A, 0,    '!',  0xF9,
                   4,   8,   20,  0,   0,   0,   ',', 0, 0, 1, 0,    1, 0, 1,   0, 0, 2, 2,    0x4C, 0x01, 0,    ';'};

} // namespace

TEST(Image, keepsTheStoredTexels) {
    const Bytes file = png(2, 2, texels);
    Image image;
    ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
    EXPECT_EQ(Bytes(image.getData(), image.getData() + image.getDataLen()), texels);

    ASSERT_TRUE(image.initWithImageData(gif.data(), gif.size()));
    EXPECT_EQ(image.getWidth(), 3);
    EXPECT_EQ(Bytes(image.getData(), image.getData() + 12), (Bytes{0, 0, 0, 0, 255, 0, 0, 255, 0, 0, 0, 0}));

    const Bytes printed = printedJpeg({255, 128, 0, 128});
    ASSERT_TRUE(image.initWithImageData(printed.data(), printed.size()));
    const Bytes expected = {128, 64, 0, 255};
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(image.getData()[i], expected[i], 2) << i;
}

TEST(Image, readsSizesAndRefusesOtherFiles) {
    const std::string folder = std::filesystem::temp_directory_path() / ("picture" + std::to_string(getpid()));
    const auto claiming = [](int width, int height) {
        Bytes file = png(2, 2, texels);
        file[18] = width >> 8, file[19] = width & 255, file[22] = height >> 8, file[23] = height & 255;
        const uint32_t checksum = crc32(0, &file[12], 17);
        for (int i = 0; i < 4; ++i) file[29 + i] = checksum >> (24 - i * 8);
        return file;
    };
    Bytes photograph = jpeg(40, 30);
    const Bytes note = {0xff, 0xfe, 0xff, 0xff}; // a comment of 65,535 bytes, which follow the two bytes of its mark
    for (int i = 0; i < 3; ++i) {
        photograph.insert(photograph.begin() + 2, 65533, ' ');
        photograph.insert(photograph.begin() + 2, note.begin(), note.end());
    }
    const struct {
        const char* title;
        Bytes file;
        int width, height;
    } cases[] = {{"PNG", png(2, 2, texels), 2, 2},
                 {"JPEG", jpeg(40, 30), 40, 30},
                 {"JPEG with long notes before its size", photograph, 40, 30},
                 {"GIF", gif, 3, 2},
                 {"empty", {}, 0, 0},
                 {"text", {'h', 'i'}, 0, 0},
                 {"too wide", claiming(16385, 1), 0, 0},
                 {"as large as can be", claiming(16384, 16384), 16384, 16384}};
    std::vector<std::string> lines;
    setLogReceiver([&](const std::string& line) { lines.push_back(line); });
    for (const auto& [title, file, width, height] : cases) {
        const std::string path = folder + title; // each picture is told once
        Data data;
        data.copy(file.data(), file.size());
        FileUtils::getInstance()->writeDataToFile(data, path);
        int readWidth = 0, readHeight = 0;
        lines.clear();
        EXPECT_EQ(Image::readSize(path, &readWidth, &readHeight), width > 0) << title;
        EXPECT_EQ(readWidth, width) << title;
        EXPECT_EQ(readHeight, height) << title;
        EXPECT_EQ(lines.size(), width > 0 ? 0u : 1u) << title;
        std::filesystem::remove(path);
    }
    setLogReceiver(nullptr);
}

// The sanitizer build notices every access outside of the file.
TEST(Image, survivesDamagedFiles) {
    std::minstd_rand random;
    setLogReceiver([](const std::string&) {});
    Bytes noise(40 * 30 * 4);
    std::generate(noise.begin(), noise.end(), std::ref(random));
    for (const Bytes& file : {png(40, 30, noise), jpeg(40, 30), gif}) {
        Image image;
        for (size_t size = 0; size + 30 < file.size(); size += 1 + file.size() / 100) {
            EXPECT_FALSE(image.initWithImageData(file.data(), size)) << size << " of " << file.size() << " bytes";
        }
        for (int i = 0; i < 500; ++i) {
            Bytes damaged = file;
            for (int flips = 0; flips < 3; ++flips) damaged[random() % file.size()] ^= 1 << random() % 8;
            image.initWithImageData(damaged.data(), damaged.size());
        }
        EXPECT_TRUE(image.initWithImageData(file.data(), file.size()));
    }
    setLogReceiver(nullptr);
}

TEST(GifReader, drawsFramesAtTheirPlaceAndTellsTheirDelays) {
    GifReader reader(gif);
    ASSERT_EQ(reader.getWidth() * reader.getHeight(), 6);
    Bytes canvas(24);
    GifReader::Frame frame;
    ASSERT_TRUE(reader.readFrame(canvas.data(), &frame));
    EXPECT_EQ(frame.delay, 10);
    ASSERT_TRUE(reader.readFrame(canvas.data(), &frame));
    EXPECT_EQ(frame.delay, 20);
    EXPECT_EQ(frame.disposal, 2);
    EXPECT_EQ(frame.y, 1);
    EXPECT_EQ(Bytes(canvas.begin() + 4, canvas.begin() + 8), (Bytes{255, 0, 0, 255})) << "the first frame stays";
    EXPECT_EQ(Bytes(canvas.begin() + 12, canvas.begin() + 16), (Bytes{0, 255, 0, 255}));
    EXPECT_FALSE(reader.readFrame(canvas.data(), &frame));
}
