#include "Lib/scene/Camera.h"
#include "object/World.h"

#include <gtest/gtest.h>

using namespace norv;

namespace {

// A scene of three screens side by side, seen from the given centre in every frame. Tiles measure 32.
class SeenWorld : public ObjectWorld {
public:
    SeenWorld(const std::string& definition, int x)
        : ObjectWorld({object(definition)}, {placed(1, x, 240)}, "'horzScreenCount': 3, 'vertScreenCount': 1") {}

    bool isThereWhenSeenFrom(float x) {
        scene->getCamera()->setPosition({x, 240}, 0);
        frames(1); // the camera moves after the objects
        scene->getCamera()->setPosition({x, 240}, 0);
        frames(1);
        return scene->getObjectAll(Scene::sceneLayers)->count() > 0;
    }
};

} // namespace

TEST(View, objectsWaitUntilTheirPlaceComesIntoView) {
    const std::string nearCamera = "'appearCondition': 0, 'appearConditionTileCount': 2";
    {
        SeenWorld world(nearCamera, 704);
        EXPECT_EQ(world.scene->getObjectAll(Scene::sceneLayers)->count(), 1) << "at the edge";
    }
    SeenWorld world(nearCamera, 705);
    EXPECT_EQ(world.scene->getObjectAll(Scene::sceneLayers)->count(), 0);
    EXPECT_TRUE(world.isThereWhenSeenFrom(400));
    EXPECT_EQ(world.play()->getVariableData(1, data::ObjectVariableSingleInstanceId)->getIntValue(), 1)
        << "conditions and commands that name its definition find it";
}

TEST(View, anObjectComesBackOnlyAfterItsPlaceWasOutOfView) {
    SeenWorld world("'reappearCondition': 0", 300);
    world.at(1)->removeSelf(false, false, 0);
    EXPECT_FALSE(world.isThereWhenSeenFrom(320));
    EXPECT_FALSE(world.isThereWhenSeenFrom(1000));
    EXPECT_TRUE(world.isThereWhenSeenFrom(320));
}

TEST(View, anObjectVanishesOutOfViewOnceItWasSeen) {
    SeenWorld world("'disappearWhenOutOfCamera': true, 'disappearCameraMarginTileCount': 1, 'reappearCondition': 3",
                    900);
    EXPECT_TRUE(world.isThereWhenSeenFrom(320)) << "it hasn't been in view yet";
    EXPECT_TRUE(world.isThereWhenSeenFrom(700));
    EXPECT_TRUE(world.isThereWhenSeenFrom(540)) << "its edge is still within the margin";
    EXPECT_FALSE(world.isThereWhenSeenFrom(520));
}

TEST(View, anObjectWithoutHpVanishes) {
    SeenWorld world("'disappearWhenHp0': true, 'reappearCondition': 3", 300);
    EXPECT_TRUE(world.isThereWhenSeenFrom(320));
    world.at(1)->getPlayObjectData()->setHp(0);
    EXPECT_FALSE(world.isThereWhenSeenFrom(320));
}
