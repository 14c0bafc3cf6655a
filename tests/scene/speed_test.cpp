#include "data/ObjectCommands.h"
#include "Lib/scene/SceneGameSpeed.h"
#include "object/World.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

struct SpeedWorld : ObjectWorld {
    SpeedWorld()
        : ObjectWorld({object("'group': 1"), object("'group': 2")},
                      {placed(1, 100, 100), placed(1, 100, 300), placed(2, 300, 100)}) {}

    void change(double percent, int duration300, data::ObjectCommandData::EnumTargettingType type, int group,
                Object* chosen) const {
        const auto targets =
            RefPtr<data::ObjectCommandGameSpeedChangeData>::adopt(new data::ObjectCommandGameSpeedChangeData);
        targets->setTargettingType(type);
        targets->setTargetObjectGroup(group);
        targets->setTargetObjectId(-2); // the owner of the command
        __Array* objects = __Array::create();
        objects->addObject(chosen);
        scene->getGameSpeed()->set(percent, duration300, targets, objects, chosen);
    }
    float of(const Object* object) const {
        return scene->getGameSpeed()->getTimeScale(SceneGameSpeed::objects, object);
    }
};

} // namespace

TEST(GameSpeed, isThatOfTheNewestChangeThatCoversTheObject) {
    SpeedWorld world;
    world.change(50, 300, data::ObjectCommandData::TargetGroup, 1, world.at(1));
    const Object* later = world.create(1, {200, 200});
    EXPECT_EQ(world.of(world.at(2)), 0.5f);
    EXPECT_EQ(world.of(later), 0.5f) << "an object that appears later takes part";
    EXPECT_EQ(world.of(world.at(3)), 1);

    world.change(200, 60, data::ObjectCommandData::TargetObject, -1, world.at(1));
    EXPECT_EQ(world.of(world.at(1)), 2);
    EXPECT_EQ(world.of(later), 0.5f);
    world.frames(13);
    EXPECT_EQ(world.of(world.at(1)), 0.5f) << "the change before goes on";
    world.frames(48);
    EXPECT_EQ(world.of(world.at(1)), 1);
}
