#include "base/Scheduler.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "external/twofish/Twofish.h"
#include "manager/FileUtilsRuntime.h"
#include "platform/GLView.h"
#include "PlayedGame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sstream>

using namespace cocos2d;
using testing::HasSubstr;

namespace {

std::string readFile(const std::string& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

std::string actionLogPath(const std::string& number = "") {
    return FileUtils::getInstance()->getApplicationPath() + "action_log" + number + ".txt";
}

std::string base64(const std::vector<uint8_t>& bytes) {
    const char* letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const auto byte = [&](size_t place) { return place < bytes.size() ? bytes[place] : 0; };
        const unsigned int group = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
        for (size_t k = 0; k < 4; ++k) text += i + k > bytes.size() ? '=' : letters[group >> (18 - 6 * k) & 63];
    }
    return text;
}

// What the game asks for after some turns.
void onTurn(int turn, std::function<void()> function) {
    auto left = std::make_shared<int>(turn);
    Director::getInstance()->getScheduler()->schedule(
        [=](float) {
            if (--*left == 0) function();
        },
        Director::getInstance(), 0, false, "test");
}

void quitGame() {
    using namespace norv::data;
    GameManager::getInstance()->getPlayData()->getCommonSwitchData(ProjectSwitchQuitGame)->setValue(true);
}

} // namespace

TEST(Player, endsInGoodOrderWhenTheGameQuits) {
    const TestFolder folder;
    PlayedGame game(folder.write("game/data/project.json", projectDocument()));
    onTurn(3, quitGame);
    EXPECT_EQ(game.run(), 0);
}

TEST(Player, refusesWhatItCannotPlayWithAMessageAndAStatus) {
    const struct {
        const char* name;
        const char* document; // null: no file
        const char* message;
    } cases[] = {
        {"missing", nullptr, "missing"},
        {"empty", "", "no usable project document: it is empty"},
        {"cut off", "{\"tileWidth\": 32,", "line 1, column 18: "},
        {"a comma too few", "\xEF\xBB\xBF{\"a\\n\": 1,\n \"ä\": 2 \"b\": 3}", "line 2, column 9: Missing a comma"},
        {"no object", "[1, 2]", "no usable project document"},
        {"without a flow", "{\"tileWidth\": 32}", "no usable project document"},
        {"enciphered without a key", "enc\x03 whatever", "it is enciphered"},
    };
    for (const auto& [name, document, message] : cases) {
        const TestFolder folder;
        const std::string file =
            document ? folder.write("game/data/project.json", document) : (folder.path / "none.json").string();
        std::string log;
        setLogReceiver([&log](const std::string& line) { log += line + "\n"; });
        EXPECT_EQ(PlayedGame(file).run(), 1) << name;
        setLogReceiver(nullptr);
        EXPECT_THAT(log, HasSubstr(message)) << name;
        EXPECT_THAT(readFile(actionLogPath()), HasSubstr(file)) << name;
    }
}

TEST(Player, findsTheRestOfAGameBesideItsDocument) {
    const TestFolder folder;
    const std::filesystem::path before = std::filesystem::current_path();
    folder.write("game/data/project.json", "\xEF\xBB\xBF" + projectDocument());
    std::filesystem::current_path(folder.path / "game/data");
    PlayedGame game("project.json");
    EXPECT_TRUE(game.start());
    std::filesystem::current_path(before);
    const std::string file = GameManager::getInstance()->getProjectFilePath()->getValue();
    EXPECT_EQ(GameManager::getProjectPathFromProjectFile(file), canonical(folder.path / "game").string() + "/");
}

TEST(Player, magnifiesItsWindowAtLeastOnce) {
    for (const auto& [wanted, zoom] : {std::pair(3, 3), {0, 1}, {-2, 1}}) {
        const TestFolder folder;
        PlayedGame game(
            folder.write("game/data/project.json",
                         projectDocument("'magnifyWindow': true, 'windowMagnification': " + std::to_string(wanted))));
        ASSERT_TRUE(game.start());
        EXPECT_EQ(Director::getInstance()->getOpenGLView()->getFrameZoomFactor(), zoom) << wanted;
    }
}

TEST(Player, readsTheOptionsBesideTheProject) {
    const struct {
        const char* info;
        bool inProjectFolder;
    } cases[] = {{R"({"projectFolderSave": true})", true},
                 {R"({"projectFolderSave": "true"})", false},
                 {R"({"projectFolderSave": true)", false},
                 {R"({"key": 5, "projectFolderSave": true})", true},
                 {R"({"key": "no base64!"})", false},
                 {"[]", false},
                 {"", false}};
    for (const auto& [info, inProjectFolder] : cases) {
        const TestFolder folder;
        folder.write("game/data/info.json", info);
        PlayedGame game(folder.write("game/data/project.json", projectDocument()));
        ASSERT_TRUE(game.start()) << info;
        EXPECT_EQ(GameManager::getInstance()->getProjectFolderSave(), inProjectFolder) << info;
    }
}

TEST(Player, playsAnEncipheredProjectLikeThePlainOne) {
    const std::string document = projectDocument("'gameInformation': {'title': 'Geheim', 'language': ['en_US']}");
    for (const std::string key :
         {"k", "sixteen letters!", "this key is a little longer than the 32 letters that count"}) {
        FileUtilsRuntime::setResourceKey(key);
        const std::string enciphered = FileUtilsRuntime::encipher(document);
        FileUtilsRuntime::setResourceKey("");
        std::vector<uint8_t> encipheredKey;
        encryptData("vqz", reinterpret_cast<const uint8_t*>(key.data()), key.size(), &encipheredKey);

        const TestFolder folder;
        folder.write("game/data/info.json", "{\"key\": \"" + base64(encipheredKey) + "\"}");
        PlayedGame game(folder.write("game/data/project.json", enciphered));
        ASSERT_TRUE(game.start()) << key;
        EXPECT_STREQ(GameManager::getInstance()->getProjectData()->getGameInformation()->getTitle(), "Geheim");
        EXPECT_TRUE(GameManager::getInstance()->getEncryptSaveFile());
    }
    FileUtilsRuntime::setResourceKey("");
}

TEST(Player, keepsALogOfItsActions) {
    const TestFolder folder;
    const std::string file = folder.write("game/data/project.json", projectDocument());
    std::filesystem::remove(actionLogPath("7"));
    {
        PlayedGame game(file);
        game.start();
        GameManager::setLogNumber(7);
        GameManager::actionLog(false, "%s", "100% plain\n");
    }
    // The line, the line feed it brought, and the end with its time.
    const std::string log = readFile(actionLogPath("7"));
    EXPECT_THAT(log, testing::MatchesRegex("100% plain\n\n\\[..../../.. ..:..:..\\] normal termination.\n"));
    GameManager::setLogNumber(0);
    EXPECT_EQ(readFile(actionLogPath()).substr(0, 4), "\xEF\xBB\xBF[");
}
