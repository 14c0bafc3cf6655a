#include "data/FilterEffect.h"
#include "data/LayerData.h"
#include "data/ObjectCommandData.h"
#include "data/Parsed.h"
#include "data/PhysicsPartData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/Tile.h"
#include "data/TilesetData.h"

#include <gmock/gmock.h>

using namespace norv::data;
using cocos2d::walk;
using testing::ElementsAre;

namespace {

SceneData* scene(const std::string& members) { return SceneData::create(Parsed("{" + members + "}"), {32, 32}); }

} // namespace

TEST(SceneRecords, layersAreNumberedWithoutGaps) {
    EXPECT_THAT(keysOf(scene("'layer1': {}, 'layer2': {}, 'layer4': {}")->getLayerList()), ElementsAre(1, 2));
    const SceneData* menu = scene("'id': 99999999, 'layer1': {}");
    EXPECT_THAT(keysOf(menu->getLayerList()), ElementsAre(1, 9999, 99999));
    EXPECT_STREQ(menu->getLayer(99999)->getName(), "TOPMOST");
    EXPECT_EQ(menu->getLayer(9999)->getTileList()->count(), 0);
}

TEST(SceneRecords, tilesStandColumnByColumn) {
    const auto* layer = LayerData::create(Parsed(R"({'tile': {'2,0': {}, '0,1': {}, 'wrong': {}, '0,': {}, '0,0': {},
        '1,5': {}, '12,-3': {'tilesetId': 4, 'x': 1, 'y': 2, 'subtileInfo': [[1, 1], [2, 1], [1, 2], [2]]}}})"),
                                          1);
    std::vector<std::string> cells;
    for (Tile* tile : walk<Tile>(layer->getTileList())) cells.push_back(tile->getId());
    EXPECT_THAT(cells, ElementsAre("0,0", "0,1", "1,5", "2,0", "12,-3"));

    const auto* first = static_cast<Tile*>(layer->getTileList()->getObjectAtIndex(0));
    EXPECT_EQ(first->getSubtileX(0, 0), -1);
    const auto* pieced = static_cast<Tile*>(layer->getTileList()->getLastObject());
    EXPECT_EQ(pieced->getTilesetId(), 4);
    EXPECT_EQ(pieced->getPosition(), cocos2d::Vec2(12, -3));
    EXPECT_EQ(pieced->getSubtileX(1, 0), 2);
    EXPECT_EQ(pieced->getSubtileY(0, 1), 2);
    EXPECT_EQ(pieced->getSubtileY(1, 1), 0) << "a missing number";
}

TEST(SceneRecords, verticalSpeedsDefaultToTheHorizontalOnes) {
    const SceneData* older = scene("'bgMoveSpeed': 2.5, 'layerMoveSpeed': [1, 0.5]");
    EXPECT_EQ(older->getBgMoveSpeedY(), 2.5);
    EXPECT_EQ(older->getLayerMoveSpeedY(2), 0.5);
    const SceneData* newer =
        scene("'bgMoveSpeed': 2.5, 'bgMoveSpeedY': 1, 'layerMoveSpeed': [1, 0.5], 'layerMoveSpeedY': [3]");
    EXPECT_EQ(newer->getBgMoveSpeedY(), 1);
    EXPECT_EQ(newer->getLayerMoveSpeedY(1), 3);
    EXPECT_EQ(newer->getLayerMoveSpeedY(2), 0);
    EXPECT_EQ(newer->getLayerMoveSpeedX(0), 0);
}

