#include "graph/Scene.h"
#include "KeyReplay.h"
#include "PlayedGame.h"
#include "scene/LogoScene.h"

#include <gtest/gtest.h>

using namespace cocos2d;
namespace fs = std::filesystem;

namespace {

// A folder with a logo, which is the working folder meanwhile.
class LogoFolder : public TestFolder {
public:
    LogoFolder() {
        fs::create_directories(path / "img");
        fs::copy_file(FIXTURES "three_by_two.png", path / "img/logo_en_US.png");
        fs::current_path(path);
    }
    ~LogoFolder() { fs::current_path(mWorkingFolder); }

private:
    const fs::path mWorkingFolder = fs::current_path();
};

} // namespace

TEST(Logo, fitsIntoTheWindowForASecondAndAHalfBeforeTheGameBegins) {
    const LogoFolder folder;
    PlayedGame game(folder.write("game/data/project.json", projectDocument("'screenWidth': 300, 'screenHeight': 1")));
    ASSERT_TRUE(game.start());
    game.turns(1);
    const auto& shown = Director::getInstance()->getRunningScene()->getChildren();
    const auto* logo = dynamic_cast<LogoScene*>(shown.back().get());
    ASSERT_TRUE(logo);
    EXPECT_EQ(logo->getChildren().front()->getScale(), 0.5f);
    EXPECT_EQ(logo->getChildren().front()->getPosition(), Vec2(150, 0.5f));

    GameManager* manager = GameManager::getInstance();
    game.turns(88);
    EXPECT_FALSE(manager->getCurrentLayer()) << "after 1.48 seconds";
    game.turns(3);
    EXPECT_TRUE(manager->getCurrentLayer());
}

TEST(Logo, goesInAQuarterOfASecondOnceAKeyOfTheGameIsPressed) {
    const LogoFolder folder;
    PlayedGame game(folder.write(
        "game/data/project.json",
        projectDocument("'inputMapping': {'operationKeyList': [], 'inputMappingList': [{'id': 1, 'keyId': 26,"
                        "'pcInput': 64, 'custom1Input': -1, 'custom2Input': -1, 'diInput': -1}]}")));
    ASSERT_TRUE(game.start());
    KeyReplay replay({{'Q', 5, 1}, {GLFW_KEY_SPACE, 20, 0}});
    GameManager* manager = GameManager::getInstance();
    replay.turns(20 + 14);
    EXPECT_FALSE(manager->getCurrentLayer());
    replay.turns(3);
    EXPECT_TRUE(manager->getCurrentLayer());
}
