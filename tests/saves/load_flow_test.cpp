#include "flow/FlowGame.h"
#include "input/Controls.h"
#include "KeyReplay.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/display/EffectManager.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Camera.h"
#include "Loading.h"
#include "platform/Platform.h"
#include "sample/Playthrough.h"
#include "sample/SavedAgain.h"

using namespace norv::data;
using norv::Object;

TEST(Load, restoresWhatItsBitsSay) {
    const struct {
        int bits;
        int coins;
        float playerX, walkerX;
        bool isNewScene;
    } cases[] = {{GameManager::loadVariables, 5, 9, 9, false},
                 {GameManager::loadScene, 8, 222, 100, true},
                 {GameManager::loadObjects, 8, 222, 333, false},
                 {15, 5, 222, 333, true}};
    const TestFolder folder;
    SavingGame game(folder,
                    gameWith({object("'gravity': 0"), object("'group': 1, 'gravity': 0")},
                             {sceneWith({placed(1, 40, 100), placed(2, 100, 100)}), sceneWith({placed(2, 77, 88)})}));
    game.setVariable(60, 5);
    at(1)->setPosition(222, 111);
    at(2)->setPosition(333, 111);
    ASSERT_TRUE(game.manager()->saveData());
    game.setVariable(ProjectVariableInstance1, 1);
    for (const auto& [bits, coins, playerX, walkerX, isNewScene] : cases) {
        game.setVariable(60, 8);
        for (const int id : {1, 2}) at(id)->setPosition(9, 9);
        const cocos2d::RefPtr<norv::Scene> before = game.manager()->getCurrentScene();
        game.manager()->setLoadBit(bits);
        load(game);
        EXPECT_EQ(game.variable(60), coins) << bits;
        EXPECT_EQ(game.variable(ProjectVariableInstance1), 1) << "the player is still there";
        EXPECT_EQ(at(1)->getPosition().x, playerX) << bits;
        EXPECT_EQ(at(2)->getPosition().x, walkerX) << bits;
        EXPECT_EQ(game.manager()->getCurrentScene() != before, isNewScene) << bits;
        EXPECT_EQ(game.manager()->getLoadBit(), 15);
    }
    constexpr int emptySlot = 99;
    game.manager()->setLoadBit(GameManager::loadVariables);
    load(game, emptySlot);
    EXPECT_EQ(game.manager()->getLoadBit(), 15);
    game.setVariable(ProjectVariableFileSlot, 1);
    // The objects belong to another scene, which is entered first. A clock of the whole game runs on.
    game.manager()->startScene(2);
    game.turns(3);
    PlayVariableData* clock = game.manager()->getPlayData()->getCommonVariableData(61);
    game.manager()->getCurrentScene()->startVariableTimer(clock, true, 0, nullptr);
    game.manager()->setLoadBit(GameManager::loadObjects);
    load(game);
    EXPECT_EQ(Playthrough::sceneId(), 1);
    EXPECT_EQ(at(2)->getPosition().x, 333);
    const double then = clock->getValue();
    game.turns(60);
    EXPECT_NEAR(clock->getValue() - then, 1, 0.001);
}

// "Save, wait, load": an object that is already in its saved action goes on behind the load.
TEST(Load, ofObjectsAloneLeavesThemInTheirActions) {
    const std::string loadObjects = command(55, "loadFile", "'objectsStatesInSceneAtTimeOfSave': true");
    const std::string pay = change("'variableId': 60, 'variableAssignOperator': 1, 'assignValue': 1");
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'group': 1, 'gravity': 0, 'actionList': " +
                            listed({action(commands({wait(50), turnOn(ProjectSwitchSaveFile), wait(100), loadObjects,
                                                     wait(5), pay, turnOn(ProjectSwitchSaveFile)}))})),
                     object("'group': 0, 'gravity': 0, 'horizontalMove': 1")},
                    {placed(1, 100, 200), placed(2, 300, 200)}, "",
                    "'animationList': " + listed({boxAnimation(), endlessEffect}));
    at(2)->getObjectMovement()->setDirection({1, 0});
    game.turns(20);
    run(at(1), command(28, "effectShow", "'effectId': 2, 'durationUnlimited': true"));
    run(at(1), command(58, "resourceSetChange", "'objectId': -2, 'resourceSetId': 3"));
    game.turns(40);
    EXPECT_EQ(EffectManager::getInstance()->getEffectList()->count(), 0) << "it has come since";
    EXPECT_EQ(at(1)->getPlayer()->getResourceSetId(), -1);
    EXPECT_EQ(game.variable(60), 1);
    EXPECT_NEAR(at(2)->getPosition().x, 340, 4) << "the walker has gone 20 steps twice";
}

