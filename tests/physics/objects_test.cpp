#include "data/PlayData.h"
#include "Lib/object/ObjectMovement.h"
#include "physics/PhysicsGame.h"

using namespace cocos2d;
using namespace norv;

namespace {

const std::string affects = physicsSetting("'affectPhysics': true"),
                  isAffected = physicsSetting("'affectPhysics': true, 'physicsAffected': true");

} // namespace

TEST(PhysicsObjects, standOnWhatTheyFallOn) {
    const struct {
        const char* name;
        std::string setting, ground;
        float height; // of the feet
    } cases[] = {
        {"led by its program, on the floor", affects, body(disk, 500, 400, 20, 20), 448},
        {"led by its program, on a box", affects, body(rectangle, 80, 400, 80, 48), 400},
        {"moved by physics, on the floor", isAffected, body(disk, 500, 400, 20, 20), 448},
        {"moved by physics, on a box", isAffected, body(rectangle, 80, 400, 80, 48), 400},
        {"moved by physics, on a slope", isAffected, slope(40, 350, 200, 350), 350},
    };
    for (const auto& [name, setting, ground, height] : cases) {
        PhysicsGame game({placed(1, 120, 300), ground},
                         {object("'gravity': 2.5, 'group': 1, 'collideWithTileGroupBit': 1, " + setting)});
        for (int i = 0; i < 300; ++i) {
            game.turns(1);
            ASSERT_LT(game.at(1)->getPosition().y, height + 2) << name << " in frame " << i;
        }
        EXPECT_NEAR(game.at(1)->getPosition().y, height, 1) << name;
        if (height == 400) {
            EXPECT_NEAR(game.place(2).y, 424, 1) << name;
        }
    }
}

TEST(PhysicsObjects, pushPartsAndStopWhereTheseCannotGiveWay) {
    for (const std::string& setting : {affects, isAffected}) {
        PhysicsGame game({placed(1, 100, 448), body(rectangle, 160, 400, 48, 48), body(rectangle, 500, 400, 48, 48)},
                         {object("'gravity': 2.5, 'group': 1, 'horizontalMove': 2, 'collideWithTileGroupBit': 1, "
                                 "'collideWithObjectGroupBit': 7, " +
                                 setting)});
        game.at(1)->getObjectMovement()->setDirection({1, 0});
        float deepest = 0;
        for (int i = 0; i < 600; ++i) {
            game.turns(1);
            deepest = std::max(deepest, game.at(1)->getPosition().x + 16 - (game.place(2).x - 24));
        }
        EXPECT_LT(deepest, 4) << setting;
        EXPECT_NEAR(game.place(3).x, 584, 2) << setting; // at the wall
        EXPECT_NEAR(game.place(2).x, 536, 4) << setting;
    }
}

TEST(PhysicsObjects, pushBoxesFromTheFloorUpASlope) {
    PhysicsGame game({placed(1, 60, 448), body(rectangle, 100, 415, 32, 32), slope(220, 448, 520, 298)},
                     {object("'gravity': 0.5, 'group': 1, 'horizontalMove': 2, 'collideWithTileGroupBit': 1, "
                             "'collideWithObjectGroupBit': 7, " +
                             affects)},
                     "'gravityAccel': 0.5");
    game.turns(30);
    game.at(1)->getObjectMovement()->setDirection({1, 0});
    game.turns(200);
    EXPECT_GT(game.place(2).x, 400);
    EXPECT_LT(game.place(2).y, 360);
}

TEST(PhysicsObjects, crossBridgesOfPlanksAndRopes) {
    std::string banks; // to the left of x = 192 and to the right of 544, at y = 288
    for (const int column : {0, 1, 2, 3, 4, 5, 17, 18, 19}) {
        banks += (column ? ", '" : "'") + std::to_string(column) + ",9': {'tilesetId': 1, 'x': 0, 'y': 0}";
    }
    std::vector<std::string> planks;
    for (int i = 0; i < 8; ++i) planks.push_back(body(rectangle, 200 + 40.0f * i, 288, 40, 10));
    planks.push_back(pin(end("upper", -1, 200, 293), end("lower", 1, -20, 0)));
    for (int i = 1; i < 8; ++i) planks.push_back(pin(end("upper", i, 20, 0), end("lower", i + 1, -20, 0)));
    planks.push_back(pin(end("upper", 8, 20, 0), end("lower", -1, 520, 293)));
    const std::vector<std::string> ropes{
        rope("", end("connect", -1, 200, 291, "1") + ", " + end("connect", -1, 520, 291, "2"))};
    for (const bool isThirtyFrames : {false, true}) {
        for (const std::string& setting : {affects, isAffected}) {
            for (std::vector<std::string> parts : {planks, ropes}) {
                const std::string name =
                    setting + (parts.size() > 1 ? " on planks " : " on a rope ") + std::to_string(isThirtyFrames);
                parts.push_back(placed(1, 130, 288));
                PhysicsGame game(parts,
                                 {object("'gravity': 0.5, 'group': 1, 'horizontalMove': 1.5, "
                                         "'collideWithTileGroupBit': 1, " +
                                         setting)},
                                 "'gravityAccel': 0.5, 'layer1': {'name': 'Front', 'tile': {" + banks + "}}",
                                 isThirtyFrames);
                Object* hero = game.at(static_cast<int>(parts.size()));
                hero->getObjectMovement()->setDirection({1, 0});
                for (int i = 0; i < 600 && hero->getPosition().x < 520; ++i) {
                    game.turns(1);
                    ASSERT_LT(hero->getPosition().y, 300) << name << " at " << hero->getPosition().x;
                }
                EXPECT_GE(hero->getPosition().x, 520) << name;
            }
        }
    }
}

