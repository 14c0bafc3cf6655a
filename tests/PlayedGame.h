#pragma once

#include "base/Director.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"
#include "scene/AppDelegate.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <unistd.h>
#include <vector>

// A folder for one test, which is removed with this object. Games write their saves into it, too.
class TestFolder {
public:
    TestFolder() : TestFolder(std::filesystem::temp_directory_path() / ("player" + std::to_string(getpid())), true) {}
    explicit TestFolder(const std::string& shared)
        : TestFolder(shared, false) {} // a folder of another process, which also removes it
    ~TestFolder() {
        if (mIsOwner) std::filesystem::remove_all(path);
    }

    std::string write(const std::string& name, const std::string& content) const {
        const std::filesystem::path file = path / name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << content;
        return file;
    }

    const std::filesystem::path path;

private:
    TestFolder(std::filesystem::path place, bool isOwner) : path(std::move(place)), mIsOwner(isOwner) {
        std::filesystem::create_directories(path);
        setenv("XDG_DATA_HOME", path.c_str(), 1);
    }

    const bool mIsOwner;
};

// The smallest project that can be played: one empty scene. Given members replace the project's own. Single quotes
// stand for double ones.
inline std::string projectDocument(const std::string& members = "") {
    std::string text = "{" + members + (members.empty() ? "" : ",") + R"(
        'tileWidth': 32, 'tileHeight': 32, 'screenWidth': 640, 'screenHeight': 480,
        'sceneList': [{'id': 1, 'name': 'Field', 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': 'One'}}],
        'transitionFlow': {'flowScreenList': [{'id': 0, 'scene': true, 'sceneMenuId': -1},
                                              {'id': 1, 'scene': true, 'sceneMenuId': 1}],
            'flowLinkList': [{'id': 1, 'typeIdPair': [[0, 0], [0, 1]], 'priority': 0, 'startPointGroup': 0,
                'memo': '', 'changeConditionType': 0, 'noInput': false, 'useInput': false, 'inputConditionList': [],
                'sceneTerminated': false, 'timeElapsed': false, 'timeElapsed300': 0, 'switchVariableChanged': false,
                'switchVariableConditionList': [], 'preMoveEffect': 0, 'preMoveDuration300': 0,
                'preMoveBgmChangeType': 0, 'preMoveBgmFadeout': false, 'preMoveBgmId': -1, 'preMoveBgmLoop': false,
                'preMoveBgmChangeTiming': 0, 'preMovePlaySe': false, 'preMoveSeId': -1, 'postMoveEffect': 0,
                'postMoveDuration300': 0, 'postMoveBgmChangeType': 0, 'postMoveBgmFadeout': false, 'postMoveBgmId': -1,
                'postMoveBgmLoop': false, 'postMoveBgmChangeTiming': 0, 'postMovePlaySe': false, 'postMoveSeId': -1,
                'postMoveChangeSwitchVariable': false, 'postMoveExecuteObjectAction': false}]},
        'transitionPortalList': [], 'playerCharacter': []})";
    for (char& c : text) {
        if (c == '\'') c = '"';
    }
    return text;
}

// The whole player in this process, turn by turn, without window and sound. The player ends with this object.
class PlayedGame {
public:
    explicit PlayedGame(const std::string& projectFile, std::vector<std::string> arguments = {}) {
        setenv("PLAYER_HEADLESS", "1", 1);
        arguments.insert(arguments.begin(), {"player", "-projectFile", projectFile});
        std::vector<char*> pointers;
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        cocos2d::platform::setCommandLine(static_cast<int>(pointers.size()), pointers.data());
        mApplication = std::make_unique<AppDelegate>();
    }

    bool start() { return mApplication->applicationDidFinishLaunching(); }
    int run() { return mApplication->run(); } // gives the program's exit status
    void turns(int count) {
        for (int i = 0; i < count; ++i) cocos2d::Director::getInstance()->mainLoop();
    }
    void close() { // as the window's close button does
        cocos2d::Director::getInstance()->end();
        mApplication.reset();
    }

private:
    std::unique_ptr<AppDelegate> mApplication;
};
