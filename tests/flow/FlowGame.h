#pragma once

#include "data/PlayData.h"
#include "data/SceneData.h"
#include "Lib/scene/Scene.h"
#include "PlayedGame.h"
#include "scene/GameScene.h"

#include <gtest/gtest.h>

// A link between two screens of the flow, which leads on at once and without conditions. Given members replace these.
inline std::string link(int id, int from, int to, const std::string& members = "") {
    const std::string ends = "[[0," + std::to_string(from) + "],[0," + std::to_string(to) + "]]";
    return "{'id': " + std::to_string(id) + ", 'typeIdPair': " + ends + "," + members + (members.empty() ? "" : ",") +
           R"('priority': 0, 'startPointGroup': 0, 'memo': '', 'changeConditionType': 0, 'noInput': false,
              'useInput': false, 'inputConditionList': [], 'sceneTerminated': false, 'timeElapsed': false,
              'timeElapsed300': 0, 'switchVariableChanged': false, 'switchVariableConditionList': [],
              'preMoveEffect': 0, 'preMoveDuration300': 0, 'preMoveBgmChangeType': 0, 'preMoveBgmFadeout': false,
              'preMoveBgmId': -1, 'preMoveBgmLoop': false, 'preMoveBgmChangeTiming': 0, 'preMovePlaySe': false,
              'preMoveSeId': -1, 'postMoveEffect': 0, 'postMoveDuration300': 0, 'postMoveBgmChangeType': 0,
              'postMoveBgmFadeout': false, 'postMoveBgmId': -1, 'postMoveBgmLoop': false, 'postMoveBgmChangeTiming': 0,
              'postMovePlaySe': false, 'postMoveSeId': -1, 'postMoveChangeSwitchVariable': false,
              'postMoveExecuteObjectAction': false})";
}

// A change of a switch or variable by a link or a portal. The first of two equal names counts.
inline std::string changeRecord(const std::string& members) {
    return "{" + members +
           ", 'swtch': false, 'switchObjectId': 0, 'switchQualifierId': 0, 'switchId': 0, 'switchValue': 0,"
           "'variableObjectId': 0, 'variableQualifierId': 0, 'variableId': 0,"
           "'variableAssignValueType': 0, 'variableAssignOperator': 0, 'assignValue': 0,"
           "'assignVariableObjectId': 0, 'assignVariableQualifierId': 0, 'assignVariableId': 0,"
           "'randomMin': 0, 'randomMax': 0, 'assignScript': ''}";
}

// A played game whose flow has the screens 1 to 3 for the scenes 1 to 3, screen 4 for a scene that doesn't exist, and
// the start, screen 0, with a link to screen 1. It stands in scene 1. A sound lies in its folder as sound.ogg, and its
// saves stay there.
class FlowGame {
public:
    explicit FlowGame(const std::string& links, const std::string& members = "", const std::string& sceneMembers = "")
        : mFiles(folder), mGame(folder.write("game/data/project.json", getDocument(links, members, sceneMembers))) {
        EXPECT_TRUE(mGame.start());
        turnsUntil([this] { return getSceneId() == 1 && !isChanging(); }, 10);
    }

    void turns(int count) { mGame.turns(count); }
    // Returns the number of turns, or one more than the limit.
    int turnsUntil(const std::function<bool()>& condition, int limit) {
        int count = 0;
        while (!condition() && count++ < limit) mGame.turns(1);
        return count;
    }

    int getSceneId() const {
        const norv::Scene* scene = manager()->getCurrentScene();
        return scene ? scene->getSceneData()->getId() : -1;
    }
    bool isChanging() const { return canvas()->getSceneChangeState() != GameScene::notChanging; }
    GameScene* canvas() const { return static_cast<GameScene*>(manager()->getCurrentLayer()); }
    GameManager* manager() const { return GameManager::getInstance(); }
    norv::data::PlaySwitchData* commonSwitch(int id) const { return manager()->getPlayData()->getCommonSwitchData(id); }

    const TestFolder folder;

private:
    static std::string getDocument(const std::string& links, const std::string& members,
                                   const std::string& sceneMembers) {
        std::string scenes, screens = "{'id': 0, 'scene': true, 'sceneMenuId': -1}";
        for (const int id : {1, 2, 3, 4}) {
            const std::string number = std::to_string(id);
            screens += ",{'id': " + number + ", 'scene': true, 'sceneMenuId': " + number + "}";
            if (id == 4) continue;
            scenes += (id > 1 ? ",{'id': " : "{'id': ") + number + ", 'name': '', 'horzScreenCount': 1," +
                      "'vertScreenCount': 1, 'layer1': {'name': ''}" + sceneMembers + "}";
        }
        return projectDocument("'sceneList': [" + scenes + "], 'transitionFlow': {'flowScreenList': [" + screens +
                               "], 'flowLinkList': [" + link(1, 0, 1) + (links.empty() ? "" : ",") + links + "]}" +
                               members);
    }

    const struct Files {
        explicit Files(const TestFolder& folder) {
            folder.write("game/data/info.json", R"({"projectFolderSave": true})");
            std::filesystem::copy_file(FIXTURES "loop_comments.ogg", folder.path / "game/sound.ogg");
        }
    } mFiles;
    PlayedGame mGame;
};
