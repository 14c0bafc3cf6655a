#include "input/Events.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "render/DrawNode.h"
#include "render/ImGuiLayer.h"
#include "window/Window.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <GLFW/glfw3.h>
#include <imgui.h>

using namespace cocos2d;

// Uses the display's own mouse, to test the whole way from the window to the overlay.
TEST(OverlayWindow, hearsTheMouseAndSoDoesTheGame) {
    Director* director = openWindow();
    int clicks = 0, heard = 0;
    CCIMGUI::getInstance()->addImGUI(
        [&] {
            ImGui::SetNextWindowPos({0, 0});
            ImGui::SetNextWindowSize({windowWidth, windowHeight});
            ImGui::Begin("window", nullptr, ImGuiWindowFlags_NoDecoration);
            clicks += ImGui::Button("press", {windowWidth, windowHeight});
            ImGui::End();
        },
        "button");
    Scene* scene = Scene::create();
    scene->addChild(ImGuiLayer::create());
    auto* mouse = EventListenerMouse::create();
    mouse->onMouseDown = [&](const EventMouse&) { ++heard; };
    director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(mouse, scene);
    director->replaceScene(scene);
    director->mainLoop();

    int x, y;
    glfwGetWindowPos(static_cast<IMGUIGLViewImpl*>(director->getOpenGLView())->getWindow(), &x, &y);
    const std::string place = std::to_string(x + windowWidth / 2) + " " + std::to_string(y + windowHeight / 2);
    for (const std::string& action : {"mousemove " + place, std::string("mousedown 1"), std::string("mouseup 1")}) {
        ASSERT_EQ(std::system(("xdotool " + action).c_str()), 0);
        platform::sleepSeconds(0.05); // until the display has sent the events
        director->mainLoop();
        director->mainLoop();
    }
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(heard, 1);
    director->replaceScene(Scene::create());
    director->mainLoop();
    CCIMGUI::end();
}

TEST(OverlayWindow, standsAboveNodesThatAreDrawnLater) {
    Director* director = openWindow();
    CCIMGUI::getInstance()->addImGUI(
        [] {
            ImGui::GetForegroundDrawList()->AddRectFilled({0, 0}, {10, 10}, IM_COL32(255, 0, 0, 255));
        },
        "square");
    Scene* scene = Scene::create();
    scene->addChild(ImGuiLayer::create());
    DrawNode* background = DrawNode::create();
    background->drawSolidRect({0, 0}, {windowWidth, windowHeight}, {0, 0, 1, 1});
    scene->addChild(background);
    director->replaceScene(scene);
    director->mainLoop();
    Picture picture = drawn(scene); // drawn again, because the turn has already shown its own picture
    EXPECT_EQ(picture.at(5, windowHeight - 5), Color4B(255, 0, 0, 255));
    EXPECT_EQ(picture.at(20, 20), Color4B(0, 0, 255, 255));
    director->replaceScene(Scene::create());
    director->mainLoop();
    CCIMGUI::end();
}
