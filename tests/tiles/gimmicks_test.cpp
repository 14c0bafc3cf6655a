#include "action/Commands.h"
#include "data/SceneData.h"
#include "files/FileUtils.h"
#include "Lib/tiles/Tile.h"
#include "Lib/tiles/TileMap.h"
#include "script/ScriptEngineManager.h"
#include "script/ScriptingCore.h"
#include "Sounds.h"
#include "walls/Room.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace cocos2d;
using namespace norv;

namespace {

// Variable 100 counts how often a tile has reacted.
std::string assigning(const std::string& entries) {
    return "'switchVariableAssign': true, 'switchVariableAssignList': [" + entries + "]";
}
const std::string counts = assigning("{'variableId': 100, 'variableAssignOperator': 1, 'assignValue': 1}");

// A room with one reacting tile at column 5 of its lowest row, "x" solid or "o" without walls; feet on its top are at a
// height of 32.
struct GimmickRoom : Room {
    explicit GimmickRoom(const std::string& tile, const std::string& members, bool isThirtyFrames = false,
                         const std::string& projectMembers = "'variableList': [{'id': 100}, {'id': 101}],"
                                                             "'switchList': [{'id': 100}]")
        : Room({"....." + tile}, {solid("'gravity': 0"), solid("'gravity': 0, 'group': 1")}, false, "",
               "'tilesetType': 1, 'tileData': {'" + std::string(tile == "x" ? "4" : "5") + "': {" +
                   with(members, "'gimmickObjectGroupBit': 1, 'playerMoveType': 0, 'changeTileType': 1, " + counts) +
                   "}}",
               projectMembers),
          step(isThirtyFrames ? 2 : 1) {
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(step));
    }
    void run(int count) { frames(count / step, static_cast<float>(step) / 60); }
    void move(Object* object, Vec2 feet) const {
        object->setPosition({feet.x, 480 - feet.y});
        object->setOldPosition(object->getPosition());
    }
    double counted(int id = 100) const { return play()->getCommonVariableData(id)->getValue(); }
    const Tile* tile() const {
        return static_cast<TileMap*>(layer()->getTileMapList()->getObjectAtIndex(0))->getTile2(5, 14);
    }

    const int step;
};

const Vec2 onTile(176, 32), besideIt(300, 200);

} // namespace

TEST(TileGimmicks, reactToObjectsThatComeAndGo) {
    const struct {
        const char* name;
        std::string tile, members;
        double atRest, touched, stays, joined, left, alone; // reactions so far
    } cases[] = {
        {"touched", "x", "'playerMoveType': 1", 0, 1, 1, 2, 2, 2},
        {"released", "x", "'playerMoveType': 2", 0, 0, 0, 0, 1, 2},
        {"touched by another group", "x", "'playerMoveType': 1, 'gimmickObjectGroupBit': 4", 0, 0, 0, 0, 0, 0},
        {"unknown", "x", "'playerMoveType': 4", 0, 0, 0, 0, 0, 0},
    };
    for (const auto& row : cases) {
        for (const bool thirtyFrames : {false, true}) {
            SCOPED_TRACE(std::string(row.name) + (thirtyFrames ? ", 30 frames" : ""));
            GimmickRoom room(row.tile, row.members, thirtyFrames);
            Object *first = room.put(1, besideIt), *second = room.put(1, besideIt + Vec2(100, 0));
            room.run(4);
            EXPECT_EQ(room.counted(), row.atRest);
            room.move(first, onTile - Vec2(14, 0));
            room.run(2);
            EXPECT_EQ(room.counted(), row.touched);
            room.run(6);
            EXPECT_EQ(room.counted(), row.stays);
            room.move(second, onTile + Vec2(20, 0));
            room.run(4);
            EXPECT_EQ(room.counted(), row.joined);
            room.move(first, besideIt);
            room.run(4);
            EXPECT_EQ(room.counted(), row.left);
            room.move(second, besideIt + Vec2(100, 0));
            room.run(4);
            EXPECT_EQ(room.counted(), row.alone);
        }
    }
}

