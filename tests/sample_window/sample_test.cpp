#include "data/PlayData.h"
#include "data/PlaySwitchData.h"
#include "files/FileUtils.h"
#include "Picture.h"
#include "render/Graphics.h"
#include "sample/Playthrough.h"

#include <cstdlib>

namespace {

constexpr int title = 1, meadow = 2, ruins = 3, won = 4;
constexpr int leave = 102; // the common switch that ends a level

void turn() { cocos2d::Director::getInstance()->mainLoop(); }

// Until that scene has run for a second of the game's time. How long a change takes depends on the machine.
void waitForScene(int id) {
    const auto isThere = [id] {
        return Playthrough::sceneId() == id && GameManager::getInstance()->getCurrentScene()->getElapsedTime() > 1;
    };
    for (int i = 0; i < 1000 && !isThere(); ++i) turn();
    ASSERT_TRUE(isThere());
}

void leaveLevel() { GameManager::getInstance()->getPlayData()->getCommonSwitchData(leave)->setValue(true); }

// The window shows each pixel of the game twice in both directions. One of the four is enough.
Picture readGame() {
    Picture picture{640, 360, std::vector<uint8_t>(640 * 360 * 4)};
    std::vector<uint8_t> window(picture.pixels.size() * 4);
    cocos2d::GL::readPixels(0, 0, 0, 1280, 720, window.data());
    for (int y = 0; y < 360; ++y) {
        for (int x = 0; x < 640; ++x) {
            std::copy_n(&window[(y * 2 * 1280 + x * 2) * 4], 4, &picture.pixels[(y * 640 + x) * 4]);
        }
    }
    return picture;
}

} // namespace

TEST(SampleGameWindow, showsTheTitleTheLevelsAndTheEnd) {
    const TestFolder folder;
    PlayedGame game(SOURCE_FOLDER "sample/Resources/data/project.json");
    unsetenv("PLAYER_HEADLESS");
    ASSERT_TRUE(game.start());
    cocos2d::FileUtils::getInstance()->addSearchPath(SOURCE_FOLDER "sample/Resources"); // lies beside the player
    cocos2d::WindowInput keys(cocos2d::Director::getInstance()->getEventDispatcher());

    waitForScene(title);
    EXPECT_TRUE(readGame().looksLike("sample_title.png"));

    const auto press = [&keys](int key, int turns) {
        keys.key(key, key, GLFW_PRESS, 0);
        for (int i = 0; i < turns; ++i) turn();
        keys.key(key, key, GLFW_RELEASE, 0);
    };
    press('L', 2); // the other language
    press(GLFW_KEY_SPACE, 2);
    waitForScene(meadow);
    EXPECT_TRUE(readGame().looksLike("sample_meadow.png"));
    press(GLFW_KEY_RIGHT, 40);
    for (int i = 0; i < 60; ++i) turn();
    EXPECT_TRUE(readGame().looksLike("sample_story.png")) << "the sign speaks";

    leaveLevel();
    waitForScene(ruins);
    EXPECT_TRUE(readGame().looksLike("sample_ruins.png"));

    leaveLevel();
    waitForScene(won);
    EXPECT_TRUE(readGame().looksLike("sample_won.png"));
}
