#include "data/InputMappingData.h"
#include "input/Controls.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "window/Window.h"

#include <cstdlib>
#include <GLFW/glfw3.h>
#include <thread>

using namespace cocos2d;

// Presses keys of the display's own keyboard. All events between two polls of the window count for one frame.
TEST(WindowInput, pressesTheGamesKeysInTheRightFrames) {
    Director* director = openWindow();
    glfwFocusWindow(static_cast<IMGUIGLViewImpl*>(director->getOpenGLView())->getWindow());
    InputManager* input = InputManager::getInstance();
    input->init(norv::data::InputMappingData::create(Parsed(mappingOf({bound(1, 13)}))));
    Scene* scene = Scene::create();
    scene->addChild(Ear::create());
    director->replaceScene(scene);
    director->mainLoop();

    // Arguments for xdotool before a frame, or nothing, and the states of the key in that frame.
    const struct {
        const char* keys;
        bool triggered, pressed, released;
    } frames[] = {
        {"keydown Left", false, false, false},
        {"", true, true, false},
        {"keyup Left", false, true, false},
        {"", false, false, true},
        {"keydown Left keyup Left", false, false, false},
        {"", true, false, true},
        {"", false, false, false},
    };
    int number = 0;
    for (const auto& [keys, triggered, pressed, released] : frames) {
        if (*keys) {
            ASSERT_EQ(std::system((std::string("xdotool ") + keys).c_str()), 0);
            platform::sleepSeconds(0.05); // until the display has sent the events
        }
        director->mainLoop();
        EXPECT_EQ(input->isTriggered(1, 0, 1, -1, 1), triggered) << "frame " << number;
        EXPECT_EQ(input->isPressed(1, 0), pressed) << "frame " << number;
        EXPECT_EQ(input->isReleased(1, 0, 2, -1, 1), released) << "frame " << number;
        ++number;
    }

    // A key that goes down while a turn waits for its end counts in the next turn.
    director->setAnimationInterval(0.5f);
    director->mainLoop();
    std::thread player([] {
        platform::sleepSeconds(0.2);
        std::system("xdotool keydown Left");
    });
    director->mainLoop();
    director->mainLoop();
    EXPECT_TRUE(input->isTriggered(1, 0, 1, -1, 1));
    player.join();
    std::system("xdotool keyup Left");
    director->setAnimationInterval(1 / 60.0f);
    GameManager::purge();
    director->replaceScene(Scene::create());
    director->mainLoop();
}
