#include "debug/DebugFont.h"
#include "debug/DebugManager.h"
#include "debug/OverlayGame.h"
#include "files/FileUtils.h"
#include "graph/Scene.h"
#include "HeadlessGame.h"
#include "KeyReplay.h"
#include "Lib/display/PrimitiveManager.h"
#include "Lib/geometry/PolygonShape.h"
#include "render/ImGuiLayer.h"

#include <algorithm>

using namespace cocos2d;
using norv::DebugManager;

namespace {

// Other programs keep settings in the same file.
TEST(DebugManager, keepsTheOtherSettingsOfItsFile) {
    const struct {
        const char* before;
        bool isOn;         // as read
        const char* after; // after the setting was switched over
    } cases[] = {
        {"", false, R"({"debugSetting":{"Disable Screen Shake":true}})"},
        {"no document", false, R"({"debugSetting":{"Disable Screen Shake":true}})"},
        {"[1]", false, R"({"debugSetting":{"Disable Screen Shake":true}})"},
        {R"({"a":1})", false, R"({"a":1,"debugSetting":{"Disable Screen Shake":true}})"},
        {R"({"debugSetting":7})", false, R"({"debugSetting":{"Disable Screen Shake":true}})"},
        {R"({"debugSetting":{"b":2}})", false, R"({"debugSetting":{"b":2,"Disable Screen Shake":true}})"},
        {R"({"debugSetting":{"Disable Screen Shake":true,"b":2}})", true,
         R"({"debugSetting":{"Disable Screen Shake":false,"b":2}})"},
    };
    for (const auto& [before, isOn, after] : cases) {
        SCOPED_TRACE(before);
        HeadlessGame application;
        const TestFolder folder;
        const std::string path = FileUtils::getInstance()->getWritablePath() + "player.ini";
        if (*before) FileUtils::getInstance()->writeStringToFile(before, path);
        EXPECT_EQ(DebugManager::getInstance()->getDisableScreenShake(), isOn);
        DebugManager::getInstance()->setDisableScreenShake(!isOn);
        DebugManager::purge();
        std::string text = FileUtils::getInstance()->getStringFromFile(path);
        std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
        for (size_t i; (i = text.find("    ")) != std::string::npos;) text.erase(i, 4);
        for (size_t i; (i = text.find("\": ")) != std::string::npos;) text.erase(i + 2, 1);
        EXPECT_EQ(text, after);
        GameManager::purge();
    }
}

TEST(DebugManager, opensAndClosesTheMenuBarWithFourKeysHeld) {
    std::string rows;
    for (int i = 0; i < 4; ++i) { // Q, W, E, R
        rows += std::string(i ? "," : "") + "{'id': " + std::to_string(i + 1) +
                ", 'system': true, 'keyId': " + std::to_string(-5 - i) +
                ", 'pcInput': " + std::to_string(32 + "QWER"[i]) + "}";
    }
    FlowGame game("", ", 'inputMapping': {'operationKeyList': [], 'inputMappingList': [" + rows + "]}");
    Scene* scene = Director::getInstance()->getRunningScene();
    const auto childrenBefore = scene->getChildrenCount();
    KeyReplay keys({{'Q', 0, 40}, {'W', 0, 40}, {'E', 0, 40}, {'R', 5, 5}, {'R', 15, 5}});
    keys.turns(5);
    EXPECT_EQ(scene->getChildrenCount(), childrenBefore);
    keys.turns(5);
    EXPECT_TRUE(OverlayGame::find("##MainMenuBar"));
    keys.turns(10);
    EXPECT_EQ(scene->getChildrenCount(), childrenBefore) << "nothing of the overlay is left";
}

TEST(DebugFont, bearsADamagedFile) {
    const std::string whole =
        FileUtils::getInstance()->getStringFromFile("/usr/share/fonts/truetype/liberation/LiberationMono-Regular.ttf");
    ASSERT_FALSE(whole.empty());
    for (const size_t length : {whole.size(), whole.size() / 2, size_t(100)}) {
        HeadlessGame application;
        const TestFolder folder;
        CCIMGUI::getInstance();
        norv::loadDebugFont(folder.write("font.ttf", whole.substr(0, length)));
        const ImFontAtlas* fonts = ImGui::GetIO().Fonts;
        EXPECT_TRUE(fonts->IsBuilt() && fonts->Fonts[0]->FindGlyphNoFallback('A')) << length;
        const ImWchar cyrillic = 0x0416;
        EXPECT_EQ(fonts->Fonts[0]->FindGlyphNoFallback(cyrillic) != nullptr, length == whole.size());
        GameManager::purge();
    }
}

// Few games contain the font of the menus.
TEST(DebugFont, comesFromTheSystemWhereTheGameHasNone) {
    HeadlessGame application;
    CCIMGUI::getInstance();
    norv::loadDebugFont("fonts/mplus-1m-regular.ttf");
    const ImWchar hiragana = 0x3042;
    EXPECT_TRUE(ImGui::GetIO().Fonts->Fonts[0]->FindGlyphNoFallback(hiragana));
}

TEST(Primitives, endWithTheirTimeOrWhenTheyAreReleased) {
    HeadlessGame application;
    Node* scene = application.showScene();
    PrimitiveManager* shapes = PrimitiveManager::getInstance();
    const auto* square = norv::PolygonShape::createRectangle(Rect(0, 0, 10, 10), 0);
    PrimitiveNode* timed = shapes->createPolygon(square, Color4F::WHITE, Color4F::WHITE);
    PrimitiveManager::setTimer(timed, 2);
    scene->addChild(timed);
    const RefPtr<PrimitiveNode> held = shapes->createPlate(0, 0, 10, 10, Color4F::BLACK);
    application.turns(1); // releases the primitives that the test doesn't hold
    for (int i = 0; i < 119; ++i) shapes->update(1 / 60.0f);
    EXPECT_EQ(shapes->getPrimList()->count(), 2);
    shapes->update(1 / 60.0f);
    EXPECT_EQ(shapes->getPrimList()->count(), 1);
    scene->addChild(held);
    shapes->clear();
    EXPECT_EQ(held->getParent(), nullptr);
    PrimitiveManager::purge();
}

} // namespace
