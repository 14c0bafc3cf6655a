#include "data/ProjectData.h"
#include "data/TransitionData.h"
#include "debug/DebugManager.h"
#include "debug/OverlayGame.h"
#include "input/Events.h"
#include "KeyReplay.h"
#include "manager/AudioManager.h"
#include "manager/input/InputManager.h"
#include "platform/GLView.h"
#include "render/ImGuiLayer.h"

using namespace cocos2d;

namespace {

TEST(DebugWindows, takeBackChangesThatWereOnlyTriedOut) {
    enum End { cancel, sceneEnd, ok };
    for (const End end : {cancel, sceneEnd, ok}) {
        SCOPED_TRACE(end);
        OverlayGame game(", 'gameInformation': {'mainLanguage': 'en_US', 'language': ['en_US', 'fr_FR']}");
        norv::data::ProjectData* project = game.manager()->getProjectData();
        norv::data::GameInformationData* information = project->getGameInformation();
        auto* view = static_cast<IMGUIGLViewImpl*>(Director::getInstance()->getOpenGLView());
        AudioManager* audio = AudioManager::getInstance();
        project->getSoundSetting()->setInitBgmVolume(80);
        project->getSoundSetting()->setBgmVolume(40);
        information->setMainLanguage(__String::create("fr_FR"));

        game.choose("Settings", "Sound");
        game.press("Sound", "Reset to Default");
        EXPECT_FLOAT_EQ(audio->getBgmVolume(), 0.8f);
        game.choose("Settings", "Game Screen");
        game.press("Game screen settings", "Reset to Default");
        game.press("Game screen settings", "Full screen");
        EXPECT_TRUE(view->isFullScreen());
        EXPECT_STREQ(information->getMainLanguage(), "en_US");

        if (end == sceneEnd) {
            game.manager()->getCurrentScene()->end(false);
            game.turns(2);
        } else {
            game.press("Sound", end == ok ? "OK" : "Cancel");
            game.press("Game screen settings", end == ok ? "OK" : "Cancel");
        }
        EXPECT_FALSE(OverlayGame::find("Sound") || OverlayGame::find("Game screen settings"));
        EXPECT_FLOAT_EQ(audio->getBgmVolume(), end == ok ? 0.8f : 0.4f);
        EXPECT_EQ(view->isFullScreen(), end == ok);
        EXPECT_EQ(project->getScreenSettings(), end == ok);
        EXPECT_STREQ(information->getMainLanguage(), end == ok ? "en_US" : "fr_FR");
        EXPECT_EQ(game.manager()->isExistConfigData(), end == ok);
    }
}

TEST(DebugWindows, keepTheirInputFromTheGame) {
    OverlayGame game;
    const InputDataRaw* raw = InputManager::getInstance()->getInputDataRaw();
    const auto hearsKey = [&] {
        KeyReplay keys({{'A', 0, 3}});
        keys.turns(2);
        const auto& list = raw->getKeyboard()->getPressDataList();
        const bool isHeard = !list.empty();
        keys.turns(3);
        return isHeard;
    };
    const auto hearsClick = [&](ImVec2 place) {
        ImGui::GetIO().MousePos = place;
        game.turns(2);
        EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
        dispatcher->dispatch(EventMouse{EventMouse::Type::Down, 0, place.x, place.y});
        game.turns(1);
        const bool isHeard = raw->getMouse()->isPressOr();
        dispatcher->dispatch(EventMouse{EventMouse::Type::Up, 0, place.x, place.y});
        game.turns(1);
        return isHeard;
    };
    EXPECT_TRUE(hearsKey());
    EXPECT_TRUE(hearsClick({300, 300}));
    EXPECT_FALSE(hearsClick({300, 5})); // on the menu bar
    game.press("##MainMenuBar", "##menubar", "Settings");
    EXPECT_FALSE(hearsKey());
    ImGui::ForcedClosePopup();
    game.turns(2);
    EXPECT_TRUE(hearsKey());
}

// The music may be fading out for a scene change while its volume is set.
TEST(DebugWindows, setTheVolumeOfTheMusicThatComesAfterAFade) {
    for (const char* end : {"OK", "Cancel"}) {
        SCOPED_TRACE(end);
        OverlayGame game;
        norv::data::SoundSettingData* setting = game.manager()->getProjectData()->getSoundSetting();
        setting->setInitBgmVolume(80);
        setting->setBgmVolume(40);
        game.choose("Settings", "Sound");
        game.press("Sound", "Reset to Default");
        game.manager()->calcMoveBgmEffect(1, norv::data::StopBgm, true, {}, false);
        game.turns(5);
        game.press("Sound", end);
        game.turns(60);
        EXPECT_FALSE(game.manager()->getIsBgmFadeOut());
        EXPECT_FLOAT_EQ(AudioManager::getInstance()->getBgmVolume(), end == std::string("OK") ? 0.8f : 0.4f);
    }
}

TEST(DebugWindows, ofPlayersFitIntoASmallGame) {
    OverlayGame game(", 'screenWidth': 320, 'screenHeight': 240");
    const struct {
        const char* item;
        const char* title;
    } windows[] = {
        {"Sound", "Sound"}, {"Game Screen", "Game screen settings"}, {"Operation settings", "Operation settings"}};
    for (const auto& [item, title] : windows) {
        game.choose("Settings", item);
        const ImGuiWindow* window = OverlayGame::find(title);
        ASSERT_TRUE(window) << title;
        const ImVec2 end(window->Pos.x + window->Size.x, window->Pos.y + window->Size.y);
        EXPECT_TRUE(window->Pos.x >= 0 && window->Pos.y > 0 && end.x <= 320 && end.y <= 240) << title;
        EXPECT_LE(window->ContentSize.x, window->WorkRect.GetWidth()) << title << ": a button lies outside";
    }
}

// Players can also switch to full screen with keys.
TEST(DebugWindows, keepTheFullScreenThatThePlayerSees) {
    OverlayGame game;
    auto* view = static_cast<IMGUIGLViewImpl*>(Director::getInstance()->getOpenGLView());
    norv::DebugManager::changeScreen(true);
    for (const char* end : {"Cancel", "OK"}) {
        game.choose("Settings", "Game Screen");
        game.press("Game screen settings", end);
        EXPECT_TRUE(view->isFullScreen()) << end;
    }
    EXPECT_EQ(game.manager()->getProjectData()->getScreenSettings(), 1);
}

// An input that is pressed for the popup doesn't reach the game. However the popup ends, all inputs reach the game
// again.
TEST(DebugWindows, giveTheInputBackWhenAKeyWasAskedFor) {
    constexpr int before = 60, keyA = 125, keyboard = -1;
    const char* mappings = ", 'inputMapping': {'operationKeyList': [{'id': 1, 'name': 'Jump'}],"
                           "'inputMappingList': [{'id': 1, 'system': false, 'keyId': 1, 'pcInput': 0}]}";
    const struct {
        const char* end;
        const char* source;
        bool pressesKey;
        int bound;
    } cases[] = {{"OK", "Key input", true, keyA},
                 {"OK", "Key input", false, before},
                 {"OK", "None", true, -1},
                 {"Cancel", "Key input", true, before},
                 {"scene's end", "Key input", true, before}};
    for (const auto& [end, source, pressesKey, bound] : cases) {
        SCOPED_TRACE(std::string(end) + " with " + source + (pressesKey ? ", pressed" : ""));
        OverlayGame game(mappings);
        norv::data::InputMapping* jump = game.manager()->getProjectData()->getInputMapping()->getInputMapping(1);
        ASSERT_TRUE(jump);
        jump->setPcInput(before);
        game.choose("Settings", "Operation settings");
        game.press("Operation settings", "##device");
        game.press("##Combo_00", keyboard, "Keyboard/mouse");
        game.press("Operation settings/##mappings", 1, "###input");
        EXPECT_TRUE(InputManager::getInstance()->getIgnoreInput());
        game.press("Keyboard & Mouse", source);
        if (pressesKey) KeyReplay({{'A', 0, 2}}).turns(4);

        if (std::string(end) == "scene's end") {
            game.manager()->getCurrentScene()->end(false);
            game.turns(2);
        } else {
            game.press("Keyboard & Mouse", end);
        }
        EXPECT_FALSE(InputManager::getInstance()->getIgnoreInput());
        EXPECT_FALSE(OverlayGame::find("Keyboard & Mouse"));
        EXPECT_EQ(jump->getPcInput(), bound);
        norv::DebugManager::closeAllWindows(); // as at the end of a scene
        EXPECT_EQ(jump->getPcInput(), bound) << "in the next scene";
    }
}

TEST(DebugWindows, holdTheGameAndLetItGoOnByOneFrame) {
    FlowGame game("");
    const auto countFrames = [&](int turns) {
        const float before = game.manager()->getCurrentScene()->getElapsedTime();
        game.turns(turns);
        return std::lround((game.manager()->getCurrentScene()->getElapsedTime() - before) * 60);
    };
    EXPECT_EQ(countFrames(5), 5);
    game.manager()->setPlayState(GameManager::paused);
    EXPECT_EQ(countFrames(5), 0);
    game.manager()->setPlayState(GameManager::stepping);
    EXPECT_EQ(countFrames(5), 1);
    game.manager()->setPlayState(GameManager::playing);
}

} // namespace
