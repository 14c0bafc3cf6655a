#include "data/ProjectData.h"
#include "data/TransitionData.h"
#include "FlowGame.h"
#include "Sounds.h"

namespace {

std::string effects(int first, int firstDuration300, int second, int secondDuration300) {
    return "'preMoveEffect': " + std::to_string(first) + ", 'preMoveDuration300': " + std::to_string(firstDuration300) +
           ", 'postMoveEffect': " + std::to_string(second) +
           ", 'postMoveDuration300': " + std::to_string(secondDuration300);
}

std::string change(const std::string& members) {
    return "'postMoveChangeSwitchVariable': true, 'postMoveSwitchVariableAssignList': [" + changeRecord(members) + "]";
}
const std::string turnOn = change("'swtch': true, 'switchId': 101");
const std::string soon = "'timeElapsed': true, 'timeElapsed300': 50, ";
const std::string music = sounds("bgmList", {6, 7, 8}, "sound.ogg");

} // namespace

TEST(SceneChange, endsAfterTheTimeOfItsEffect) {
    for (int effect = -1; effect <= 12; ++effect) {
        FlowGame game(link(2, 1, 2, soon + effects(effect, 50, effect, 100)));
        game.turnsUntil([&] { return game.isChanging(); }, 20);
        const int leaving = game.turnsUntil([&] { return game.getSceneId() == 2; }, 100);
        const int entering = game.turnsUntil([&] { return !game.isChanging(); }, 100);
        const bool scrolls = effect >= 7 && effect <= 10; // both scenes move at once, for the time of the first half
        EXPECT_NEAR(leaving, scrolls ? 0 : 10, 2) << "effect " << effect;
        EXPECT_NEAR(entering, scrolls ? 10 : 20, 2) << "effect " << effect;
        EXPECT_FALSE(game.manager()->isSceneChanging()) << "effect " << effect;
    }
}

TEST(SceneChange, changesSwitchesAfterTheMoveAndStartsTheMusicOfTheNewScene) {
    FlowGame game(link(2, 1, 2, soon + turnOn + ", 'postMoveBgmChangeType': 2"),
                  ", 'switchList': [{'id': 101, 'name': '', 'initialValue': false}]," + music, ", 'bgmId': 7");
    AudioManager::getInstance()->playBgm(6, true);
    game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 20);
    game.turns(2);
    EXPECT_TRUE(game.commonSwitch(101)->getValue());
    EXPECT_EQ(heardMusic(), std::vector<int>{7});
}

// A referee that still saw the old score would end the next round at once.
TEST(SceneChange, makesItsChangesBeforeTheObjectsOfTheNewSceneLook) {
    const std::string look = "{'id': 1, 'commandType': 31, 'switchVariableChange': {'variableId': 102,"
                             "'variableAssignValueType': 1, 'assignVariableId': 101}}";
    const struct {
        std::string made;
        int seen;
    } cases[] = {{"'variableId': 101, 'assignValue': 5", 5},
                 {"'swtch': true, 'switchId': 1", 5},  // resets all
                 {"'swtch': true, 'switchId': 7", 9}}; // loads a game when the scene has faded in
    for (const auto& [made, seen] : cases) {
        FlowGame game(link(2, 1, 2, soon + change(made) + ", " + effects(1, 50, 1, 100)),
                      ", 'variableList': [{'id': 101, 'name': '', 'initialValue': 5}, {'id': 102, 'name': ''}],"
                      "'objectGroup': ['player'], 'objectList': [{'id': 1, 'initialActionId': 1, 'appearCondition': 1,"
                      "'actionList': [{'id': 1, 'objCommandList': [" +
                          look + "]}]}]",
                      ", 'scenePartList': [{'id': 1, 'partType': 0, 'layerIndex': 0, 'visible': true, 'objectId': 1,"
                      "'initialActionId': -1}]");
        const norv::data::PlayData* play = game.manager()->getPlayData();
        play->getCommonVariableData(101)->setValue(9);
        game.turnsUntil([&] { return game.getSceneId() == 2; }, 40);
        EXPECT_TRUE(game.isChanging()) << made;
        EXPECT_EQ(play->getCommonVariableData(102)->getValue(), seen) << made;
    }
}

