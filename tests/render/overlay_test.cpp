#include "files/FileUtils.h"
#include "HeadlessGame.h"
#include "render/ImGuiLayer.h"

#include <gtest/gtest.h>

#include <imgui.h>

using namespace cocos2d;

namespace {

TEST(Overlay, framesRunWhileALayerIsInTheRunningScene) {
    HeadlessGame game;
    int frames = 0;
    CCIMGUI::getInstance()->addImGUI([&] { ++frames; }, "count");
    Scene* scene = game.showScene();
    game.turns(3);
    EXPECT_EQ(frames, 0);
    scene->addChild(ImGuiLayer::create());
    scene->onEnter(); // a running scene may be entered again
    game.turns(3);
    EXPECT_EQ(frames, 3);
    game.showScene();
    frames = 0;
    game.turns(3);
    EXPECT_EQ(frames, 0);
}

TEST(Overlay, callbacksMayChangeTheListAndTheWindow) {
    HeadlessGame game;
    std::string calls;
    ImVec2 size;
    CCIMGUI* overlay = CCIMGUI::getInstance();
    overlay->addImGUI(
        [&, name = std::string("a")] {
            overlay->removeImGUI("a");
            overlay->removeImGUI("b");
            overlay->addImGUI([&] { calls += "d"; }, "d");
            game.director->getOpenGLView()->setDesignResolutionSize(100, 50);
            calls += name; // the callback that runs still exists
        },
        "a");
    overlay->addImGUI([&] { calls += "b"; }, "b");
    overlay->addImGUI([&] { size = ImGui::GetIO().DisplaySize; }, "c");
    game.showScene()->addChild(ImGuiLayer::create());
    game.turns(1);
    EXPECT_EQ(calls, "a");
    EXPECT_EQ(size.x, 320);
    game.turns(1);
    EXPECT_EQ(calls, "ad");
    EXPECT_EQ(size.x, 100);
}

TEST(Overlay, popupsCanBeClosedFromOutside) {
    HeadlessGame game;
    bool isOpen = false, open = true, close = false;
    CCIMGUI::getInstance()->addImGUI(
        [&] {
            if (std::exchange(close, false)) ImGui::ForcedClosePopup();
            if (std::exchange(open, false)) ImGui::OpenPopup("popup");
            isOpen = ImGui::BeginPopupModal("popup");
            if (isOpen) ImGui::EndPopup();
        },
        "popup");
    game.showScene()->addChild(ImGuiLayer::create());
    game.turns(2);
    EXPECT_TRUE(isOpen);
    close = true;
    game.turns(1);
    EXPECT_FALSE(isOpen);
    close = true; // closing without an open popup does nothing
    game.turns(1);
}

} // namespace
