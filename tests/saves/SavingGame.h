#pragma once

#include "data/Json.h"
#include "data/PlayData.h"
#include "Lib/scene/Scene.h"
#include "object/World.h"
#include "PlayedGame.h"
#include "scene/GameScene.h"

#include <gtest/gtest.h>
#include <sstream>

inline std::string readFile(const std::filesystem::path& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

// A played game that stands in its only scene and keeps its saves beside its project, in the folder "game/save/". Its
// variables 60 and 61 are saved.
class SavingGame {
public:
    explicit SavingGame(const TestFolder& folder, const std::string& members = "", const std::string& info = "")
        : slots(folder.path / "game/save"), mGame(write(folder, members, info)) {
        EXPECT_TRUE(mGame.start());
        for (int i = 0; i < 10 && !(manager()->getCurrentScene() && !manager()->isSceneChanging()); ++i) turns(1);
        setVariable(norv::data::ProjectVariableFileSlot, 1);
    }
    SavingGame(const TestFolder& folder, std::initializer_list<std::string> objects,
               std::initializer_list<std::string> placements, const std::string& sceneMembers = "",
               const std::string& projectMembers = "")
        : SavingGame(folder, gameWith(objects, {sceneWith(placements, sceneMembers)}, projectMembers)) {}

    void turns(int count) { mGame.turns(count); }
    GameManager* manager() const { return GameManager::getInstance(); }
    double variable(int id) const { return manager()->getPlayData()->getCommonVariableData(id)->getValue(); }
    void setVariable(int id, double value) { manager()->getPlayData()->getCommonVariableData(id)->setValue(value); }
    bool isOn(int id) const { return manager()->getPlayData()->getCommonSwitchData(id)->getValue(); }
    // Turns on switches, as games do to save and load, all in one frame.
    void request(std::initializer_list<int> switches) {
        for (const int id : switches) manager()->getPlayData()->getCommonSwitchData(id)->setValue(true);
        turns(1);
    }
    std::filesystem::path slot(int number) const { return slots / ("play_" + std::to_string(number) + ".json"); }

    const std::filesystem::path slots;

private:
    static std::string write(const TestFolder& folder, const std::string& members, const std::string& info) {
        folder.write("game/data/info.json", info.empty() ? R"({"projectFolderSave": true})" : info);
        const std::string own = R"('variableList': [{'id': 60, 'name': 'Coins', 'toBeSaved': true},
                                                    {'id': 61, 'name': 'Lives', 'toBeSaved': true}])";
        return folder.write("game/data/project.json", projectDocument(own + (members.empty() ? "" : ",") + members));
    }

    PlayedGame mGame;
};
