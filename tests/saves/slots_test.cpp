#include "data/ProjectData.h"
#include "Disk.h"
#include "manager/FileUtilsRuntime.h"
#include "platform/Platform.h"
#include "SavingGame.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace norv::data;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

constexpr int coins = 60;

class Log {
public:
    Log() {
        cocos2d::setLogReceiver([this](const std::string& line) { text += line + "\n"; });
    }
    ~Log() { cocos2d::setLogReceiver(nullptr); }
    std::string text;
};

int getSavedVariable(const std::filesystem::path& slot, int id) {
    std::string text = readFile(slot);
    rapidjson::Document document;
    EXPECT_TRUE(json::parse(document, text)) << slot;
    for (const auto& variable : json::elements(json::member(document, "playData"), "variableList")) {
        if (json::getInt(variable, "id") == id) return json::getInt(variable, "value");
    }
    return -1;
}

} // namespace

TEST(Slots, followTheSwitchesOfTheGame) {
    const TestFolder folder;
    SavingGame game(folder);
    game.setVariable(ProjectVariableFileSlot, 2.9);
    game.setVariable(ProjectVariableCopyFileSlot, -1);
    game.setVariable(coins, 5);
    EXPECT_FALSE(game.isOn(ProjectSwitchFileExists));
    game.request({ProjectSwitchCopyFile, ProjectSwitchSaveFile}); // the game saves first
    EXPECT_TRUE(game.isOn(ProjectSwitchFileExists));
    EXPECT_EQ(getSavedVariable(game.slot(2), coins), 5);
    EXPECT_EQ(getSavedVariable(game.slot(-1), coins), 5);
    EXPECT_EQ(getSavedVariable(game.slot(-1), ProjectVariableFileSlot), -1) << "a game that loads it saves there again";
    EXPECT_EQ(game.manager()->getSceneIdFromSaveDataFile(), 1);

    for (const int slot : {3, 2}) { // chosen as a script would do it
        game.setVariable(ProjectVariableFileSlot, slot);
        game.turns(1);
        EXPECT_EQ(game.isOn(ProjectSwitchFileExists), slot == 2);
    }

    const float elapsed = game.manager()->getCurrentScene()->getElapsedTime();
    game.request({ProjectSwitchLoadFile, ProjectSwitchDeleteFile}); // the game deletes first
    EXPECT_FALSE(std::filesystem::exists(game.slot(2)));
    EXPECT_FALSE(game.isOn(ProjectSwitchFileExists));
    game.turns(1);
    EXPECT_GT(game.manager()->getCurrentScene()->getElapsedTime(), elapsed) << "the game goes on";
    EXPECT_TRUE(std::filesystem::exists(game.slot(-1)));
}

TEST(Slots, areLookedForHoweverTheyAreChosen) {
    const TestFolder folder;
    SavingGame game(folder);
    game.request({ProjectSwitchSaveFile});
    const struct {
        double slot;
        bool exists;
    } cases[] = {{2, false}, {1, true}, {NAN, false}, {1.5, true}};
    for (const auto& [slot, exists] : cases) { // a script writes the variable without telling the game
        game.setVariable(ProjectVariableFileSlot, slot);
        game.turns(1);
        EXPECT_EQ(game.isOn(ProjectSwitchFileExists), exists) << slot;
    }
    std::filesystem::copy(game.slot(1), game.slot(0));
    game.request({ProjectSwitchInit});
    EXPECT_EQ(game.variable(ProjectVariableFileSlot), 0);
    EXPECT_TRUE(game.isOn(ProjectSwitchFileExists));
}

TEST(Slots, lieBesideTheProjectOrInTheFolderOfTheUser) {
    const struct {
        const char* info;
        std::string slot, folder;
    } cases[] = {{R"({"projectFolderSave": true})", "game/save/play_-3.json", "game/save/"},
                 {"{}", "tests/save/play_-3.json", "tests/save/"}}; // named after the program's folder
    for (const auto& [info, slot, place] : cases) {
        const TestFolder folder;
        const SavingGame game(folder, "", info);
        EXPECT_EQ(game.manager()->getSaveFilePath(-3), folder.path / slot);
        EXPECT_EQ(game.manager()->getSaveFilePath(GameManager::noSlot), folder.path / place);
        EXPECT_EQ(game.manager()->getSaveConfigPath(), (folder.path / place).string() + "config.json");
    }
}

