#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/SceneData.h"
#include "data/SystemIds.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/tiles/LimitTile.h"
#include "scene/World.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

struct LimitedWorld : World {
    LimitedWorld()
        : World("'objectList': [{'id': 1, 'group': 0}, {'id': 2, 'group': 1}],"
                "'sceneList': [{'id': 1, 'horzScreenCount': 1, 'vertScreenCount': 1},"
                "{'id': 2, 'horzScreenCount': 3, 'vertScreenCount': 1},"
                "{'id': 99999999, 'horzScreenCount': 1, 'vertScreenCount': 1}]") {
        enter(1);
    }
    // The object has only what limits read.
    static RefPtr<Object> createObject(int definition) {
        auto object = RefPtr<Object>::adopt(new Object);
        object->setObjectData(GameManager::getInstance()->getProjectData()->getObjectData(definition));
        return object;
    }
    std::unique_ptr<LimitTileSet> restrict(const Object* object, int left, int systemSwitchId, int sceneId = 1) {
        records.emplace_back(data::ObjectMoveRestrictionSettingData::create(Parsed(
            "{'left': " + std::to_string(left) +
            ", 'right': 20, 'top': 30, 'bottom': 40, 'systemSwitchId': " + std::to_string(systemSwitchId) + "}")));
        const data::SceneData* ownScene = GameManager::getInstance()->getProjectData()->getSceneData(sceneId);
        return LimitTileSet::create(1, records.back(), {32, 32}, ownScene, object);
    }

    std::vector<RefPtr<data::ObjectMoveRestrictionSettingData>> records;
};

} // namespace

TEST(Limits, ofTheSceneStopThePlayersGroupAndLimitsOfAnObjectOnlyItself) {
    LimitedWorld world;
    const RefPtr<Object> player = world.createObject(1), friendly = world.createObject(1),
                         enemy = world.createObject(2);
    const auto ofScene = LimitTileSet::create(1, {0, 0, 640, 480}, {32, 32}, world.scene->getSceneData());
    const auto ofEnemy = world.restrict(enemy, 10, 0);
    const struct {
        const LimitTileSet& limits;
        const Object* object;
        bool stops;
    } cases[] = {{*ofScene, player, true},   {*ofScene, friendly, true}, {*ofScene, enemy, false},
                 {*ofScene, nullptr, false}, {*ofEnemy, enemy, true},    {*ofEnemy, player, false},
                 {*ofEnemy, nullptr, false}};
    for (const auto& [limits, object, stops] : cases) {
        EXPECT_EQ(limits.getLimitTileList()[0]->isNeedCheck(object), stops) << &limits - ofScene.get() << " " << object;
    }
}

// Of several restrictions the first with its switch on holds, else one without a switch.
TEST(Limits, ofAnObjectFollowSwitchesAndTheView) {
    LimitedWorld world;
    const RefPtr<Object> player = world.createObject(1);
    const auto limits = LimitTileSetList::create();
    constexpr int unknownSwitch = 99999;
    limits->add(world.restrict(player, 10, unknownSwitch));
    limits->add(world.restrict(player, 50, data::ProjectSwitchQuitGame));
    data::PlaySwitchData* quit = world.play()->getCommonSwitchData(data::ProjectSwitchQuitGame);
    for (const auto& [on, left] : {std::pair(false, 10.0f), {true, 50.0f}, {false, 10.0f}}) {
        quit->setValue(on);
        LimitTileSet* limit = limits->getEnableLimitTileSet();
        ASSERT_TRUE(limit);
        limit->UpdatePosByCamera(world.scene->getCamera());
        const Rect expected[] = {
            {left - 32, 40, 32, 410}, {620, 40, 32, 410}, {left, 450, 620 - left, 32}, {left, 8, 620 - left, 32}};
        for (int side = 0; side < 4; ++side) {
            EXPECT_EQ(limit->getLimitTileList()[side]->convertToLayerSpaceRect(), expected[side]) << side << " " << on;
        }
    }
}

TEST(Limits, ofAnObjectOnAMenuStayOnTheScreen) {
    LimitedWorld world;
    world.enter(2);
    world.scene->getCamera()->setPosition({1000, 240}, 0);
    const RefPtr<Object> player = world.createObject(1);
    for (const auto& [sceneId, left] : {std::pair(2, 690.0f), {99999999, 10.0f}}) {
        const auto limits = world.restrict(player, 10, 0, sceneId);
        limits->UpdatePosByCamera(world.scene->getCamera());
        EXPECT_EQ(limits->getLimitTileList()[LimitTile::left]->convertToLayerSpaceRect().getMaxX(), left) << sceneId;
    }
}
