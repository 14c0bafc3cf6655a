#include "Allocations.h"
#include "Lib/object/ObjectMovement.h"
#include "manager/ThreadManager.h"
#include "object/World.h"

#include <gtest/gtest.h>

using namespace norv;
using cocos2d::Vec2;

namespace {

// A floor with a wall at each end, 20 tiles wide.
std::string pit() {
    std::string tiles;
    for (int column = 0; column < 20; ++column) {
        for (int row = 0; row < 15; ++row) {
            if (row < 14 && column % 19 != 0) continue;
            tiles += (tiles.empty() ? "'" : ", '") + std::to_string(column) + "," + std::to_string(row) +
                     "': {'tilesetId': 1, 'x': 0, 'y': 0}";
        }
    }
    return tiles;
}

// Some objects fall, walk, push and hit each other in a pit with a slope and a belt for two seconds. Ghosts, which pass
// through all objects, may fill the pit. The last object looks for objects to push when all others have gone their way.
const std::string ghost = "'horizontalMove': 2, 'collideWithTileGroupBit': 1, ";
const std::string body = ghost + "'collideWithObjectGroupBit': 3, ";
const std::string slope = "'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {'startX': 200, 'startY': 448,"
                          "'endX': 300, 'endY': 400}";
const std::string pusher = listed({action(
    "'objCommandList': [{'id': 1, 'commandType': 5, 'objectPushPull': {'targettingType': 0, 'targetObjectGroup': -1, "
    "'rectangle': false, 'circleDistance': 20, 'arcAngle': 360, 'effectDirectionType': 0, 'effectDirection': 90, "
    "'effectValue': 0.1}}]")});
class Crowd : public ObjectWorld {
public:
    explicit Crowd(int threads = 1, float progressScale = 1, int ghosts = 0)
        : ObjectWorld({object(body + "'group': 0, 'hitObjectGroupBit': 2"), object(body + "'group': 1"),
                       object(ghost + "'group': 1"), object(ghost + "'group': 1, 'actionList': " + pusher)},
                      {slope}, "'gravityAccel': 0.35, 'gravityDirection': 180, 'layer1': {'tile': {" + pit() + "}}",
                      "'imageList': [{'id': 1, 'filename': '" FIXTURES "three_by_two.png'}],"
                      "'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 2, 'wallSetting': [15, 0],"
                      "'tileData': {'0': {'objectGroupBit': 3, 'moveXFlag': true, 'moveX': 0.5}}}]") {
        usedThreadCount = threads;
        worthwhileCrowd = 1000; // or nothing would be shared here
        GameManager::getInstance()->setFrameProgressScale(progressScale);
        for (int i = 0; i < 30 + ghosts; ++i) {
            Object* object = create(i < 30 ? i % 2 + 1 : 3,
                                    {static_cast<float>(40 + i * 83 % 560), static_cast<float>(100 + i % 30 * 7)});
            object->getObjectMovement()->setDirection({i % 3 ? 1.0f : -1.0f, 0});
        }
        if (ghosts > 0) create(4, {300, 100});
        frames(static_cast<int>(120 / progressScale), progressScale / 60);
    }
    std::vector<Vec2> places() const {
        std::vector<Vec2> places;
        scene->forEachObject(Scene::sceneLayers,
                             [&places](const Object* object) { places.push_back(object->getPosition()); });
        return places;
    }
};

} // namespace

TEST(Crowd, endsInTheSamePlacesWithAnyNumberOfThreads) {
    constexpr int ghosts = 2000; // enough ghosts that threads share the work
    const std::vector<Vec2> places = Crowd(1, 1, ghosts).places();
    EXPECT_EQ(places.size(), 31u + ghosts);
    for (const int threads : {1, 2, 4, 8}) EXPECT_EQ(Crowd(threads, 1, ghosts).places(), places) << threads;
}

TEST(Crowd, standsOnTheFloorInFramesOfTwoWallPassesToo) {
    for (const float scale : {1.0f, 2.0f}) {
        for (const Vec2 place : Crowd(1, scale).places()) {
            EXPECT_LE(place.y, 448.01f) << scale;
            EXPECT_GT(place.y, 200) << scale; // some objects stand on others
        }
    }
}

TEST(Crowd, takesNoMemoryOnceItRuns) {
    Crowd crowd;
    crowd.frames(300); // lists grow to their size
    const size_t before = allocations;
    crowd.frames(60);
    EXPECT_EQ(allocations - before, 0u);
}
