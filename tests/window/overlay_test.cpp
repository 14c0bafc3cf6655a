#include "render/DrawNode.h"
#include "render/ImGuiLayer.h"
#include "window/Window.h"

#include <gtest/gtest.h>

#include <imgui.h>

using namespace cocos2d;

TEST(OverlayWindow, standsAboveWhatLaterNodesDraw) {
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
    Picture picture = drawn(scene); // once more: the turn has handed its own picture over already
    EXPECT_EQ(picture.at(5, windowHeight - 5), Color4B(255, 0, 0, 255));
    EXPECT_EQ(picture.at(20, 20), Color4B(0, 0, 255, 255));
    director->replaceScene(Scene::create());
    director->mainLoop();
    CCIMGUI::end();
}