// Time passes for the tile all the while, except in the first case.
TEST(TileGimmicks, takeAnObjectThatStandsStillForOneThatStays) {
    const struct {
        const char* name;
        void (*stop)(GimmickRoom& room, Object* object);
    } cases[] = {{"the game stands still", [](GimmickRoom& room, Object*) { room.frames(3, 0); }},
                 {"the object waits",
                  [](GimmickRoom& room, Object* object) {
                      object->setWaitDuration300(-1);
                      room.run(4);
                      object->setWaitDuration300(0);
                  }},
                 {"it turns into another object", [](GimmickRoom&, Object* object) {
                      run(object, command(3, "objectChange",
                                          "'objectId': 1, 'actionId': -1, 'adjustY': 24,"
                                          "'probability': 100"));
                  }}};
    for (const auto& [name, stop] : cases) {
        for (const int type : {1, 2}) {
            GimmickRoom room("x", "'playerMoveType': " + std::to_string(type));
            Object* object = room.put(1, onTile);
            room.frames(2, 0); // a new scene settles
            room.run(4);
            stop(room, object);
            room.run(4);
            EXPECT_EQ(room.counted(), type == 1 ? 1 : 0) << name;
        }
    }
}

TEST(TileGimmicks, reactToNoObjectThatHasLeftAgain) {
    GimmickRoom room("o", "'playerMoveType': 3");
    const cocos2d::RefPtr<Object> object = room.put(1, besideIt);
    room.layer()->getActingTileAt({176, 16})->setObjectOverlapped(true, object);
    object->vanishAtOnce();
    room.run(1);
    EXPECT_EQ(room.counted(), 0);
}

TEST(TileGimmicks, reactInEveryFrameInWhichTheirConditionsHold) {
    const std::string ifOn = "'switchVariableCondition': true, 'switchVariableConditionList': [{'swtch': true,"
                             "'switchId': 100, 'switchValue': 0}, {'variableId': 101, 'compareOperator': 4,"
                             "'comparedValue': 2}]";
    const struct {
        std::string tile, members;
        double expected; // after ten frames
    } cases[] = {{"x", "", 10},
                 {"x", "'timePassed': true, 'passedTime': 25", 5},
                 {"o", "'playerMoveType': 3", 4}, // while an object's middle is over it
                 {"x", "'playerMoveType': 3", 0},
                 {"x", "'tileAttackAreaTouched': true", 0},
                 {"x", ifOn, 6}};
    for (const auto& [tile, members, expected] : cases) {
        GimmickRoom room(tile, members);
        Object* hero = room.put(1, besideIt);
        room.run(4);
        room.play()->getCommonSwitchData(100)->setValue(true);
        room.play()->getCommonVariableData(101)->setValue(3);
        room.move(hero, onTile - Vec2(0, 32));
        if (tile == "x") room.move(hero, onTile);
        room.run(4);
        room.move(hero, besideIt);
        room.run(2);
        EXPECT_EQ(room.counted(), expected) << members;
    }
}

TEST(TileGimmicks, soundMakeObjectsAndGo) {
    GimmickRoom room("x",
                     "'playerMoveType': 1, 'changeTileType': 0, 'playSe': true, 'playSeId': 1, 'appearObject': true,"
                     "'appearObjectId': 2",
                     false, "'variableList': [{'id': 100}]," + sounds("seList", {1}));
    Object* hero = room.put(1, onTile);
    takeStartedSounds();
    room.run(3);
    EXPECT_EQ(room.counted(), 1);
    EXPECT_EQ(takeStartedSounds(), 1);
    EXPECT_FALSE(room.tile());
    const Object* created = room.scene->getObjectInstance(2, -1, norv::Scene::sceneLayers);
    ASSERT_TRUE(created);
    EXPECT_EQ(created->getPosition(), Vec2(176, 480 - 16));
    hero->addPosition({0, -20});
    room.run(1);
    EXPECT_NEAR(room.feetOf(hero).y, 12, 0.01f) << "nothing is there any more";
}