// Objects that rest in a save rest after the load, too, whatever has been begun since. One has gone on to another
// action, the other one is in its first one again. The player's object is followed by the view.
TEST(Load, endsWhatHasBegunSinceTheSave) {
    const std::string ride = command(4, "objectMove",
                                     "'moveType': 0, 'angle': 90, 'moveDistance': 200, 'useObjectParameter': false, "
                                     "'targettingType': 1, 'targetObjectId': -2, 'targetQualifierId': -1, "
                                     "'dispWhileMoving': false, 'moveDuration300': 600");
    const std::string patrol =
        command(0, "templateMove", "'moveType': 0, 'horizontalMoveStartRight': true, 'horizontalMoveDuration300': 300");
    const std::string still = "'gravity': 0, 'horizontalMove': 2, 'takeoverStatesAtSceneEnd': true, 'actionList': " +
                              listed({action(), action()});
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'operatable': true, " + still), object("'group': 1, 'disappearWhenHp0': true, " +
                                                                    atItsEnd({wait(100), command(10)}) + ", " + still)},
                    {placed(1, 100, 200), placed(2, 300, 200)});
    ASSERT_TRUE(game.manager()->saveData());
    for (const std::string& move : {ride, patrol}) {
        for (const int bits : {GameManager::loadObjects + 0, 15}) {
            for (const int id : {1, 2}) run(at(id), move);
            game.turns(10);
            at(1)->playAction(2, -1, -1);
            game.turns(10);
            ASSERT_GT(at(1)->getPosition().x, 110);
            ASSERT_GT(at(2)->getPosition().x, 310);
            game.manager()->setLoadBit(bits);
            load(game);
            game.turns(20);
            EXPECT_EQ(at(1)->getPosition().x, 100) << move << bits;
            EXPECT_EQ(at(2)->getPosition().x, 300) << move << bits;
            for (const int id : {1, 2}) EXPECT_TRUE(at(id)->isVisible()) << id << move << bits;
            EXPECT_EQ(game.manager()->getCurrentScene()->getCamera()->getTargetObject(), at(1)) << bits;
        }
    }
    at(2)->getPlayObjectData()->addHp(-100);
    game.turns(5);
    ASSERT_TRUE(at(2));
    game.manager()->setLoadBit(GameManager::loadObjects);
    load(game);
    game.turns(40);
    EXPECT_TRUE(at(2)) << "it was dying";
}

// The saved action begins anew with the load, and so asks for it again.
TEST(Load, isNotRepeatedByAnObjectThatWasSavedInTheActionThatLoads) {
    const std::string bySwitch = turnOn(ProjectSwitchLoadFile);
    const std::string byCommand =
        command(55, "loadFile", "'sceneAtTimeOfSave': true, 'objectsStatesInSceneAtTimeOfSave': true");
    for (const std::string& loading : {bySwitch, byCommand}) {
        const TestFolder folder;
        SavingGame game(folder,
                        {object("'gravity': 0, 'actionList': " + listed({action(), action(commands({loading}))}))},
                        {placed(1, 100, 200)});
        at(1)->playAction(2, -1, -1); // there is no save yet
        game.turns(2);
        ASSERT_TRUE(game.manager()->saveData());
        load(game);
        game.turns(60);
        EXPECT_GT(game.manager()->getCurrentScene()->getElapsedTime(), 0.9f) << loading;
        EXPECT_EQ(game.manager()->getLoadBit(), 15) << loading;
    }
}