TEST(SceneChange, intoTheFirstSceneIsTheSameAfterAReset) {
    const TestFolder folder;
    PlayedGame game(folder.write(
        "game/data/project.json",
        projectDocument("'switchList': [{'id': 101, 'name': '', 'initialValue': false}], 'transitionFlow': {"
                        "'flowScreenList': [{'id': 0, 'scene': true, 'sceneMenuId': -1},"
                        "{'id': 1, 'scene': true, 'sceneMenuId': 1}], 'flowLinkList': [" +
                        link(1, 0, 1, turnOn) + "]}")));
    ASSERT_TRUE(game.start());
    game.turns(10);
    norv::data::PlaySwitchData* data = GameManager::getInstance()->getPlayData()->getCommonSwitchData(101);
    EXPECT_TRUE(data->getValue());
    data->setValue(false);
    GameManager::getInstance()->restartScene();
    game.turns(2);
    EXPECT_TRUE(data->getValue());
}

// Each fade lasts a second; the second begins in the middle of the first.
TEST(SceneMusic, isHeardInFullWhenItBeginsWhileTheOldFadesAway) {
    FlowGame game("", "," + music);
    AudioManager* audio = AudioManager::getInstance();
    const auto fadeOut = [&] { game.manager()->calcMoveBgmEffect(1, norv::data::StopBgm, true, {}, false); };
    const cocos2d::RefPtr<AudioManager::AudioInfo> old = audio->playBgm(6, true);
    fadeOut();
    game.turns(30);
    EXPECT_NEAR(old->getVolume()->getValue(), 0.5f, 0.02f);
    fadeOut();
    const cocos2d::RefPtr<AudioManager::AudioInfo> next = audio->playBgm(7, true);
    game.turns(40);
    EXPECT_TRUE(game.manager()->getIsBgmFadeOut());
    EXPECT_EQ(heardMusic(), std::vector<int>{7});
    game.turns(30);
    EXPECT_FALSE(game.manager()->getIsBgmFadeOut());
    EXPECT_EQ(heardMusic(), std::vector<int>{7});
    EXPECT_EQ(next->getVolume()->getValue(), 1);
}

// Each change ends two frames before the music begins, or long before the old one has faded away.
TEST(SceneMusic, isSavedAsItWillBeWhenItsChangeIsOver) {
    const std::string ownMusic = "'postMoveBgmChangeType': 2, 'postMoveBgmChangeTiming': 1";
    const struct {
        const char* name;
        std::string change;
        const char* scene;
        std::vector<int> saved;
    } cases[] = {
        {"the next scene's own", ownMusic, ", 'bgmId': 7", {7}},
        {"into a silent scene", ownMusic, ", 'bgmId': -1", {}},
        {"fading away", "'preMoveBgmChangeType': 1, 'preMoveBgmFadeout': true, 'preMoveBgmChangeTiming': 1", "", {}},
        {"the same again", "'preMoveBgmChangeType': 2, 'preMoveBgmId': 6, 'preMoveBgmChangeTiming': 1", "", {6}},
        {"replaced by silence",
         "'preMoveBgmChangeType': 2, 'preMoveBgmId': 8, 'preMoveBgmChangeTiming': 1,"
         "'postMoveBgmChangeType': 1, 'postMoveBgmFadeout': true",
         "",
         {}},
        {"replaced twice",
         "'preMoveBgmChangeType': 2, 'preMoveBgmId': 8, 'preMoveBgmChangeTiming': 1," + ownMusic,
         ", 'bgmId': 7",
         {7}},
    };
    for (const auto& [name, change, scene, saved] : cases) {
        FlowGame game(link(2, 1, 2, soon + effects(0, 100, 0, 0) + ", " + change), "," + music, scene);
        AudioManager::getInstance()->playBgm(6, true);
        game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 60);
        std::vector<int> ids;
        for (const GameManager::BgmInfo& bgm : game.manager()->getPlayingBgm()) ids.push_back(bgm.bgmId);
        EXPECT_EQ(ids, saved) << name;
        game.turns(40);
        EXPECT_EQ(heardMusic(), saved) << name;
    }
}