// The tile turns into the cell beside it, without walls, and only when its time has come. Copies of the scene follow.
TEST(TileGimmicks, turnIntoOtherCellsOnceInScenesThatRepeat) {
    GimmickRoom room("x", "'timePassed': true, 'passedTime': 10, 'changeTileType': 2, 'changeTileX': 5");
    GameManager::getInstance()->getProjectData()->getSceneData(1)->setHorizontalLoop(true);
    room.enter(1);
    EXPECT_EQ(room.layer()->getTileMapList()->count(), 3);
    room.run(2);
    EXPECT_EQ(room.tile()->getWallBit(), 15);
    room.run(4);
    EXPECT_EQ(room.counted(), 1);
    for (const TileMap* map : walk<TileMap>(room.layer()->getTileMapList())) {
        EXPECT_EQ(map->getTile2(5, 14)->getX(), 5);
        EXPECT_FALSE(map->getTile(5, 14));
    }
}

TEST(TileGimmicks, giveValuesToObjectsAndTakeThem) {
    const std::string toSelf =
        "'variableObjectId': -6, 'variableQualifierId': -2, 'variableId': 23, 'variableAssignOperator': ";
    const std::string toSingle =
        "'variableObjectId': 1, 'variableQualifierId': -1, 'variableId': 24, 'variableAssignOperator': ";
    const struct {
        std::string entry;
        int variable;
        double expected; // of 8
    } cases[] = {{toSelf + "0, 'assignValue': 5", 23, 5},
                 {toSelf + "4, 'assignValue': 0", 23, NAN},
                 {toSelf + "5, 'assignValue': 0.5", 23, NAN},
                 {toSelf + "1, 'variableAssignValueType': 2, 'randomMin': 3, 'randomMax': 3", 23, 11},
                 {toSelf + "1, 'variableAssignValueType': 1, 'assignVariableId': 101", 23, 10},
                 {toSelf + "1, 'variableAssignValueType': 1, 'assignVariableId': 999", 23, 8},
                 {toSingle + "3, 'assignValue': 3", 24, 24}};
    for (const auto& [entry, variable, expected] : cases) {
        GimmickRoom room("o", "'playerMoveType': 3, " + assigning("{" + entry + "}"));
        Object *hero = room.put(1, onTile - Vec2(0, 32)), *other = room.put(1, besideIt);
        room.play()->getVariableData(1, data::ObjectVariableSingleInstanceId)->setValue(hero->getInstanceId());
        room.play()->getCommonVariableData(101)->setValue(2);
        for (Object* object : {hero, other}) object->getPlayObjectData()->getVariableData(variable)->setValue(8);
        room.run(1);
        const double value = Room::variable(hero, variable);
        EXPECT_TRUE(value == expected || (std::isnan(value) && std::isnan(expected))) << entry << " gives " << value;
        EXPECT_EQ(Room::variable(other, variable), 8) << entry;
    }
}

TEST(TileGimmicks, askScriptsForValues) {
    GimmickRoom room("x", assigning("{'variableId': 100, 'assignValue': 1}, {'variableId': 101,"
                                    "'variableAssignValueType': 3, 'assignScript': '6 * 7'}"));
    FileUtils::getInstance()->addSearchPath(SOURCE_FOLDER "sample/Resources");
    ScriptEngineManager::getInstance()->setScriptEngine(ScriptingCore::getInstance());
    ScriptingCore::getInstance()->start();
    GameManager::getInstance()->initPlugins();
    room.run(1);
    EXPECT_EQ(room.counted(100), 1);
    EXPECT_EQ(room.counted(101), 42);
}
