#include "data/PlayData.h"
#include "data/PlayObjectData.h"
#include "data/PlaySwitchData.h"
#include "data/PlayVariableData.h"
#include "Lib/action/ObjectAction.h"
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
}

TEST_F(SampleGame, endsWhenNobodyComesToPlay) {
    start();
    EXPECT_EQ(mGame->run(), 0);
}
