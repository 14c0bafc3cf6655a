#include "audio/AudioEngine.h"
#include "base/Scheduler.h"
#include "data/PlayData.h"
#include "data/PlayObjectData.h"
#include "data/PlaySwitchData.h"
#include "data/PlayVariableData.h"
#include "input/Controller.h"
#include "Lib/action/ObjectAction.h"
#include "manager/AudioManager.h"
#include "manager/ThreadManager.h"
#include "sample/Playthrough.h"

#include <filesystem>
#include <string_view>

using namespace norv::data;

namespace {

constexpr int titleScene = 1, meadow = 2, lastScene = 4, lostScene = 5;
constexpr int sparks = 101; // a common variable

const std::string gameFile = SOURCE_FOLDER "sample/Resources/data/project.json";
const std::string recordings = SOURCE_FOLDER "tests/sample/";

// One number for all that a game consists of: where its objects are and all switches and variables.
class Checksum {
public:
    Checksum() {
        const PlayData* play = GameManager::getInstance()->getPlayData();
        add(play->getCommonSwitchList(), play->getCommonVariableList());
        const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
        if (!scene) return;
        scene->forEachObject(norv::Scene::allLayers, [this](const norv::Object* object) {
            add(object->getPosition());
            add(object->getInstanceId());
            add(object->getPlayObjectData()->getSwitchList(), object->getPlayObjectData()->getVariableList());
        });
    }
    size_t get() const { return mSum; }

private:
    template<class T>
    void add(const T& value) {
        const std::string_view bytes(reinterpret_cast<const char*>(&value), sizeof value);
        mSum = mSum * 31 + std::hash<std::string_view>()(bytes);
    }
    void add(const cocos2d::__Dictionary* switches, const cocos2d::__Dictionary* variables) {
        for (const PlaySwitchData* data : cocos2d::walk<PlaySwitchData>(switches)) add(data->getValue());
        for (const PlayVariableData* data : cocos2d::walk<PlayVariableData>(variables)) add(data->getValue());
    }

    size_t mSum = 0;
};

class SampleGame : public testing::Test {
protected:
    void start(int threads = 1) {
        mGame = nullptr; // ends before the next one begins
        std::filesystem::remove(findSave());
        mGame = std::make_unique<PlayedGame>(gameFile);
        ASSERT_TRUE(mGame->start());
        usedThreadCount = threads;
    }
    // The checksums of all frames.
    std::vector<size_t> play(const std::string& recording) {
        std::vector<size_t> sums;
        Playthrough(recordings + recording).play([&] { sums.push_back(Checksum().get()); });
        return sums;
    }
    static double common(int variable) {
        return GameManager::getInstance()->getPlayData()->getCommonVariableData(variable)->getValue();
    }
    std::filesystem::path findSave() const {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(mFolder.path)) {
            if (entry.path().filename() == "play_1.json") return entry.path();
        }
        return {};
    }

    const TestFolder mFolder;
    std::unique_ptr<PlayedGame> mGame;
};

} // namespace

TEST_F(SampleGame, isWonInTheSameWayEachTimeAndWithAnyNumberOfThreads) {
    start();
    EXPECT_EQ(findSave(), "");
    const std::vector<size_t> expected = play("won.txt");
    EXPECT_EQ(Playthrough::sceneId(), lastScene);
    EXPECT_GE(common(sparks), 10);
    EXPECT_NE(findSave(), "") << "a key has saved the game";

    for (const int threads : {1, 2, 8}) {
        start(threads);
        const std::vector<size_t> sums = play("won.txt");
        const auto [first, second] = std::mismatch(expected.begin(), expected.end(), sums.begin(), sums.end());
        EXPECT_EQ(sums, expected) << threads << " threads, from frame " << first - expected.begin() << " on";
    }
}

