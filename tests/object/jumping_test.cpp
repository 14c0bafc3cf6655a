#include "action/Conditions.h"
#include "object/Mover.h"
#include "physics/PhysicsBody.h"

#include <limits>

using namespace norv;
using cocos2d::Vec2;

namespace {

const std::string jumper = "'gravity': 100, 'jumpInitialSpeed': 10, 'horizontalMove': 2, 'actionList': " +
                           listed({action(), action("'jumpable': true")});

} // namespace

// The jump rises by 9.5 + 9 + 8.5 ... up to 95 units.
TEST(Jumping, risesAndFallsBySteadyGravity) {
    for (const bool thirtyFrames : {false, true}) {
        SCOPED_TRACE(thirtyFrames);
        Mover mover(jumper, thirtyFrames);
        const auto sixtieths = [&](int count) { return mover.frames(thirtyFrames ? count / 2 : count); };
        mover.hero->setup(2, 6, -1, false);
        EXPECT_WAY(sixtieths(2), 0, 18.5f);
        EXPECT_TRUE(mover.hero->getJumping() && mover.hero->getJumpStarted() && !mover.hero->getFalling());
        EXPECT_WAY(sixtieths(16), 0, 94.5f - 18.5f);
        EXPECT_FALSE(mover.hero->getJumpTop());
        EXPECT_WAY(sixtieths(2), 0, 0.5f);
        EXPECT_TRUE(mover.hero->getJumpTop());
        EXPECT_FALSE(mover.hero->getJumping());
        EXPECT_WAY(sixtieths(20), 0, -105);
        EXPECT_TRUE(mover.hero->getFalling());
        EXPECT_FALSE(mover.hero->getJumpTop()) << "it holds for one frame";
    }
}

// The links rest behind the beginning of a wait, and time may lead to another action that waits for the top.
TEST(Jumping, showsItsTopToTheLinksInEachFrame) {
    const std::string top = "'changeConditionType': 0, 'linkConditionList': " + listed({condition(19)});
    for (int time = 15; time < 25; ++time) { // the top is reached after some 20 frames
        const std::string pauses = commands({wait(time * 5), wait(600)});
        const std::string later = "'priority': 1, 'changeConditionType': 0, 'linkConditionList': " +
                                  listed({condition(16, "waitTime", "'time': " + std::to_string((time - 0.5) / 60))});
        for (const std::string& members :
             {"'actionList': " + listed({action("'jumpable': true, " + pauses), action(), action()}) +
                  ", 'actionLinkList': " + listed({actionLink(1, 3, top)}),
              "'actionList': " + listed({action("'jumpable': true"), action(), action()}) + ", 'actionLinkList': " +
                  listed({actionLink(1, 2, later), actionLink(1, 3, top), actionLink(2, 3, top)})}) {
            ObjectWorld world({object("'gravity': 100, 'jumpInitialSpeed': 10, " + members)}, {placed(1, 300, 200)},
                              "'gravityAccel': 0.5, 'gravityDirection': 180");
            world.frames(30);
            EXPECT_EQ(world.at(1)->getCurrentObjectAction()->getId(), 3) << time << ": " << members;
        }
    }
}

TEST(Jumping, followsTheSpeedOfTheGame) {
    Mover mover(jumper);
    mover.hero->setup(2, 6, -1, false);
    EXPECT_WAY(mover.frames(10), 0, 72.5f); // and then at 5 a frame
    EXPECT_WAY(mover.frames(3, 0), 0, 0);
    EXPECT_TRUE(mover.hero->getJumping());
    EXPECT_WAY(mover.frames(1, 0.5f), 0, 2.375f) << "half of the speed, a quarter of the gravity";
    EXPECT_WAY(mover.frames(1), 0, 4.25f);
}

