#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/Tile.h"
#include "walls/Room.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

constexpr int hp = 2, areaAttribute = 8;

std::string actingTile(const std::string& members) {
    return with(members, "'objectGroupBit': 1, 'gimmickObjectGroupBit': 1");
}

} // namespace

TEST(Ground, changesHowObjectsMoveWhileTheyTouchIt) {
    const std::string touched =
        "'conditionType': 0, 'moveSpeedChanged': true, 'moveSpeedChange': 2, 'moveXFlag': true, 'moveX': 1.5,"
        "'slipChanged': true, 'slipChange': 50, 'hpChanged': true, 'hpChange': -30";
    const std::string over = "'conditionType': 1, 'areaAttributeFlag': true, 'areaAttribute': 7";
    const Room room({"oo..", "xx##"}, {solid(), solid("'group': 1")}, false, "",
                    "'tileData': {'4': {" + actingTile(touched) + "}, '5': {" + actingTile(over) + "}}");
    Object* object = room.put(1, {48, 32});
    ObjectMovement* movement = object->getObjectMovement();
    room.go(object, {});
    EXPECT_EQ(movement->getWallMoveSpeed().current, 2);
    EXPECT_EQ(movement->getWallMoveX(), 1.5f);
    EXPECT_EQ(movement->getWallSlip().current, 50);
    EXPECT_EQ(Room::variable(object, hp), 70);
    EXPECT_EQ(Room::variable(object, areaAttribute), 7);

    room.go(object, {48, 0});
    EXPECT_TRUE(movement->getWallMoveSpeed().resetPending);
    EXPECT_EQ(movement->getWallMoveX(), 0);
    EXPECT_EQ(Room::variable(object, hp), 70);
    EXPECT_EQ(Room::variable(object, areaAttribute), -1);
    object->getPlayObjectData()->getVariableData(areaAttribute)->setValue(3);
    room.go(object, {});
    EXPECT_EQ(Room::variable(object, areaAttribute), -1) << "only the ground gives it";

    Object* stranger = room.put(2, {48, 32});
    room.go(stranger, {});
    EXPECT_EQ(Room::variable(stranger, hp), 100);
}

TEST(Ground, hurtsOnlyWhileTimePassesForTheObject) {
    Room room({"xx"}, {solid()}, false, "",
              "'tileData': {'4': {" + actingTile("'conditionType': 0, 'hpChanged': true, 'hpChange': -1") + "}}");
    Object* object = room.put(1, {32, 32});
    const struct {
        const char* name;
        float timeScale, frame;
        double hpThen;
    } cases[] = {{"a new scene settles", 1, 0, 100}, {"time passes", 1, 1 / 60.0f, 95}, {"it stops", 0, 1 / 60.0f, 95}};
    for (const auto& [name, timeScale, frame, hpThen] : cases) {
        object->setTimeScale(timeScale);
        room.frames(5, frame);
        EXPECT_EQ(Room::variable(object, hp), hpThen) << name;
    }
}

TEST(Ground, healsUpToTheMaximumThatTheObjectHasInPlay) {
    for (const auto& [before, after] : {std::pair(150, 180), std::pair(180, 200)}) {
        const Room room({"xx"}, {solid()}, false, "",
                        "'tileData': {'4': {" + actingTile("'hpChanged': true, 'hpChange': 30") + "}}");
        Object* object = room.put(1, {32, 32});
        object->getPlayObjectData()->getVariableData(data::ObjectVariableMaxHp)->setValue(200);
        object->getPlayObjectData()->setHp(before);
        room.go(object, {});
        EXPECT_EQ(Room::variable(object, hp), after);
    }
}

TEST(Ground, mayBeDeadly) {
    const Room room({"xx"}, {solid()}, false, "", "'tileData': {'4': {" + actingTile("'getDead': true") + "}}");
    Object* object = room.put(1, {32, 33});
    room.go(object, {});
    EXPECT_FALSE(object->getLateRemove());
    room.go(object, {0, -1});
    EXPECT_TRUE(object->getLateRemove());
}