// A character whose tune has interrupted the music goes with its scene.
TEST(SceneMusic, thatWasInterruptedGoesOnOnlyIfItStays) {
    for (const bool stays : {false, true}) {
        FlowGame game(link(2, 1, 2, soon + (stays ? "" : "'postMoveBgmChangeType': 2, ") + effects(0, 50, 0, 50)),
                      "," + music, ", 'bgmId': 7");
        AudioManager* audio = AudioManager::getInstance();
        audio->playBgm(6, true);
        audio->pauseBgm(6);
        game.manager()->getCurrentScene()->setOnExitTransitionDidStartCallback(
            [&] { game.manager()->resumeBgm(audio->getBgmIdList()); });
        std::vector<int> heard;
        for (int i = 0; i < 50; ++i) {
            game.turns(1);
            for (const int id : heardMusic()) {
                if (heard.empty() || heard.back() != id) heard.push_back(id);
            }
        }
        EXPECT_EQ(heard, std::vector<int>{stays ? 6 : 7});
    }
}

TEST(SceneMusic, ofALoadedGameIsForgottenWithAReset) {
    FlowGame game("", "," + music, ", 'bgmId': 7");
    game.manager()->getLoadedBgm() = {{6, true, 0, 0, 0}};
    game.manager()->restartScene();
    game.turns(5);
    for (const GameManager::BgmInfo& bgm : game.manager()->getPlayingBgm()) EXPECT_EQ(bgm.bgmId, 7);
}

// The old music fades for a second from the end of the first half on; the new one is due after 0.2 s.
TEST(SceneMusic, beginsWhenTheOldScenesMusicHasFadedAway) {
    FlowGame game(link(2, 1, 2, soon + effects(0, 300, 0, 60) + R"(, 'preMoveBgmChangeType': 1,
                       'preMoveBgmFadeout': true, 'preMoveBgmChangeTiming': 1, 'postMoveBgmChangeType': 2)"),
                  "," + music, ", 'bgmId': 7");
    game.turnsUntil([&] { return game.manager()->getIsBgmFadeOut(); }, 100);
    game.turns(70);
    EXPECT_FALSE(game.manager()->getIsBgmFadeOut());
    EXPECT_EQ(heardMusic(), std::vector<int>{7});
}

// Leaving a scene with "the scene's own music" stops nothing yet.
TEST(SceneMusic, thatPlaysOnInTheNextSceneIsSaved) {
    FlowGame game(link(2, 1, 2, soon + "'preMoveBgmChangeType': 2"), "," + music, ", 'bgmId': 7");
    AudioManager::getInstance()->playBgm(6, true);
    game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 20);
    EXPECT_EQ(heardMusic(), std::vector<int>{6});
    const std::vector<GameManager::BgmInfo> saved = game.manager()->getPlayingBgm();
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(saved[0].bgmId, 6);
}

TEST(SceneMusic, isTheScenesOwnUnlessItKeepsTheMusicThatPlays) {
    const struct {
        const char* name;
        const char* scene;
        int asked;
        std::vector<int> playing;
    } cases[] = {
        {"of the scene", ", 'bgmId': 7", -1, {7}}, {"keeps the music", ", 'bgmId': 7, 'playBgmType': 2", -1, {6}},
        {"silent scene", ", 'bgmId': -1", -1, {}}, {"another one", ", 'bgmId': -1", 8, {8}},
        {"one that doesn't exist", "", 9, {6}},
    };
    for (const auto& [name, scene, asked, playing] : cases) {
        FlowGame game("", "," + music, scene);
        AudioManager::getInstance()->playBgm(6, true);
        game.manager()->calcMoveBgmEffect(0, norv::data::PlayBgm, false, {{asked, true, 0, 0, 0}}, false);
        game.turns(3);
        EXPECT_EQ(heardMusic(), playing) << name;
        EXPECT_TRUE(game.manager()->getRegisteringBgm().empty()) << name;
    }
}