TEST(PhysicsObjects, keepTheirPartsWhereTheyAreWhenTheyChangeTheLayer) {
    const std::string parts = "'physicsPartList': [{" + body(disk, 40, -60, 20, 20, "", "'id': 1") + "}, {" +
                              pin(end("upper", 99999998, 0, 0), end("lower", 1, -50, 26), "'id': 2, 'priority': 1") +
                              "}, {" + body(disk, 0, 0, 9, 9, "", "'id': 3, 'priority': 3") + "}]";
    PhysicsGame game({placed(1, 300, 200)}, {object("'gravity': 0, 'group': 1, " + parts + ", " + affects)});
    Object* hero = game.at(1);
    ASSERT_EQ(hero->getPhysicsPartsList()->count(), 2); // no part has the priority 2
    EXPECT_EQ(hero->getPinAxisConnectedPhysicsBaseList()->count(), 2);
    game.turns(30);
    const Vec2 place = game.place(1);
    EXPECT_NE(place, Vec2(350, 150)); // it swings
    hero->setRemoveLayerMoveFlag(true);
    const RefPtr<Object> held = hero;
    hero->removeSelf(false, true, 0);
    EXPECT_EQ(game.part(1), nullptr);
    hero->setRemoveLayerMoveFlag(false);
    game.layer(2)->takeObjectOver(hero);
    const auto* moved = static_cast<PhysicsBase*>(game.layer(2)->getPhysicsObjectList()->getObjectAtIndex(0));
    ASSERT_NE(moved, nullptr);
    EXPECT_EQ(moved->getPosition(), Vec2(place.x, 480 - place.y));
    EXPECT_EQ(hero->getphysicsNode()->getPhysicsBody()->getCategoryBitmask(), 1 << 1);
}

// Nothing is torn apart or left behind, whoever moves the object.
TEST(PhysicsObjects, takeTheirPartsAlongWhenTheyArePutElsewhere) {
    const std::string parts = "'physicsPartList': [{" + body(rectangle, -10, -10, 20, 20, "", "'id': 1") + "}, {" +
                              pin(end("upper", 99999998, 0, 0), end("lower", 1, 0, 0), "'id': 2, 'priority': 1") + "}]";
    for (const char* setting : {"'affectPhysics': true", "'physicsAffected': true", "'followConnectedPhysics': true"}) {
        PhysicsGame game({placed(1, 100, 200)},
                         {object("'gravity': 0, 'group': 1, " + parts + ", " + physicsSetting(setting))},
                         "'gravityAccel': 0");
        const auto expectAt = [&](Vec2 place) {
            game.turns(5);
            EXPECT_LT(game.at(1)->getPosition().distance(place), 0.5f) << setting;
            EXPECT_LT(game.place(1).distance(place), 0.5f) << setting;
        };
        game.at(1)->placeAnew({400, 150});
        expectAt({400, 150});
        if (setting == std::string("'affectPhysics': true")) { // others take no place from variables
            game.at(1)->getPlayObjectData()->setSystemVariableData(data::ObjectVariableX, 200);
            game.turns(1);
            EXPECT_LT(game.place(1).distance({200, 150}), 0.5f) << "in the same frame";
            game.at(1)->placeAnew({400, 150});
        }
        EXPECT_TRUE(game.manager()->saveData());
        game.at(1)->placeAnew({430, 150});
        expectAt({430, 150});
        game.manager()->getPlayData()->getCommonSwitchData(data::ProjectSwitchLoadFile)->setValue(true);
        game.turns(1);
        while (!game.scene() || game.manager()->isSceneChanging()) game.turns(1);
        expectAt({400, 150});
    }
}