TEST_F(SampleGame, isLostWithoutHeartsAndCanBeTriedAgain) {
    start();
    bool wasLost = false;
    Playthrough(recordings + "lost.txt").play([&] { wasLost = wasLost || Playthrough::sceneId() == lostScene; });
    EXPECT_TRUE(wasLost);
    EXPECT_EQ(Playthrough::sceneId(), meadow);
    ASSERT_NE(Playthrough::pip(), nullptr);
    EXPECT_EQ(Playthrough::pip()->getPlayObjectData()->getHp(), 3);
    EXPECT_EQ(common(sparks), 0) << "the sparks that Pip had found are there again";
}

TEST_F(SampleGame, titleStaysUntilSomebodyLeavesIt) {
    mGame = std::make_unique<PlayedGame>(gameFile);
    cocos2d::WindowInput keys(cocos2d::Director::getInstance()->getEventDispatcher());
    constexpr int turnsOfAQuarterHour = 15 * 60 * 60;
    int turn = 0, scene = 0;
    const auto leave = [&](float) {
        if (++turn != turnsOfAQuarterHour) return;
        scene = Playthrough::sceneId();
        keys.key(GLFW_KEY_ESCAPE, 0, GLFW_PRESS, 0);
    };
    cocos2d::Director::getInstance()->getScheduler()->schedule(leave, this, 0, false, "test");
    EXPECT_EQ(mGame->run(), 0);
    EXPECT_EQ(scene, titleScene);
}

TEST_F(SampleGame, levelsCanBePausedAndLeft) {
    start();
    Playthrough keys;
    keys.press({"scene 1", "30", "space 3", "scene 2", "30", "right 60", "right escape 3"});
    const cocos2d::Vec2 place = Playthrough::pip()->getPosition();
    keys.press({"right 60"});
    EXPECT_EQ(Playthrough::pip()->getPosition(), place);
    keys.press({"space 3", "30"});
    EXPECT_EQ(Playthrough::pip()->getPosition().y, place.y) << "Pip doesn't jump at the key that ends the pause";
    keys.press({"right 60"});
    EXPECT_GT(Playthrough::pip()->getPosition().x, place.x + 60);
    keys.press({"escape 3", "10", "escape 3", "scene 1"});
}

TEST_F(SampleGame, eachSceneIsHeardWithItsOwnMusic) {
    constexpr int titleTune = 1, meadowTune = 2;
    start();
    Playthrough keys;
    const auto loudness = [](int tune) {
        float loudest = 0;
        const auto* instances =
            static_cast<cocos2d::__Dictionary*>(AudioManager::getInstance()->getBgmList()->objectForKey(tune));
        for (const AudioManager::AudioInfo* info : cocos2d::walk<AudioManager::AudioInfo>(instances)) {
            loudest = std::max(loudest, cocos2d::experimental::AudioEngine::getVolume(info->getAudioId()));
        }
        return loudest;
    };
    keys.press({"scene 1", "60"});
    EXPECT_GT(loudness(titleTune), 0.3);
    keys.press({"space 3", "scene 2", "60"});
    EXPECT_GT(loudness(meadowTune), 0.3);
    EXPECT_EQ(loudness(titleTune), 0);
}

// He is put back where he came to the ground last, and must not fall from there again by himself.
TEST_F(SampleGame, aFallCostsOneHeartWhereverPipStood) {
    constexpr int hp = 2, x = 9, y = 10; // variables of every object
    constexpr double ledge = 1504, groundY = 672, overWater = 1552;
    const auto variable = [](int id) { return Playthrough::pip()->getPlayObjectData()->getVariableData(id); };
    for (const double beyond : {-20.0, 5.7, 6.09}) { // his feet reach 7 pixels to each side
        start();
        Playthrough keys;
        keys.press({"scene 1", "30", "space 3", "scene 2", "30"});
        variable(x)->setValue(ledge + beyond);
        variable(y)->setValue(groundY - 30);
        keys.press({"60"});
        if (variable(y)->getValue() <= groundY) variable(x)->setValue(overWater);
        keys.press({"600", "left 10", "60"});
        EXPECT_EQ(variable(hp)->getValue(), 2) << beyond;
        EXPECT_EQ(variable(y)->getValue(), groundY) << beyond;
    }
}