TEST(SceneRecords, partsAreSortedByKindWithoutTheirFolders) {
    SceneData* parts = scene(R"('objectSingleIdHash': {'12': 5}, 'scenePartList': [
        {'id': 1, 'partType': 0, 'layerIndex': 2},
        {'folder': true, 'children': [{'folder': true, 'children': [{'id': 7, 'partType': 0}]},
            {'id': 3, 'partType': 2, 'othersType': 4, 'dispPriority': 9, 'slope': {'endX': 8, 'gravityEffectChange': 50.9}},
            {'id': 4, 'partType': 2, 'othersType': 7}]},
        {'id': 5, 'partType': 3}, {'id': 6, 'partType': 1},
        {'id': 8, 'partType': 1, 'layerIndex': 0, 'name': '', 'priority': 0, 'type': 8}])");
    EXPECT_THAT(keysOf(parts->getScenePartObjectList()), ElementsAre(1, 7));
    EXPECT_THAT(keysOf(parts->getScenePartOthersList()), ElementsAre(3, 4));
    EXPECT_THAT(keysOf(parts->getScenePartPhysicsList()), ElementsAre(8)) << "part 6 lacks required members";
    EXPECT_EQ(parts->getScenePartObjectList(2)->count(), 1);
    EXPECT_EQ(parts->getScenePartObjectDataMaxId(), 7);
    EXPECT_EQ(parts->getObjectSingleId(12), 5);
    EXPECT_EQ(parts->getObjectSingleId(13), -1);

    const auto* others = parts->getScenePartOthersList();
    const auto* slope = static_cast<ScenePartOthersData*>(others->objectForKey(3))->getPart();
    EXPECT_EQ(static_cast<const OthersSlopeData*>(slope)->getDispPriority(), 9);
    EXPECT_EQ(static_cast<const OthersSlopeData*>(slope)->getEndX(), 8);
    EXPECT_TRUE(static_cast<const OthersSlopeData*>(slope)->getMoveObjectAlongSlope());
    EXPECT_EQ(static_cast<const OthersSlopeData*>(slope)->getGravityEffectChange(), 50);
    EXPECT_FALSE(static_cast<ScenePartOthersData*>(others->objectForKey(4))->getPart());
}

TEST(SceneRecords, coursePointsLeaveOutIncompleteAssignments) {
    const auto* course = OthersLineCourseData::create(Parsed(R"({'r': 300, 'connectEndAndStart': true,
        'pointList': [{'id': 1, 'offsetX': 4, 'switchVariableAssignList': [{'swtch': true}]}]})"));
    EXPECT_EQ(course->getR(), 44);
    EXPECT_TRUE(course->getConnectEndAndStart());
    const auto* point = static_cast<OthersData::Point*>(course->getPointList()->getObjectAtIndex(0));
    EXPECT_EQ(point->getOffsetX(), 4);
    EXPECT_EQ(point->getSwitchId(), -1);
    EXPECT_EQ(point->getSwitchVariableAssignList()->count(), 0);
}

TEST(SceneRecords, placedObjectsBringTheirOwnCommands) {
    const std::string physics = "'partType': 1, 'layerIndex': 0, 'name': '', 'type': 8}";
    const auto* object = ScenePartObjectData::create(Parsed(R"({'objectId': 99999999, 'startPointPlayerBit': 3,
        'initialDisplayDirection': 90, 'courseScenePartId': 6, 'courseStartPointId': -1,
        'actionCommandListObject': {'3': [{'id': 4, 'commandType': 10}, {'id': 5, 'commandType': 14}], '12': []},
        'physicsPartList': [{'id': 1, 'priority': 0, )" + physics +
                                                            ", {'id': 2, 'priority': 1, " + physics +
                                                            ", {'id': 3, 'priority': 1, " + physics + "]}"));
    EXPECT_THAT(keysOf(object->getActionCommandListObject()), ElementsAre(3, 12));
    const auto* commands = static_cast<cocos2d::__Dictionary*>(object->getActionCommandListObject()->objectForKey(3));
    EXPECT_THAT(keysOf(commands), ElementsAre(4)) << "there is no command of type 14";
    EXPECT_THAT(keysOf(object->getPhysicsPartList()), ElementsAre(0, 1));
    EXPECT_EQ(static_cast<PhysicsPartData*>(object->getPhysicsPartList()->objectForKey(1))->getId(), 3);
    EXPECT_EQ(object->getCourseScenePartId(), -1) << "no start point, no course";
    EXPECT_EQ(object->getInitialDisplayDirection(), 0) << "counts only beside its flag";
    EXPECT_EQ(object->getStartPointPlayerBit(), 3);
    EXPECT_EQ(ScenePartObjectData::create(Parsed("{'startPointPlayerBit': 3}"))->getStartPointPlayerBit(), 0);
}

TEST(SceneRecords, physicsRecordsNeedAllTheirMembers) {
    const std::string look = R"('coloring': true, 'a': 1, 'r': 2, 'g': 3, 'b': 4, 'imageId': -1, 'placementType': 0,
        'placementX': 0, 'placementY': 0, 'scaling': 1, 'invisible': false, )";
    const std::string pin =
        "'width': 1, 'height': 1, 'upperId': 5, 'upperX': 0, 'upperY': 0, 'lowerId': 6, 'lowerX': 0";
    const auto* complete = PhysicsPinData::create(Parsed("{" + look + pin + ", 'lowerY': 0, 'lowerSubId': 2}"));
    ASSERT_TRUE(complete);
    EXPECT_EQ(complete->getColorR(), 2);
    EXPECT_EQ(complete->getUpperSubId(), PhysicsBaseData::NO_CONNECT_SUB_ID);
    EXPECT_EQ(complete->getLowerSubId(), 2);
    EXPECT_EQ(complete->getNonCollisionGroup()->count(), 0);
    EXPECT_FALSE(PhysicsPinData::create(Parsed("{" + look + pin + "}")));
    EXPECT_FALSE(PhysicsPinData::create(Parsed("{" + pin + ", 'lowerY': 0}")));

    const std::string part = "{'id': 1, 'partType': 1, 'layerIndex': 0, 'name': '', 'priority': 0, 'type': 2, 'pin': {";
    EXPECT_TRUE(PhysicsPartData::create(Parsed(part + look + pin + ", 'lowerY': 0}}"))->getPhysicsData());
    EXPECT_FALSE(PhysicsPartData::create(Parsed(part + look + pin + "}}"))->getPhysicsData());
}