// A script runs between two frames, also while the scene waits. After the end no scene takes its requests.
TEST(Save, isMadeBeforeTheEndThatAScriptAsksForWithIt) {
    for (const int wait300 : {0, 100, -1}) {
        const TestFolder folder;
        SavingGame game(folder, {object("'gravity': 0")}, {placed(1, 100, 200)});
        game.manager()->getCurrentScene()->setWaitDuration300(wait300);
        game.request({ProjectSwitchSaveFile, ProjectSwitchQuitGame});
        EXPECT_TRUE(cocos2d::Director::getInstance()->isEnding());
        EXPECT_TRUE(game.manager()->isExistsSaveData()) << wait300;
    }
}

// The saved action begins anew, and would quit once more.
TEST(Load, goesOnWithAGameThatWasLeftBySaveAndQuit) {
    const std::string leave = commands({turnOn(ProjectSwitchSaveFile), turnOn(ProjectSwitchQuitGame)});
    const TestFolder folder;
    SavingGame game(folder, {object("'gravity': 0, 'actionList': " + listed({action(), action(leave)}))},
                    {placed(1, 100, 200)});
    at(1)->playAction(2, -1, -1);
    ASSERT_TRUE(game.manager()->saveData());
    at(1)->playAction(1, -1, -1);
    load(game);
    EXPECT_EQ(at(1)->getCurrentObjectAction()->getId(), 2);
    EXPECT_FALSE(game.isOn(ProjectSwitchQuitGame));
}

// An object that has saved and ended its scene ends it again after the load. If the object is gone, the load does.
// Otherwise the player would be caught there. A scene that is loaded alone lacks only players: all others begin anew.
TEST(Load, endsASceneThatWasAboutToEnd) {
    const std::string save = turnOn(ProjectSwitchSaveFile), endScene = command(35), destroy = command(10);
    const struct {
        int group;
        std::string program;
        int bits;
        bool beginsAnew;
    } cases[] = {{1, commands({wait(100), save, endScene}), GameManager::loadEverything, true},
                 {1, commands({wait(100), save, endScene, destroy}), GameManager::loadEverything, false},
                 {1, commands({wait(100), save, endScene, destroy}), GameManager::loadScene, true},
                 {0, commands({wait(100), save, endScene, destroy}), GameManager::loadScene, false}};
    for (const auto& [group, program, bits, beginsAnew] : cases) {
        const std::string members =
            "'group': " + std::to_string(group) + ", 'gravity': 0, 'actionList': " + listed({action(program)});
        FlowGame game(link(2, 1, 2, "'sceneTerminated': true"),
                      ", 'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) +
                          ", 'objectList': " + listed({object(members)}),
                      ", 'scenePartList': " + listed({placed(1, 100, 200)}));
        game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 60);
        ASSERT_EQ(game.getSceneId(), 2);
        game.manager()->setLoadBit(bits);
        game.commonSwitch(ProjectSwitchLoadFile)->setValue(true);
        game.turnsUntil([&] { return game.getSceneId() == 1; }, 200);
        EXPECT_EQ(game.getSceneId(), 1);
        EXPECT_EQ(game.turnsUntil([&] { return game.getSceneId() == 2; }, 200) > 15, beginsAnew) << members << bits;
        EXPECT_EQ(game.getSceneId(), 2) << members << bits;
    }
}

// A title loads a game and ends like this.
TEST(Load, isNotEndedByTheSceneThatAskedForIt) {
    FlowGame game(link(2, 1, 2, "'sceneTerminated': true"));
    game.commonSwitch(ProjectSwitchSaveFile)->setValue(true);
    game.turns(1);
    game.commonSwitch(ProjectSwitchLoadFile)->setValue(true);
    game.manager()->setNeedTerminateScene(true);
    game.turns(1);
    EXPECT_TRUE(game.isChanging());
    game.turnsUntil([&] { return !game.isChanging(); }, 200);
    game.turns(10);
    EXPECT_EQ(game.getSceneId(), 1);
}