TEST(Jumping, endsEvenIfTheObjectTurnsMeanwhile) {
    const std::string jumps = listed({action(), action("'jumpable': true, 'ignoreMoveInput': true")});
    const std::string upright =
        listed({action(), action("'jumpable': true, 'reflectGravityToDisplayDirection': true")});
    for (const std::string& kind :
         {"'moveType': 1, 'rightTurn': 3, 'actionList': " + jumps, "'moveType': 0, 'actionList': " + upright}) {
        Mover mover("'gravity': 100, 'jumpInitialSpeed': 10, " + kind);
        mover.movement->setInputDirection({1, 0});
        mover.hero->setup(2, 6, -1, false);
        mover.world.frames(50);
        EXPECT_GT(mover.hero->getPosition().y, 200) << kind;
    }
}

TEST(Jumping, isLimitedByGroundWaterAndAction) {
    const struct {
        const char* name;
        const char* action;
        float ground, water, firstWay;
    } cases[] = {
        {"springy ground", "'jumpSpeed': 100", 5, 0, 14.5f},
        {"half of the power", "'jumpSpeed': 50", 0, 0, 4.5f},
        {"water slows kick and gravity", "'jumpSpeed': 100", 0, 60, 3.8f},
        {"more than full water", "'jumpSpeed': 100", 0, 120, 0},
        {"weightless", "'jumpSpeed': 100, 'ignoreGravity': true, 'gravity': 100", 0, 0, 10},
        {"lighter", "'jumpSpeed': 100, 'ignoreGravity': true, 'gravity': 40", 0, 0, 9.7f},
        {"a customised jump without a held key", "'jumpSpeed': 100, 'enableCustomizedJump': true", 0, 0, 9.5f},
    };
    for (const auto& [name, actionMembers, ground, water, firstWay] : cases) {
        SCOPED_TRACE(name);
        Mover mover("'gravity': 100, 'jumpInitialSpeed': 10, 'affectInputDuration300': 60, 'actionList': " +
                    listed({action(), action(std::string("'jumpable': true, ") + actionMembers)}));
        mover.movement->getWallJump().current = ground;
        mover.world.scene->getWater()->setWater(water);
        mover.hero->setup(2, 6, -1, false);
        EXPECT_WAY(mover.frames(1), 0, firstWay);
    }
}

TEST(Falling, stopsGettingFasterAtItsLimit) {
    for (const bool thirtyFrames : {false, true}) {
        SCOPED_TRACE(thirtyFrames);
        Mover mover("'gravity': 100, 'limitFalldownAmount': true, 'maxFalldownAmount': 4", thirtyFrames);
        EXPECT_WAY(mover.frames(thirtyFrames ? 10 : 20), 0, -18 - 12 * 4);
        EXPECT_EQ(mover.movement->getVertVelocity(), Vec2(0, -4));
        EXPECT_WAY(mover.frames(1, 0.5f), 0, thirtyFrames ? -4 : -2) << "in slow motion";
    }
}

TEST(Falling, endsOnTheFloor) {
    Mover mover(jumper);
    mover.frames(4);
    EXPECT_TRUE(mover.hero->getFalling() && !mover.hero->getFloor());
    mover.hero->setTileWallBit(8);
    mover.frames(1);
    EXPECT_TRUE(mover.hero->getFloor() && mover.hero->getFloorTile() && !mover.hero->getFloorSlope());
    EXPECT_FALSE(mover.hero->getFalling());
    EXPECT_WAY(mover.frames(5), 0, 0) << "it doesn't creep into the floor";

    mover.hero->setup(2, 6, -1, false);
    EXPECT_WAY(mover.frames(1), 0, 9.5f);
    EXPECT_FALSE(mover.hero->getFloor()) << "though it touches it still";
    mover.hero->setTileWallBit(0);
    mover.frames(1);
    mover.hero->setTileWallBit(8);
    mover.frames(1);
    EXPECT_TRUE(mover.hero->getFloor()) << "another one, on the way up";
}

