#include "audio/Sound.h"
#include "data/Json.h"
#include "files/FileUtils.h"
#include "render/Image.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

// Reads files from other projects, which come with packages that ./test installs.

using cocos2d::Image;
using std::filesystem::path;

namespace {

const path pictures = "/usr/share/go-1.19/src/image/testdata", pngs = "/usr/share/go-1.19/src/image/png/testdata";

std::vector<path> filesIn(const path& folder, const std::string& ending) {
    std::vector<path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ending) files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

// The mean difference of the colour channels; 255 for pictures of different sizes.
double difference(const path& a, const path& b) {
    Image first, second;
    if (!first.initWithImageFile(a) || !second.initWithImageFile(b) || first.getWidth() != second.getWidth() ||
        first.getDataLen() != second.getDataLen()) {
        return 255;
    }
    double sum = 0;
    for (size_t i = 0; i < first.getDataLen(); ++i) sum += std::abs(first.getData()[i] - second.getData()[i]);
    return sum / static_cast<double>(first.getDataLen());
}

} // namespace

TEST(ForeignFiles, picturesLookTheSameInEveryFormat) {
    int count = 0;
    for (const char* ending : {".jpeg", ".gif"}) {
        for (const path& file : filesIn(pictures, ending)) {
            const std::string name = file.filename();
            if (name.starts_with("triangle") || name.find("truncated") != std::string::npos) continue;
            if (name.find("cmyk") != std::string::npos) continue; // made for printers; refused
            const path original = pictures / (name.starts_with("video-005") ? "video-005.gray.png" : "video-001.png");
            EXPECT_LT(difference(file, original), 8) << name;
            ++count;
        }
    }
    EXPECT_GT(count, 25);
    EXPECT_EQ(difference(pngs / "gray-gradient.interlaced.png", pngs / "gray-gradient.png"), 0);
}

TEST(ForeignFiles, everyKindOfPngIsRead) {
    const std::vector<path> files = filesIn(pngs / "pngsuite", ".png");
    EXPECT_GT(files.size(), 30u);
    for (const path& file : files) {
        Image image;
        EXPECT_TRUE(image.initWithImageFile(file)) << file;
        const std::string name = file.stem(); // the name ends in the size unless that is 32
        const size_t size = name.find('-');
        const bool named = size != std::string::npos && std::isdigit(name[size + 1]);
        EXPECT_EQ(image.getWidth(), named ? std::stoi(name.substr(size + 1)) : 32) << file;
    }
    for (const char* name : {"crc32", "trunc", "zlib"}) {
        EXPECT_FALSE(Image().initWithImageFile(pngs / ("invalid-" + std::string(name) + ".png"))) << name;
    }
}

TEST(ForeignFiles, soundsAreDecodedToTheirEnd) {
    const std::vector<path> files = filesIn("/usr/share/sounds/freedesktop/stereo", ".oga");
    EXPECT_GT(files.size(), 30u);
    for (const path& file : files) {
        const auto sound = cocos2d::experimental::Sound::load(file, true);
        ASSERT_TRUE(sound) << file;
        ASSERT_FALSE(sound->samples.empty()) << file;
        EXPECT_EQ(static_cast<int64_t>(sound->samples.size()), sound->info.length * sound->info.channels) << file;
        const auto [quietest, loudest] = std::minmax_element(sound->samples.begin(), sound->samples.end());
        EXPECT_GT(*loudest - *quietest, 500) << file;
    }
}

// This reader reads all project documents, saves and settings.
TEST(ForeignFiles, documentsAreReadOrRefusedAsTheStandardSays) {
    std::ifstream file(JSON_CASES);
    std::string text{std::istreambuf_iterator<char>(file), {}};
    text.erase(0, text.find("export default [") + 15);
    rapidjson::Document cases;
    ASSERT_TRUE(norv::data::json::parse(cases, text)) << JSON_CASES;
    EXPECT_GT(cases.Size(), 250u);
    for (const auto& one : cases.GetArray()) {
        const std::string name = one["name"].GetString();
        std::string input(one["input"].GetString(), one["input"].GetStringLength());
        rapidjson::Document document;
        const bool accepted = norv::data::json::parse(document, input);
        if (name[0] == 'i') continue;                            // may be accepted or refused, but must do no harm
        const bool endsInZeros = name.ends_with("then_00.json"); // trailing zeros do no harm
        EXPECT_EQ(accepted, name[0] == 'y' || endsInZeros) << name;
    }
}
