#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/scene/Scene.h"
#include "object/World.h"
#include "PlayedGame.h"
#include "plugins/LoadingScene.h"
#include "scene/GameScene.h"

#include <gtest/gtest.h>

namespace {

int runningScene() {
    const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    return scene ? static_cast<int>(scene->getSceneData()->getId()) : -1;
}

std::string projectWithScenes(const std::string& title) {
    return projectDocument(
        "'gameInformation': {'title': '" + title +
        "'}, 'loadingSceneId': 5, 'sceneList': [{'id': 7, 'name': 'Folder', 'folder': true, 'children': []},"
        "{'id': 5, 'name': 'Five', 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {}},"
        "{'id': 1, 'name': 'One', 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {}}]");
}

} // namespace

TEST(Project, knowsItsFolder) {
    const struct {
        const char *file, *folder;
    } cases[] = {{"a/b", ""}, {"b", ""}, {"/b", ""}, {"/x/data/p.json", "/x/"}, {"C:/g/data/sub/p.json", "C:/g/data/"}};
    for (const auto& [file, folder] : cases) {
        EXPECT_EQ(GameManager::getProjectPathFromProjectFile(file), folder) << file;
    }
}

TEST(Project, startsStopsAndRestartsOnRequest) {
    const TestFolder folder;
    const std::string other = folder.write("other/data/project.json", projectWithScenes("Other"));
    PlayedGame game(folder.write("game/data/project.json", projectWithScenes("Game")));
    ASSERT_TRUE(game.start());
    game.turns(5);
    EXPECT_EQ(runningScene(), 1) << "the flow leads to it";

    GameManager* manager = GameManager::getInstance();
    manager->startScene(5);
    EXPECT_EQ(runningScene(), 1) << "not in the middle of a frame";
    game.turns(1);
    EXPECT_EQ(runningScene(), 5);
    manager->restartScene();
    game.turns(1);
    EXPECT_EQ(runningScene(), 1);

    manager->stopScene();
    game.turns(3);
    EXPECT_EQ(runningScene(), -1);
    EXPECT_EQ(manager->getProjectData(), nullptr);
    manager->startScene(1);
    manager->restartScene();
    game.turns(2);
    EXPECT_EQ(runningScene(), -1) << "there is no project";

    manager->loadAndStartScene(other, 5);
    game.turns(1);
    EXPECT_EQ(runningScene(), 5);
    EXPECT_STREQ(manager->getProjectData()->getGameInformation()->getTitle(), "Other");
    EXPECT_EQ(manager->getLoadingScene()->getSceneData(), manager->getProjectData()->getSceneData(5));
    manager->loadAndStartScene(folder.path / "missing.json", 5);
    game.turns(2);
    EXPECT_EQ(manager->getProjectData(), nullptr);
}

// A door that reaches its open action by two links is never seen closed.
TEST(Project, showsASceneWhoseObjectsHaveFollowedTheirFirstLinks) {
    const std::string door = object("'gravity': 0, 'actionList': " + listed({action(), action(), action()}) +
                                    ", 'actionLinkList': " + listed({actionLink(1, 2), actionLink(2, 3)}));
    const TestFolder folder;
    PlayedGame game(folder.write(
        "game/data/project.json",
        projectDocument(
            "'objectGroup': ['player'], 'animationList': " + listed({boxAnimation()}) +
            ", 'objectList': " + listed({door}) + ", 'sceneList': " +
            listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''}, 'scenePartList': " +
                    listed({placed(1, 100, 200)})}))));
    ASSERT_TRUE(game.start());
    game.turns(5);
    GameManager* manager = GameManager::getInstance();
    manager->restartScene();
    game.turns(1);
    EXPECT_EQ(manager->getTargetObjectByInstanceId(1)->getCurrentObjectAction()->getId(), 3);
}

TEST(Project, showsALoadingLayerForAHundredFramesWhenAskedTo) {
    const TestFolder folder;
    PlayedGame game(folder.write("game/data/project.json", projectDocument()));
    ASSERT_TRUE(game.start());
    game.turns(2);
    GameManager* manager = GameManager::getInstance();
    manager->changeCanvas(1, true);
    game.turns(99);
    EXPECT_TRUE(dynamic_cast<LoadingScene*>(manager->getCurrentLayer()));
    game.turns(4);
    EXPECT_TRUE(dynamic_cast<GameScene*>(manager->getCurrentLayer()));
}

TEST(Project, speaksThePlayersLanguage) {
    setenv("LC_ALL", "fr_FR.UTF-8", 1);
    const TestFolder folder;
    PlayedGame game(folder.write("game/data/project.json",
                                 projectDocument("'gameInformation': {'language': ['ja_JP', 'en_US', 'fr_FR'],"
                                                 "'mainLanguage': 'ja_JP'}")));
    ASSERT_TRUE(game.start());
    game.turns(2);
    EXPECT_STREQ(GameManager::getInstance()->getProjectData()->getGameInformation()->getMainLanguage(), "fr_FR");
}