TEST(SceneRecords, ropePointsAreComplete) {
    const auto* rope = PhysicsRopeData::create(Parsed(R"({'coloring': true, 'a': 1, 'r': 2, 'g': 3, 'b': 4,
        'imageId': -1, 'placementType': 0, 'placementX': 0, 'placementY': 0, 'scaling': 1, 'invisible': false,
        'length': 9, 'width': 1, 'pointList': [[0, 0], [10, 5.5], [3]], 'connectId1': 1, 'connectX1': 0,
        'connectY1': 0, 'connectId2': 2, 'connectX2': 0, 'connectY2': 0})"));
    ASSERT_TRUE(rope);
    const auto y = [&](int point) {
        const auto* coordinates = static_cast<cocos2d::__Array*>(rope->getPointList()->getObjectAtIndex(point));
        return static_cast<cocos2d::__Double*>(coordinates->getObjectAtIndex(PhysicsRopeData::POINT_Y))->getValue();
    };
    EXPECT_EQ(y(1), 5.5);
    EXPECT_EQ(y(2), 0) << "a missing number";
}

TEST(SceneRecords, tilesetsKnowWallsAndReactionsByTileNumber) {
    auto* tileset = TilesetData::create(Parsed(R"({'horzTileCount': 8, 'wallSetting': [9, 'wrong', 15],
        'tileData': {'19': {'tileGroup': 5, 'tileAnimation': [[1, 2, 30], [3, 2, 60]],
            'switchVariableAssign': true, 'switchVariableAssignList':
                [{'useCoffeeScript': true, 'javaScript': 'a()', 'assignScript': 'b()'}, {'assignScript': 'b()'}],
            'switchVariableCondition': false, 'switchVariableConditionList': [{}]}}})"));
    EXPECT_TRUE(tileset->getWallSetting(0, TilesetData::Upper));
    EXPECT_FALSE(tileset->getWallSetting(0, TilesetData::Left));
    EXPECT_TRUE(tileset->getWallSetting(0, TilesetData::Lower));
    EXPECT_EQ(tileset->getWallSetting(2), 15);
    EXPECT_EQ(tileset->getWallSetting(3), 0);
    EXPECT_EQ(tileset->getWallSetting(-1), 0);

    const TileData* tile = tileset->getTileData(3, 2);
    ASSERT_TRUE(tile);
    EXPECT_EQ(tile->getGroupBit(), 32);
    EXPECT_EQ(tile->getTileAnimationMaxFrame300(), 90);
    std::vector<std::string> scripts;
    for (const auto* assignment : walk<TileSwitchVariableAssignData>(tile->getSwitchVariableAssignList()))
        scripts.push_back(assignment->getAssignScript()->getValue());
    EXPECT_THAT(scripts, ElementsAre("a()", "b()"));
    EXPECT_FALSE(tile->getSwitchVariableConditionList()) << "not in use";
}

TEST(SceneRecords, filterEffectsHaveTwoSetsOfDefaults) {
    const auto* read = FilterEffect::create(Parsed("{'noise': 40}"));
    EXPECT_EQ(read->getNoise(), 40);
    EXPECT_EQ(read->getChromaticAberration(), 0);
    EXPECT_EQ(read->getTransparency(), 100);
    const auto* fromScript = FilterEffect::create(nullptr, nullptr);
    EXPECT_EQ(fromScript->getChromaticAberration(), 100);
    EXPECT_EQ(fromScript->getImageId(), -1);
    EXPECT_EQ(fromScript->getDuration300(), 300);
}