TEST(Load, showsEachEffectAndEndsInTheSavedScene) {
    const TestFolder folder;
    SavingGame game(folder, {object("'gravity': 0")}, {placed(1, 40, 100)});
    at(1)->setPosition(222, 111);
    ASSERT_TRUE(game.manager()->saveData());
    const auto* canvas = static_cast<const GameScene*>(game.manager()->getCurrentLayer());
    for (const int effect : {-1, 0, 1, 2, 3, 4, 5, 77}) {
        at(1)->setPosition(5, 5);
        game.manager()->setLoadEffectType(effect);
        game.manager()->setLoadEffectDuration300(100);
        game.request({ProjectSwitchLoadFile});
        int turns = 0;
        while (canvas->getSceneChangeState() == GameScene::loadingData && turns < 100) ++turns, game.turns(1);
        const bool isSeen = effect >= 0 && effect <= 5;
        EXPECT_NEAR(turns, isSeen ? 24 : 4, 4) << effect;
        EXPECT_EQ(at(1)->getPosition(), cocos2d::Vec2(222, 111)) << effect;
        EXPECT_FALSE(game.manager()->isSceneChanging()) << effect;
    }
}

TEST(Load, keepsKeysThatArePressedWhileTheSavedGameFadesIn) {
    const int jump = 1;
    const TestFolder folder;
    SavingGame game(folder, {object("'gravity': 0")}, {placed(1, 40, 100)}, "",
                    "'inputMapping': " + mappingOf({bound(jump, 0)}));
    ASSERT_TRUE(game.manager()->saveData());
    game.manager()->setLoadEffectType(0);
    game.manager()->setLoadEffectDuration300(120);
    game.manager()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
    KeyReplay replay({{'W', 18, 2}});
    replay.turns(18);
    EXPECT_TRUE(game.manager()->isSceneChanging());
    int presses = 0;
    for (int i = 0; i < 20; ++i) {
        replay.turns(1);
        presses += InputManager::getInstance()->isTriggered(jump, 0, 1, 1, 1);
    }
    EXPECT_EQ(presses, 1);
}

TEST(Load, goesOnWithTheSameKeysInTheSampleGame) {
    constexpr int moments = 20, framesBetween = 200, framesAfter = 30;
    constexpr int firstSlot = 100; // the recording saves by itself, too
    const TestFolder folder;
    const std::string gameFile = SOURCE_FOLDER "sample/Resources/data/project.json";
    const auto setSlot = [](int slot) {
        GameManager::getInstance()->getPlayData()->getCommonVariableData(ProjectVariableFileSlot)->setValue(slot);
    };
    struct Frame {
        std::vector<int> keys;
        std::map<int, cocos2d::Vec2> places; // of the objects
    };
    const auto getPlaces = [] {
        std::map<int, cocos2d::Vec2> places;
        GameManager::getInstance()->getCurrentScene()->forEachObject(
            norv::Scene::sceneLayers,
            [&places](const Object* object) { places[object->getInstanceId()] = object->getPosition(); });
        return places;
    };
    std::vector<Frame> frames;
    std::vector<size_t> savedFrames;
    {
        PlayedGame game(gameFile);
        ASSERT_TRUE(game.start());
        Playthrough player(SOURCE_FOLDER "tests/sample/won.txt");
        player.play([&] {
            const GameManager* manager = GameManager::getInstance();
            frames.push_back({player.getHeldKeys(), {}});
            if (!manager->getCurrentScene()) return;
            frames.back().places = getPlaces();
            if (manager->isSceneChanging() || frames.size() < framesBetween * (savedFrames.size() + 1)) return;
            setSlot(firstSlot + static_cast<int>(savedFrames.size()));
            savedFrames.push_back(frames.size());
            EXPECT_TRUE(GameManager::getInstance()->saveData());
        });
    }
    ASSERT_GE(savedFrames.size(), moments);
    for (int moment = 0; moment < moments; ++moment) {
        SCOPED_TRACE("moment " + std::to_string(moment));
        PlayedGame game(gameFile);
        ASSERT_TRUE(game.start());
        game.turns(20);
        expectSavedAgain(game, firstSlot + moment);
    }
    for (int moment = 0; moment < moments; ++moment) {
        PlayedGame game(gameFile);
        ASSERT_TRUE(game.start());
        game.turns(20);
        Playthrough player("");
        setSlot(firstSlot + moment);
        GameManager::getInstance()->setLoadEffectType(0); // a moment for the player's keys to find the player again
        GameManager::getInstance()->setLoadEffectDuration300(60);
        GameManager::getInstance()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
        game.turns(1);
        const auto* canvas = static_cast<const GameScene*>(GameManager::getInstance()->getCurrentLayer());
        size_t frame = savedFrames[moment];
        while (canvas->getSceneChangeState() != GameScene::notChanging) {
            const bool isThere = canvas->getScene()->getCreateType() == norv::Scene::createLoaded;
            if (isThere) player.hold(frames[frame].keys); // earlier keys are forgotten
            game.turns(1);
        }
        const int hero = Playthrough::pip()->getInstanceId();
        for (int i = 0; i <= framesAfter; ++i) {
            const std::map<int, cocos2d::Vec2> now = getPlaces();
            for (const auto& [id, place] : frames[frame].places) {
                if (i > 0 && id != hero) continue; // objects that turn after some time begin to count anew
                constexpr double near = 10;        // a lift that was about to set out waits anew
                ASSERT_TRUE(now.contains(id)) << id << " at moment " << moment;
                ASSERT_LT(place.distance(now.at(id)), near) << id << " at moment " << moment << ", frame " << i;
            }
            player.hold(frames[++frame].keys);
            game.turns(1);
        }
    }
}