TEST(Slots, restoreWhatTheGameAsksFor) {
    const struct {
        int bits;
        int coins;
        bool switchOn;
        int sceneId;
    } cases[] = {{15, 5, true, 1},
                 {GameManager::loadVariables, 5, false, -1},
                 {GameManager::loadSwitches, 9, true, -1},
                 {GameManager::loadScene, 9, false, 1}};
    for (const auto& [bits, points, switchOn, sceneId] : cases) {
        const TestFolder folder;
        SavingGame game(folder, "'switchList': [{'id': 50, 'name': 'Door', 'toBeSaved': true}]");
        PlayData* play = game.manager()->getPlayData();
        game.setVariable(coins, 5);
        game.setVariable(61, std::nan(""));
        play->getCommonSwitchData(50)->setValue(true);
        EXPECT_TRUE(game.manager()->saveData());
        game.setVariable(coins, 9);
        game.setVariable(61, 1);
        play->getCommonSwitchData(50)->setValue(false);

        game.manager()->setLoadBit(bits);
        EXPECT_TRUE(game.manager()->loadData());
        EXPECT_EQ(game.variable(coins), points) << bits;
        EXPECT_EQ(std::isnan(game.variable(61)), points == 5) << bits;
        EXPECT_EQ(game.isOn(50), switchOn) << bits;
        EXPECT_EQ(game.manager()->getLoadSceneId(), sceneId) << bits;
    }
}

TEST(Slots, stayTheOneThatWasLoaded) {
    const TestFolder folder;
    SavingGame game(folder);
    EXPECT_TRUE(game.manager()->saveData());
    std::filesystem::rename(game.slot(1), game.slot(4));
    game.setVariable(ProjectVariableFileSlot, 4);
    EXPECT_TRUE(game.manager()->loadData());
    EXPECT_EQ(game.variable(ProjectVariableFileSlot), 4);
}

TEST(Slots, thatAreNoNumberAreNoFile) {
    const TestFolder folder;
    SavingGame game(folder);
    GameManager* manager = game.manager();
    EXPECT_TRUE(manager->saveData());
    for (const double slot : {std::nan(""), -1e10, 2147483648.0}) {
        game.setVariable(ProjectVariableFileSlot, slot);
        EXPECT_FALSE(manager->saveData()) << slot;
        EXPECT_FALSE(manager->isExistsSaveData() || manager->loadData() || manager->deleteData()) << slot;
        EXPECT_FALSE(game.isOn(ProjectSwitchFileExists)) << slot;
        game.setVariable(ProjectVariableFileSlot, 1);
        game.setVariable(ProjectVariableCopyFileSlot, slot);
        EXPECT_FALSE(manager->copyData()) << slot;
    }
    EXPECT_TRUE(std::filesystem::exists(game.slot(1)));
}

TEST(Slots, thatCantBeUsedAreRefusedAndTheGameGoesOn) {
    const struct {
        const char* name;
        std::string (*damage)(const std::string& save);
        const char* message;
    } cases[] = {
        {"empty", [](const std::string&) { return std::string(); }, "damaged"},
        {"cut in the middle", [](const std::string& save) { return save.substr(0, save.size() / 2); }, "damaged"},
        {"cut by one letter", [](const std::string& save) { return save.substr(0, save.size() - 1); }, "damaged"},
        {"a hole", [](const std::string& save) { return std::string(save).replace(99, 500, 500, '\0'); }, "damaged"},
        {"no object", [](const std::string&) { return std::string("[1]"); }, "damaged"},
        {"no play data", [](const std::string&) { return std::string("{}"); }, "damaged"},
        {"of a deleted scene",
         [](const std::string&) { return std::string(R"({"playData": {}, "sceneData": {"sceneId": 7}})"); },
         "no scene 7"},
    };
    for (const bool enciphered : {false, true}) {
        for (const auto& [name, damage, message] : cases) {
            const TestFolder folder;
            SavingGame game(folder);
            if (enciphered) cocos2d::FileUtilsRuntime::setResourceKey("a key of some length");
            game.manager()->setEncryptSaveFile(enciphered);
            game.setVariable(coins, 5);
            EXPECT_TRUE(game.manager()->saveData());
            folder.write("game/save/play_1.json", damage(readFile(game.slot(1))));

            const Log log;
            game.setVariable(coins, 9);
            const float elapsed = game.manager()->getCurrentScene()->getElapsedTime();
            game.request({ProjectSwitchLoadFile});
            game.turns(2);
            EXPECT_THAT(log.text, HasSubstr(message)) << name;
            EXPECT_FALSE(game.manager()->loadData()) << name;
            EXPECT_EQ(game.variable(coins), 9) << name;
            EXPECT_GT(game.manager()->getCurrentScene()->getElapsedTime(), elapsed) << name;
            EXPECT_TRUE(game.manager()->saveData()) << "the slot serves again";
            EXPECT_TRUE(game.manager()->isExistsSaveData()) << name;
            cocos2d::FileUtilsRuntime::setResourceKey("");
        }
    }
}

