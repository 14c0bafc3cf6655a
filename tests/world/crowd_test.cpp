#include "Lib/ObjectMovement.h"
#include "manager/ThreadManager.h"
#include "objects/World.h"

#include <gtest/gtest.h>

using namespace norv;
using cocos2d::Vec2;

namespace {

// Where everybody stands after two seconds of falling, walking to and fro, pushing and hitting each other in a pit.
std::vector<Vec2> playCrowd(int threads, float progressScale) {
    const std::string body = "'horizontalMove': 2, 'collideWithTileGroupBit': 1, 'collideWithObjectGroupBit': 3, ";
    std::string tiles; // a floor with a wall at each end
    for (int column = 0; column < 20; ++column) {
        for (int row = 0; row < 15; ++row) {
            if (row < 14 && column % 19 != 0) continue;
            tiles += (tiles.empty() ? "'" : ", '") + std::to_string(column) + "," + std::to_string(row) +
                     "': {'tilesetId': 1, 'x': 0, 'y': 0}";
        }
    }
    ObjectWorld world({object(body + "'group': 0, 'hitObjectGroupBit': 2"), object(body + "'group': 1")}, {},
                      "'gravityAccel': 0.35, 'gravityDirection': 180, 'layer1': {'tile': {" + tiles + "}}",
                      "'imageList': [{'id': 1, 'filename': '" FIXTURES "three_by_two.png'}],"
                      "'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 2, 'wallSetting': [15, 0]}]");
    usedThreadCount = threads;
    GameManager::getInstance()->setFrameProgressScale(progressScale);
    for (int i = 0; i < 30; ++i) {
        Object* object =
            world.create(i % 2 + 1, {static_cast<float>(40 + i * 83 % 560), static_cast<float>(100 + i * 7)});
        object->getObjectMovement()->setDirection({i % 3 ? 1.0f : -1.0f, 0});
    }
    world.frames(static_cast<int>(120 / progressScale), progressScale / 60);
    std::vector<Vec2> places;
    world.scene->forEachObject(Scene::sceneLayers,
                               [&](const Object* object) { places.push_back(object->getPosition()); });
    return places;
}

} // namespace

TEST(Crowd, endsInTheSamePlacesWhateverTheNumberOfThreads) {
    const std::vector<Vec2> places = playCrowd(1, 1);
    EXPECT_EQ(places.size(), 30u);
    EXPECT_EQ(playCrowd(1, 1), places);
    EXPECT_EQ(playCrowd(8, 1), places);
}

TEST(Crowd, standsOnTheFloorInFramesOfTwoWallPassesToo) {
    for (const float scale : {1.0f, 2.0f}) {
        for (const Vec2 place : playCrowd(1, scale)) {
            EXPECT_LE(place.y, 448.01f) << scale;
            EXPECT_GT(place.y, 200) << scale; // some stand on others
        }
    }
}
