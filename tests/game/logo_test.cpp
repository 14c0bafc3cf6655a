#include "graph/Scene.h"
#include "PlayedGame.h"
#include "scene/LogoScene.h"

#include <gtest/gtest.h>

using namespace cocos2d;
namespace fs = std::filesystem;

TEST(Logo, fitsIntoTheWindowForASecondAndAHalfBeforeTheGameBegins) {
    const TestFolder folder;
    fs::create_directories(folder.path / "img");
    fs::copy_file(FIXTURES "three_by_two.png", folder.path / "img/logo_en_US.png");
    const fs::path workingFolder = fs::current_path();
    fs::current_path(folder.path);
    {
        PlayedGame game(
            folder.write("game/data/project.json", projectDocument("'screenWidth': 300, 'screenHeight': 1")));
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
    fs::current_path(workingFolder);
}