TEST(Load, leavesTheKeysToAPlayerThatCameThroughAPortal) {
    const TestFolder folder;
    PlayedGame game(SOURCE_FOLDER "sample/Resources/data/project.json");
    ASSERT_TRUE(game.start());
    ASSERT_TRUE(Playthrough(folder.write("start.txt", "scene 1\n30\nspace 3\nscene 2")).play([] {}));
    Playthrough::pip()->setScenePartsId(0); // no placed part of this scene
    Playthrough::pip()->setPortalTouched(); // for the last time
    ASSERT_TRUE(GameManager::getInstance()->saveData());
    GameManager::getInstance()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
    game.turns(10);
    EXPECT_EQ(Playthrough::pip()->getScenePartsId(), 0u);
    EXPECT_EQ(Playthrough::pip()->getControllerId(), 1);
    EXPECT_FALSE(Playthrough::pip()->getPlayObjectData()->isOn(ObjectSwitchPortalTouched));
}

// Cuts and changed bytes all over a small save. DAMAGE_STRIDE=1 in the environment tries all of them, one by one, which
// takes minutes.
TEST(Load, refusesDamagedSavesOrMakesAGameOfThem) {
    const TestFolder folder;
    const std::string gun = "'id': 1, 'name': 'gun', 'bulletObjectId': 2, 'fireBulletCount': 1, 'dispBulletUnlimited': "
                            "true, 'initialBulletLocus': 3, 'nextBulletLocus': 3, 'boomerangTurnDuration300': 150";
    SavingGame game(folder, {object("'fireBulletSettingList': " + listed({gun})), object("'reappearCondition': 3")},
                    {placed(1, 40, 100), placed(2, 40, 100)});
    at(2)->removeSelf(false, false, 0);
    BulletManager::getInstance()->createBullet(at(1), 1, -1);
    game.turns(2);
    ASSERT_TRUE(game.manager()->saveData());
    std::string save;
    for (const char c : readFile(game.slot(1))) {
        if (c != ' ' && c != '\n') save += c;
    }
    cocos2d::setLogReceiver([](const std::string&) {});
    const auto takes = [&](const std::string& text) {
        folder.write("game/save/play_1.json", text);
        game.setVariable(ProjectVariableFileSlot, 1);
        if (!game.manager()->loadData()) return false;
        game.manager()->attachLoadData();
        return true;
    };
    const auto tryLoad = [&](const std::string& damaged, int place) {
        const GameState before = getState();
        if (!takes(damaged)) return expectSame(getState(), before, place);
        game.turns(2);
        ASSERT_TRUE(game.manager()->saveData()) << place;
        ASSERT_TRUE(takes(save));
    };
    const char* stride = std::getenv("DAMAGE_STRIDE");
    for (size_t place = 0; place < save.size(); place += stride ? std::stoi(stride) : 211) {
        tryLoad(save.substr(0, place), static_cast<int>(place));
        for (const char c : {'9', '-', '"'}) {
            std::string changed = save;
            changed[place] = c;
            tryLoad(changed, static_cast<int>(place));
        }
        if (HasFatalFailure()) break;
    }
    cocos2d::setLogReceiver(nullptr);
}