TEST(Falling, isMovingAlongGravityWhereverItPoints) {
    Mover mover(jumper);
    const struct {
        Vec2 gravity, velocity;
        bool falls;
    } cases[] = {{{0, 1}, {0, 5}, true},   {{0, 1}, {0, -5}, true},  {{1, 0}, {5, 0}, true},
                 {{1, 0}, {-5, 0}, false}, {{0, -1}, {0, 5}, false}, {{0, 0}, {0, -5}, false}};
    for (const auto& [gravity, velocity, falls] : cases) {
        mover.world.scene->getGravity()->setGravity(gravity);
        mover.movement->setVertVelocity(velocity);
        mover.frames(1);
        EXPECT_EQ(mover.hero->getFalling(), falls) << gravity.x << ", " << gravity.y << ": " << velocity.y;
    }
}

TEST(Falling, knowsTheSideOfTheFloor) {
    const struct {
        Vec2 gravity;
        int side;
    } cases[] = {{{0, -1}, 8}, {{5, -1}, 8}, {{-5, -1}, 2}, {{0, 1}, 1}, {{5, 1}, 4},
                 {{-5, 1}, 2}, {{1, 0}, 4},  {{-1, 0}, 2},  {{0, 0}, 0}};
    for (const auto& [gravity, side] : cases) {
        EXPECT_EQ(getFloorSide(gravity), side) << gravity.x << ", " << gravity.y;
    }
}

TEST(Jumping, endsAtTheCeilingUnlessTheObjectClingsToIt) {
    const struct {
        const char* name;
        const char* members;
        int tiles, slopes;
        bool hasObjectAbove, falls;
    } cases[] = {
        {"a tile", "'fallOnCollideWithWall': true", 1, 0, false, true},
        {"a slope", "'fallOnCollideWithWall': true", 0, 1, false, true},
        {"a wall beside it", "'fallOnCollideWithWall': true", 6, 0, false, false},
        {"an object", "'fallOnCollideWithHitbox': true", 0, 0, true, true},
        {"clinging", "'fallOnCollideWithWall': false, 'fallOnCollideWithHitbox': false", 1, 1, true, false},
    };
    for (const auto& [name, members, tiles, slopes, hasObjectAbove, falls] : cases) {
        SCOPED_TRACE(name);
        Mover mover(members + (", " + jumper));
        mover.hero->setup(2, 6, -1, false);
        mover.frames(4);
        mover.hero->setTileWallBit(tiles);
        mover.hero->setSlopeBit(slopes);
        if (hasObjectAbove) mover.hero->getUpWallObjectList().push_back(mover.hero);
        EXPECT_WAY(mover.frames(1), 0, falls ? -1 : 7.5f);
        EXPECT_EQ(mover.hero->getJumping(), !falls);
        mover.hero->getUpWallObjectList().clear();
    }
}

TEST(Falling, pushesLooseBodiesOnly) {
    Mover mover("'gravity': 0, 'horizontalMove': 2");
    const auto createNode = [](float mass) {
        cocos2d::Node* node = cocos2d::Node::create();
        cocos2d::PhysicsBody* body = cocos2d::PhysicsBody::create();
        body->addShape(cocos2d::PhysicsShapeBox::create({10, 10}, {0.1f, 0.5f, 0.5f}));
        body->setMass(mass);
        node->setPhysicsBody(body);
        return node;
    };
    const cocos2d::RefPtr<cocos2d::Node> own = createNode(cocos2d::PHYSICS_INFINITY), light = createNode(2),
                                         heavy = createNode(cocos2d::PHYSICS_INFINITY);
    mover.hero->setphysicsNode(own.get());
    mover.hero->getHitPhysicsObjList().push_back({{1, 0}, light->getPhysicsBody()});
    mover.hero->getHitPhysicsObjList().push_back({{1, 0}, heavy->getPhysicsBody()});
    mover.movement->setDirection({-1, 0});
    mover.frames(1);
    EXPECT_EQ(light->getPhysicsBody()->getVelocity(), Vec2()) << "the object leaves it";
    mover.movement->setDirection({1, 0});
    mover.frames(1);
    EXPECT_WAY(light->getPhysicsBody()->getVelocity(), 2 * 60 * 0.5f, 0); // half of its own speed, by the friction
    EXPECT_EQ(heavy->getPhysicsBody()->getVelocity(), Vec2());
}