TEST(Ground, letsDyingObjectsRunTheirLastCommands) {
    const std::string setting =
        "'disappearSettingFlag': true, 'disappearSetting': {'otherObjectDecrementHp': false, 'decrement': 0,"
        "'targetObjectType': 0, 'targetObjectGroup': -1, 'targetObjectId': -3, 'damageRange': 1, 'cameraRangeAdjust': "
        "0,"
        "'objCommandList': [{'id': 1, 'commandType': 34, 'wait': {'duration300': 50}},"
        "{'id': 2, 'commandType': 34, 'wait': {'duration300': 0}}]}";
    Room room({"xx"}, {solid(setting)}, false, "", "'tileData': {'4': {" + actingTile("'getDead': true") + "}}");
    const ObjectRef object = room.put(1, {32, 32});
    room.frames(8);
    EXPECT_TRUE(object) << "it still touches what has killed it";
    room.frames(8);
    EXPECT_FALSE(object);
}

TEST(Ground, isToldOfObjectsThatTouchOrCoverIt) {
    const Room room({"oo", "xx"}, {solid()}, false, "",
                    "'tilesetType': 1, 'tileData': {'4': {" + actingTile("") + "}, '5': {" + actingTile("") + "}}");
    Object* object = room.put(1, {20, 32});
    room.go(object, {}, 2);
    object->tellTouchedTiles();
    const auto tileAt = [&](Vec2 point) { return room.layer()->getActingTileAt(point); };
    for (const float x : {16.0f, 48.0f}) {
        EXPECT_EQ(tileAt({x, 16})->getTouchCount(), 1) << x;
        EXPECT_TRUE(tileAt({x, 16})->getTouchTrigger()) << x;
    }
    EXPECT_EQ(tileAt({16, 48})->getObjectOverlapped().object, object);
    EXPECT_FALSE(tileAt({48, 48})->getObjectOverlapped().flag);
}

TEST(Ground, isCoveredWhereAMiddleLiesOnItsEdge) {
    const Room room({"o.", "o.", "o."}, {solid()}, false, "",
                    "'tilesetType': 1, 'tileData': {'5': {" + actingTile("") + "}}");
    room.go(room.put(1, {16, 64 - 24}), {}); // its middle is that of an object two tiles high
    const struct {
        float y;
        bool isCovered;
    } cases[] = {{16, false}, {48, true}, {80, true}};
    for (const auto& [y, isCovered] : cases) {
        EXPECT_EQ(room.layer()->getActingTileAt({16, y})->getObjectOverlapped().flag, isCovered) << y;
    }
}

TEST(Ground, isKnownAheadOfTheWay) {
    const struct {
        const char* name;
        std::vector<std::string> room;
        Vec2 way;
        std::vector<int> sides; // of the tiles ahead, from feet at 80, 32
    } cases[] = {
        {"a wall", {"...#", "####"}, {2, 0}, {4, 8}},
        {"a floor that goes on", {"....", "####"}, {2, 0}, {8}},
        {"an edge", {"....", "###."}, {2, 0}, {}},
        {"nothing yet", {"....#", "#####"}, {2, 0}, {8}},
    };
    for (const auto& [name, rows, way, sides] : cases) {
        for (const bool mirrored : {false, true}) {
            const Room room(rows, {solid()}, mirrored);
            Object* object = room.put(1, {78, 32});
            object->setFloor(true);
            room.go(object, way);
            std::vector<int> found;
            for (const HitTileWall& hit : object->getAheadTileWall()) {
                if (std::find(found.begin(), found.end(), room.see(hit.wallBit)) == found.end()) {
                    found.push_back(room.see(hit.wallBit));
                }
            }
            EXPECT_EQ(found, sides) << labelOf(name, mirrored, 1);
        }
    }
}
