#include "action/Conditions.h"
#include "Lib/tiles/Slope.h"
#include "walls/Room.h"

using namespace norv;

namespace {

std::string wallBit(int sides, const std::string& others = "") {
    return with(others, "'wallBit': " + std::to_string(sides));
}

} // namespace

// An object stands on the floor and leans against the wall on its right.
TEST(WallConditions, knowWhichSidesTouchTiles) {
    const std::string own = "'useTileGroup': true, 'tileGroup': ";
    const struct {
        const char* name;
        int type;
        const char* member;
        std::string fields;
        bool holds, holdsForPlayer; // the player steers to the left
    } cases[] = {
        {"touches the floor", 0, "wallTouched", wallBit(8), true, true},
        {"touches the wall or a ceiling", 0, "wallTouched", wallBit(5), true, true},
        {"touches no wall on its left", 0, "wallTouched", wallBit(2), false, false},
        {"by the group of the tile", 0, "wallTouched", wallBit(8, own + "0"), true, true},
        {"by another group", 0, "wallTouched", wallBit(8, own + "3"), false, false},
        {"nothing above", 1, "noWall", wallBit(1), true, true},
        {"a floor below", 1, "noWall", wallBit(9), false, false},
        {"a wall on one side is enough", 1, "noWall", wallBit(6), false, false},
        {"nothing on the left", 1, "noWall", wallBit(2), true, true},
        {"no side at all", 1, "noWall", wallBit(16), false, false},
        {"the floor counts on all sides that are asked for", 1, "noWall", wallBit(10), false, false},
        {"a wall ahead", 2, "wallAhead", wallBit(4), true, false},
        {"none ahead on the left", 3, "noWallAhead", wallBit(2), true, true},
        {"one ahead on the right", 3, "noWallAhead", wallBit(4), false, false},
    };
    for (const int definition : {1, 2}) {
        const Room room({".....#", ".....#", "######"}, {solid(), solid("'operatable': true")});
        Object* object = room.put(definition, {140, 34});
        room.go(object, {8, -4});
        object->setInputDirectionId(4);
        for (const auto& [name, type, member, fields, holdsAlways, holdsForPlayer] : cases) {
            EXPECT_EQ(holds(object, condition(type, member, fields)), definition == 1 ? holdsAlways : holdsForPlayer)
                << name << ", definition " << definition;
        }
        object->setInputDirectionId(9);
        EXPECT_TRUE(holds(object, condition(2, "wallAhead", wallBit(4)))) << "steers up and right";
    }
}

TEST(WallConditions, takeSlopesForFloorsAndCeilingsOnly) {
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    const auto slope = [&](int direction, int kind) {
        return holds(hero, condition(21, "slopeTouched",
                                     "'directionType': " + std::to_string(direction) +
                                         ", 'downwardType': " + std::to_string(kind)));
    };
    EXPECT_TRUE(slope(3, 2)) << "nothing is asked for";
    EXPECT_FALSE(slope(2, 2));

    const cocos2d::RefPtr<Slope> rising = Slope::create({0, 100}, {100, 50}, false, false, hero->getSceneData());
    hero->getSlopeTouchedList().push_back(rising);
    hero->setSlopeBit(1 | 2);
    EXPECT_TRUE(slope(1, 0) && slope(2, 0) && slope(1, 2));
    EXPECT_FALSE(slope(0, 0)) << "it is above";
    EXPECT_FALSE(slope(1, 1)) << "it rises";
    EXPECT_FALSE(holds(hero, condition(1, "noWall", wallBit(1))));
    EXPECT_TRUE(holds(hero, condition(1, "noWall", wallBit(2))));
    hero->getSlopeTouchedList().clear();
}

// Object 1 touches 2, of its own kind, on the left and 3, an enemy, above.
TEST(WallConditions, knowWhichObjectsAnObjectTouches) {
    const ObjectWorld world({object(), object("'group': 1")}, {placed(1, 0, 0), placed(1, 0, 0), placed(2, 0, 0)});
    Object* hero = world.at(1);
    hero->getLeftWallObjectList().push_back(world.at(2));
    hero->getUpWallObjectList().push_back(world.at(3));
    const struct {
        int type;
        const char* fields;
        int touchedSides; // when each side is asked for alone
    } cases[] = {
        {4, "'objectType': 0, 'objectGroup': -1", 1 | 2},  {4, "'objectType': 0, 'objectGroup': 1", 1},
        {4, "'objectType': 1, 'objectId': 1", 2},          {4, "'objectType': 1, 'objectId': -3", 1 | 2},
        {4, "'objectType': 1, 'objectId': -2", 0},         {4, "'objectType': 1, 'objectId': -1", 0},
        {4, "'objectType': 2, 'objectGroup': -1", 0},      {23, "'objectType': 0, 'objectTypeByType': 0", 1 | 2},
        {23, "'objectType': 0, 'objectTypeByType': 1", 2}, {23, "'objectType': 0, 'objectTypeByType': 2", 1},
        {23, "'objectType': 0, 'objectTypeByType': 3", 0}, {23, "'objectType': 1, 'objectId': 2", 1},
        {23, "'objectType': 1, 'objectId': -2", 0},        {23, "'objectType': 2, 'objectId': -1", 1 | 2},
    };
    for (const auto& [type, fields, touchedSides] : cases) {
        int sides = 0;
        for (const int side : {1, 2, 4, 8}) {
            const bool isTouched = holds(hero, condition(type, type == 4 ? "objectWallTouched" : "noObjectWallTouched",
                                                         wallBit(side, fields))) == (type == 4);
            if (isTouched) sides |= side;
        }
        EXPECT_EQ(sides, touchedSides) << "type " << type << ": " << fields;
    }
}

TEST(WallConditions, wantAllObjectsToBeBuried) {
    const ObjectWorld world({object(), object()}, {placed(1, 0, 0), placed(2, 0, 0), placed(2, 0, 0)});
    const auto isBuried = [&](int objectId) {
        return holds(world.at(1), condition(22, "buriedInWall", "'objectId': " + std::to_string(objectId)));
    };
    world.at(2)->setBuriedInWallFlag(true);
    EXPECT_FALSE(isBuried(2));
    world.at(3)->setBuriedInWallFlag(true);
    EXPECT_TRUE(isBuried(2) && isBuried(-3));
    EXPECT_FALSE(isBuried(-2));
    for (const int missing : {-1, 0, 77, -9}) EXPECT_FALSE(isBuried(missing)) << missing;
}