TEST(Slots, areEncipheredLikeTheGame) {
    const TestFolder folder;
    SavingGame game(folder);
    cocos2d::FileUtilsRuntime::setResourceKey("a key of some length");
    game.manager()->setEncryptSaveFile(true);
    game.setVariable(coins, 5);
    game.setVariable(ProjectVariableCopyFileSlot, 2);
    EXPECT_TRUE(game.manager()->saveData() && game.manager()->copyData());
    for (const int slot : {1, 2}) {
        EXPECT_THAT(readFile(game.slot(slot)), StartsWith("enc"));
        EXPECT_THAT(readFile(game.slot(slot)), testing::Not(HasSubstr("playData")));
        game.setVariable(ProjectVariableFileSlot, slot);
        game.setVariable(coins, 9);
        EXPECT_TRUE(game.manager()->loadData());
        EXPECT_EQ(game.variable(coins), 5);
    }
    cocos2d::FileUtilsRuntime::setResourceKey("another key of another length");
    EXPECT_FALSE(game.manager()->isExistsSaveData());
    cocos2d::FileUtilsRuntime::setResourceKey("");
}

TEST(Slots, areWrittenWhileTheGameGoesOn) {
    const TestFolder folder;
    SavingGame game(folder);
    const Log log;
    unsetenv("PLAYER_HEADLESS"); // a virtual clock would wait for the disk
    game.setVariable(coins, 5);
    EXPECT_TRUE(game.manager()->saveData());
    EXPECT_TRUE(game.isOn(ProjectSwitchFileExists));
    game.setVariable(coins, 9);
    EXPECT_TRUE(game.manager()->loadData());
    EXPECT_EQ(game.variable(coins), 5);

    game.setVariable(ProjectVariableFileSlot, 3);
    Disk::isFull = true;
    EXPECT_TRUE(game.manager()->saveData());
    for (int i = 0; i < 600 && log.text.empty(); ++i) game.turns(1);
    Disk::isFull = false;
    EXPECT_THAT(log.text, testing::ContainsRegex("could not be saved.*No space left on device"));
    EXPECT_FALSE(game.isOn(ProjectSwitchFileExists));
    setenv("PLAYER_HEADLESS", "1", 1);
}

TEST(Slots, keepWhatTheyHoldWhenTheDiskIsFull) {
    const TestFolder folder;
    SavingGame game(folder);
    game.setVariable(coins, 5);
    EXPECT_TRUE(game.manager()->saveData());
    game.setVariable(coins, 9);
    const Log log;
    Disk::isFull = true;
    game.request({ProjectSwitchSaveFile});
    Disk::isFull = false;
    EXPECT_THAT(log.text, testing::ContainsRegex("could not be saved.*No space left on device"));
    EXPECT_EQ(getSavedVariable(game.slot(1), coins), 5);
    EXPECT_TRUE(game.isOn(ProjectSwitchFileExists));
    game.request({ProjectSwitchSaveFile});
    EXPECT_EQ(getSavedVariable(game.slot(1), coins), 9);
}

// --- the player's own settings ---

TEST(Settings, outliveTheGame) {
    const TestFolder folder;
    {
        SavingGame game(folder);
        game.manager()->setEncryptSaveFile(true);
        game.manager()->getProjectData()->getSoundSetting()->setBgmVolume(37);
        game.manager()->getProjectData()->setWindowMagnification(3);
        game.manager()->saveConfig();
        EXPECT_THAT(readFile(game.slots / "config.json"), StartsWith("{\n    \"displayData\": {")) << "always plain";
    }
    const SavingGame game(folder);
    EXPECT_EQ(game.manager()->getProjectData()->getSoundSetting()->getBgmVolume(), 37);
    EXPECT_EQ(game.manager()->getProjectData()->getWindowMagnification(), 3);
}

TEST(Settings, thatAreMissingLeaveTheProjectsOwn) {
    for (const char* config : {"", "{}", "[]", "{\"displayData\"", "{\"displayData\": 5, \"soundData\": {}}"}) {
        const TestFolder folder;
        folder.write("game/save/config.json", config);
        const SavingGame game(folder, "'soundSetting': {'bgmVolume': 80, 'seVolume': 80, 'voiceVolume': 80}");
        EXPECT_EQ(game.manager()->getProjectData()->getSoundSetting()->getBgmVolume(), 80) << config;
        EXPECT_EQ(game.manager()->getProjectData()->getWindowMagnification(), 1) << config;
    }
}