TEST_F(SampleGame, goesOnWhereItWasSaved) {
    start();
    Playthrough keys;
    keys.press({"scene 1", "30", "c 3", "30", "space 3", "scene 2", "right to 700", "s 3", "30"});
    const float saved = Playthrough::pip()->getPosition().x;
    keys.press({"right 60", "escape 3", "10", "escape 3", "scene 1", "30", "c 3", "scene 2"});
    EXPECT_NEAR(Playthrough::pip()->getPosition().x, saved, 60);
}

TEST_F(SampleGame, isLedByWhateverIsTouchedFirstInALevel) {
    cocos2d::Controller::Reading pad{"Xbox 360 Controller", std::vector<unsigned char>(14), {0, 0, 0, 0, -1, -1}};
    start();
    cocos2d::Controller::report(0, &pad);
    Playthrough keys;
    keys.press({"scene 1", "30", "space 3", "scene 2", "30"});
    const cocos2d::Vec2 place = Playthrough::pip()->getPosition();
    pad.buttons[0] = 1;
    cocos2d::Controller::report(0, &pad);
    keys.press({"8"});
    EXPECT_LT(Playthrough::pip()->getPosition().y, place.y) << "Pip jumps at the first press";
    cocos2d::Controller::report(0, nullptr);
}

TEST_F(SampleGame, hearsTheKeyThatIsHeldWhileItIsLoaded) {
    start();
    Playthrough keys;
    keys.press({"scene 1", "30", "space 3", "scene 2", "right to 700", "s 3", "30"});
    keys.press({"escape 3", "10", "escape 3", "scene 1", "30", "right c 3", "right 240"});
    EXPECT_EQ(Playthrough::sceneId(), meadow);
    EXPECT_GT(Playthrough::pip()->getPosition().x, 800);
}

// What he does at that moment begins once more when the game is loaded.
TEST_F(SampleGame, aFallCostsNoSecondHeartWhenItWasSaved) {
    start();
    Playthrough keys;
    keys.press({"scene 1", "30", "space 3", "scene 2", "right to 1104", "right space 14", "right to 1530"});
    for (int i = 0; i < 60 && Playthrough::pip()->getPlayObjectData()->getHp() == 3; ++i) keys.press({"right 1"});
    keys.press({"s 3", "60", "escape 3", "10", "escape 3", "scene 1", "30", "c 3", "scene 2", "30"});
    EXPECT_EQ(Playthrough::pip()->getPlayObjectData()->getHp(), 2);
}

TEST_F(SampleGame, saysSavedOnlyWhenItWas) {
    constexpr int keeper = 26, silent = 1, saved = 5, failed = 6; // the object that saves, and its actions
    start();
    Playthrough keys;
    keys.press({"scene 1", "30", "space 3", "scene 2", "30"});
    const auto says = [] {
        norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
        return scene->getObjectInstance(keeper, -1, norv::Scene::menuLayers)->getCurrentObjectAction()->getId();
    };
    const auto save = [&] {
        keys.press({"s 3", "20"});
        const int action = says();
        keys.press({"90"});
        return action;
    };
    const std::filesystem::path first = GameManager::getInstance()->getSaveFilePath(1);
    const std::filesystem::path second = GameManager::getInstance()->getSaveFilePath(2);
    EXPECT_EQ(save(), saved);
    EXPECT_TRUE(exists(first));
    keys.press({"escape 3", "10", "escape 3", "scene 1", "30", "c 3", "scene 2", "20"});
    EXPECT_EQ(says(), silent) << "the game was loaded";
    EXPECT_EQ(save(), saved);
    EXPECT_TRUE(exists(second) && !exists(first)) << "the new one takes the place of the old one";
    create_directory(first); // where no file can be written
    EXPECT_EQ(save(), failed);
    EXPECT_TRUE(exists(second));
}
