#include "action/Commands.h"
#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/SwitchVariableAssignData.h"
#include "Lib/animation/Player.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectTakeoverStatesData.h"
#include "object/World.h"

#include <cmath>

using namespace norv;
using cocos2d::Rect;
using cocos2d::RefPtr;
using cocos2d::Vec2;

// --- creation ---

TEST(ObjectCreation, takesPlaceDirectionAndIdsFromThePlacement) {
    ObjectWorld world({object("'initialDisplayDirectionFlag': true, 'initialDisplayDirection': 270")},
                      {placed(1, 100, 200), placed(1, 300, 200,
                                                   "'initialDisplayDirectionFlag': true,"
                                                   "'initialDisplayDirection': 90, 'scalingX': 50")});
    Object* first = world.at(1);
    Object* second = world.at(2);
    ASSERT_TRUE(first && second);
    EXPECT_EQ(first->getPosition(), Vec2(100, 200));
    EXPECT_EQ(first->getMoveDirection(), 4) << "by the definition";
    EXPECT_EQ(second->getMoveDirection(), 6) << "the placement wins";
    EXPECT_EQ(second->getScaleX(), 0.5f);
    EXPECT_EQ(first->getScenePartsId(), 1u);
    EXPECT_EQ(world.variable(first, data::ObjectVariableInstanceCount), 2);

    Object* created = world.create(1, {10, 20});
    EXPECT_GT(created->getInstanceId(), 0);
    EXPECT_NE(created->getInstanceId(), second->getInstanceId());
    EXPECT_FALSE(created->getScenePartObjectData());
}

TEST(ObjectCreation, failsForADefinitionThatIsGone) {
    ObjectWorld world({object()}, {placed(7, 0, 0)});
    EXPECT_FALSE(world.at(1));
    EXPECT_FALSE(world.create(7, {}));
}

TEST(ObjectCreation, bringsUpObjectsWithoutAnimationOrActions) {
    ObjectWorld world({object("'animationId': 9"), object("'actionList': []")}, {placed(1, 10, 20), placed(2, 30, 40)});
    world.frames(2);
    EXPECT_EQ(world.at(1)->getPosition(), Vec2(10, 20));
    EXPECT_FALSE(world.at(1)->getPlayer());
    world.at(1)->setPosition(10.7f, 20.2f);
    EXPECT_EQ(world.at(1)->getDispPosition(), Vec2(10, 21)) << "whole units in engine coordinates";
    world.at(2)->playAction(1, 6, -1);
    world.at(2)->removeSelf(true, false, 0);
    EXPECT_FALSE(world.at(2));
}

// --- positions ---

TEST(ObjectPosition, isRoundedOnItsWayToThePlayer) {
    ObjectWorld world({object()}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    hero->setPosition(10.123456f, 20);
    EXPECT_EQ(hero->getPosition(), Vec2(10.1235f, 20));
    hero->addPosition({3, 4});
    EXPECT_NEAR(hero->getPosition().x, 13.1235f, 1e-4f);
    EXPECT_NEAR(hero->getPosition().y, 16, 1e-4f) << "engine axes point upward";
}

TEST(ObjectPosition, staysWhereAnObjectWalksToAndFro) {
    ObjectWorld world({object()}, {placed(1, 2888, 200)});
    for (int frame = 0; frame < 24000; ++frame) world.at(1)->addPosition({frame % 120 < 60 ? 0.7f : -0.7f, 0});
    EXPECT_NEAR(world.at(1)->getPosition().x, 2888, 0.1f);
}

TEST(ObjectPosition, leadsToCentreFootAndRectangleOfThePicture) {
    ObjectWorld world({object()}, {placed(1, 100, 200)}); // 32 × 48, standing on its position
    Object* hero = world.at(1);
    EXPECT_EQ(hero->getRect(), Rect(84, 152, 32, 48));
    EXPECT_EQ(hero->getCenterPosition(), Vec2(100, 176));
    EXPECT_EQ(hero->getFootPosition(), Vec2(100, 200));
    hero->setScale({2, 2});
    EXPECT_EQ(hero->getRect(), Rect(68, 104, 64, 96));
    EXPECT_EQ(hero->getFootPosition(), Vec2(100, 176)) << "by half of the height without scale";
}

// --- variables that work both ways ---

TEST(ObjectVariables, moveTheObjectWhenTheyAreWritten) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    world.frames(1);
    hero->getPlayObjectData()->setSystemVariableData(data::ObjectVariableX, 300);
    hero->getPlayObjectData()->setSystemVariableData(data::ObjectVariableScalingX, 108);
    world.frames(1);
    EXPECT_EQ(hero->getPosition(), Vec2(300, 200));
    EXPECT_EQ(hero->getOldPosition(), Vec2(300, 200)) << "walls see no way from the old place";
    EXPECT_EQ(hero->getScaleX(), 1.08F);
    EXPECT_EQ(world.variable(hero, data::ObjectVariableVelocityX), 0);
    hero->setPosition(50, 60);
    world.frames(1);
    EXPECT_EQ(world.variable(hero, data::ObjectVariableX), 50);
    EXPECT_EQ(world.variable(hero, data::ObjectVariableY), 60);
    EXPECT_EQ(world.variable(hero, data::ObjectVariableScalingX), 108) << "as it was written, not 108.00001";
}

TEST(ObjectVariables, addSumsToThePlaceWhereTheObjectStands) {
    using Change = data::SwitchVariableAssignData;
    const struct {
        const char* name;
        std::vector<std::pair<int, double>> changes; // of X, in one frame
        float end;
    } cases[] = {
        {"a sum", {{Change::Add, 5}}, 107},
        {"a sum and a difference", {{Change::Add, 5}, {Change::Subtract, 1}}, 106},
        {"nothing is added", {{Change::Add, 0}}, 102},
        {"a place", {{Change::Assign, 300}}, 300},
        {"a sum to a place", {{Change::Add, 7}, {Change::Assign, 300}, {Change::Add, 5}}, 305},
        {"a product", {{Change::Multiply, 3}}, 300},
    };
    for (const auto& [name, changes, end] : cases) {
        SCOPED_TRACE(name);
        ObjectWorld world({object("'horizontalMove': 2")}, {placed(1, 100, 200)});
        Object* hero = world.at(1);
        world.frames(1);
        hero->getObjectMovement()->setDirection({1, 0});
        data::PlayVariableData* x = hero->getPlayObjectData()->getVariableData(data::ObjectVariableX);
        for (const auto& [change, operand] : changes)
            GameManager::getInstance()->assignVariableData(change, x, operand);
        world.frames(1);
        EXPECT_EQ(hero->getPosition().x, end);
        EXPECT_EQ(x->getValue(), end);
        world.frames(1);
        EXPECT_EQ(hero->getPosition().x, end + 2) << "once";
    }
}

TEST(ObjectVariables, tellTheSpeedOfAnObjectThatIsStoppedAndMovedOn) {
    ObjectWorld world({object("'horizontalMove': 2")}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    for (int i = 0; i < 4; ++i) {
        hero->getObjectMovement()->setDirection({1, 0});
        hero->objectUpdateBefore(1 / 60.0f);
        hero->getObjectMovement()->resetX(); // as a moving wall does
        hero->objectUpdateAfter(1 / 60.0f);
        EXPECT_EQ(world.variable(hero, data::ObjectVariableVelocityX), 2);
    }
}

TEST(ObjectVariables, outliveTheObject) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    Object* first = world.at(1);
    world.frames(1);
    const cocos2d::RefPtr<data::PlayObjectData> record = first->getPlayObjectData();
    Object* next = world.create(1, {0, 70});
    next->setPlayObjectData(record);
    first->removeSelf(false, false, 0);
    cocos2d::AutoreleasePool::getInstance().clear();
    record->setSystemVariableData(data::ObjectVariableX, 50);
    world.frames(1);
    EXPECT_EQ(next->getPosition().x, 50) << "it belongs to the one that took it over";
    next->setPosition(50, 90);
    world.frames(1);
    next->removeSelf(false, false, 0);
    cocos2d::AutoreleasePool::getInstance().clear();
    EXPECT_EQ(record->getVariableData(data::ObjectVariableX)->getValue(), 50);
    EXPECT_EQ(record->getVariableData(data::ObjectVariableY)->getValue(), 90) << "first read after the object has left";
}

TEST(ObjectSwitches, takeEffectWhenCommandsOrScriptsWriteThem) {
    for (const bool isInFrame : {false, true}) { // or between two frames
        SCOPED_TRACE(isInFrame);
        ObjectWorld world({object("'invincibleOnDamaged': true, 'invincibleDuration300': 60")}, {placed(1, 100, 200)});
        Object* hero = world.at(1);
        const auto write = [&](int id, bool on) {
            if (isInFrame) hero->objectUpdateBefore(1 / 60.0f);
            hero->getPlayObjectData()->getSwitchData(id)->setValue(on);
            if (isInFrame) hero->objectUpdateAfter(1 / 60.0f);
            world.frames(2);
        };
        write(data::ObjectSwitchInvincible, true);
        EXPECT_TRUE(hero->isInvincible());
        write(data::ObjectSwitchDisabled, true);
        EXPECT_FALSE(hero->getPlayerVisible());
        write(data::ObjectSwitchDisabled, false);
        EXPECT_TRUE(hero->getPlayerVisible());
    }
}

TEST(ObjectVariables, turnTheObjectToTheNextDirectionThatItsMotionHas) {
    const std::string sides = boxAnimation(
        "'motionList': " + listed({boxMotion("'directionList': " + listed({boxDirection("'directionBit': 16"),
                                                                           boxDirection("'directionBit': 64")}))}));
    ObjectWorld world({object("'animationId': 1")}, {placed(1, 100, 200)}, "", "'animationList': " + listed({sides}));
    Object* hero = world.at(1);
    hero->setDispDirection(6);
    world.frames(1);
    ASSERT_EQ(world.variable(hero, data::ObjectVariableDisplayDirection), 90);
    hero->getPlayObjectData()->setSystemVariableData(data::ObjectVariableDisplayDirection, 91);
    world.frames(1);
    EXPECT_EQ(hero->getDispDirection(), 4) << "3, 2 and 1 aren't drawn";
    EXPECT_EQ(world.variable(hero, data::ObjectVariableDisplayDirection), 270);
}

// --- the frame ---

TEST(ObjectFrame, isTheOnlyOneOfAnObjectThatIsPlacedWithoutHp) {
    const std::string count = change("'variableId': 60, 'variableAssignOperator': 1, 'assignValue': 1");
    ObjectWorld world({object("'hp': 0, 'disappearWhenHp0': true, 'actionList': " +
                              listed({action(commands({count, wait(5), count}))}))},
                      {placed(1, 100, 200)}, "", "'variableList': [{'id': 60, 'name': 'Actions'}]");
    world.frames(5);
    EXPECT_EQ(data::play()->getCommonVariableData(60)->getValue(), 1);
    EXPECT_EQ(world.layer()->getObjectList()->count(), 0);
}

TEST(ObjectFrame, restsWhileTheObjectWaitsOrIsDisabled) {
    ObjectWorld world({object("'horizontalMove': 2")}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    hero->getObjectMovement()->setDirection({1, 0});
    const struct {
        const char* name;
        int wait;
        float dt;
        int frames;
        float moved;
    } cases[] = {
        {"10 ticks are one frame of rest: the second one runs", 10, 1 / 60.0f, 2, 2},
        {"at half speed twice as long, with the halves of ticks", 10, 1 / 120.0f, 3, 0},
        {"below a tick a frame it ends all the same", 2, 1 / 600.0f, 3, 0},
        {"a negative wait lasts until told", -1, 1 / 60.0f, 100, 0},
    };
    for (const auto& [name, wait, dt, frames, moved] : cases) {
        const float before = hero->getPosition().x;
        hero->setWaitDuration300(wait);
        world.frames(frames, dt);
        EXPECT_FLOAT_EQ(hero->getPosition().x - before, moved) << name;
    }
    hero->setWaitDuration300(0);
    hero->setDisabled(true);
    const int frames = hero->getFrameCount();
    const float before = hero->getPosition().x;
    world.frames(1);
    EXPECT_EQ(hero->getPosition().x, before);
    EXPECT_EQ(hero->getFrameCount(), frames + 1);
}

TEST(ObjectFrame, runsSlowerInAHitStopAndThenAsBefore) {
    ObjectWorld world({object("'horizontalMove': 6")}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    hero->getObjectMovement()->setDirection({1, 0});
    hero->setDioExecuting(true);
    hero->setDioGameSpeed(0.5f);
    world.frames(2);
    EXPECT_FLOAT_EQ(hero->getPosition().x, 106) << "without length it covers two frames";
    EXPECT_FALSE(hero->getDioExecuting());
    hero->setDisabled(true); // resting frames don't multiply the time scale either
    world.frames(2);
    hero->setDisabled(false);
    world.frames(1);
    EXPECT_FLOAT_EQ(hero->getPosition().x, 112);
    EXPECT_EQ(hero->getTimeScale(), 1);
}

TEST(ObjectFrame, placesTheObjectHalfWayBetweenTwoWallPasses) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    hero->setPremoveObjectPosition({100, 200});
    hero->setPosition(110, 200);
    hero->placeForWallPass({0, 2});
    EXPECT_EQ(hero->getPosition(), Vec2(105, 200));
    hero->setPosition(104, 200); // a wall pushed it back
    hero->placeForWallPass({1, 2});
    EXPECT_EQ(hero->getPosition(), Vec2(109, 200));
    EXPECT_EQ(hero->getPassedFramePosition(), Vec2(104, 200));
}

TEST(ObjectFrame, wrapsInScenesThatRepeat) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    hero->setOldPosition({5, 200});
    hero->setPosition(-10, 200);
    hero->loopHorizontal(false);
    EXPECT_EQ(hero->getPosition(), Vec2(630, 200));
    EXPECT_EQ(hero->getOldPosition(), Vec2(645, 200)) << "its move stays 15 to the left";
    hero->setPosition(630, 1000);
    hero->loopVertical(false);
    EXPECT_EQ(hero->getPosition(), Vec2(630, 40));
}

// --- small rules ---

TEST(ObjectRules, snapsTheNearestCornerOfTheWallsToTheTileGrid) {
    ObjectWorld world({object()}, {placed(1, 63, 68)}); // walls from 47, 20 to 79, 68
    Object* hero = world.at(1);
    hero->setNeedAbsorbToTileCorners(true);
    world.frames(1);
    EXPECT_EQ(hero->getPosition(), Vec2(48, 64));
    EXPECT_EQ(world.variable(hero, data::ObjectVariableY), 64);
}

TEST(ObjectRules, remembersADeepPushForSomeFrames) {
    ObjectWorld world({object()}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    hero->setBuriedInWallFlag(true, 3);
    hero->setBuriedInWallFlag(true, 10); // ignored
    std::string buried;
    for (int i = 0; i < 4; ++i) {
        hero->updateBurieInWall();
        buried += hero->isBuriedInWall() ? "1" : "0";
    }
    EXPECT_EQ(buried, "1100");
}

TEST(ObjectRules, bendsDirectionsByTheObjectsOwnSteps) {
    ObjectWorld world({object("'horizontalMove': 2, 'verticalMove': 1"),
                       object("'horizontalMove': 2, 'verticalMove': 1, 'diagonalMoveWithPolar': true")},
                      {placed(1, 0, 0), placed(2, 0, 0)});
    EXPECT_EQ(world.at(1)->directionCorrection({1, 0}), Vec2(1, 0));
    const Vec2 bent = world.at(1)->directionCorrection({1, 1});
    EXPECT_NEAR(bent.x, 0.5f, 1e-3f);
    EXPECT_EQ(bent.y, 1);
    EXPECT_NEAR(world.at(2)->directionCorrection({1, 1}).length(), 1, 1e-5f);
    world.at(1)->getObjectMovement()->getWallMoveSpeed().init(-1.5f); // leaves 0.5 and -0.5
    EXPECT_GT(world.at(1)->directionCorrection({1, 0}).x, 0);
    EXPECT_LT(world.at(1)->directionCorrection({0, 1}).y, 0);
}

// --- into the next scene ---

TEST(ObjectTakeoverStates, holdWhatAPlacedObjectTakesAlong) {
    ObjectWorld world({object("'actionList': " + listed({action(), action()}))}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    hero->playAction(2, 4, -1);
    const RefPtr<ObjectTakeoverStatesData> states = ObjectTakeoverStatesData::create(hero);
    ASSERT_TRUE(states);
    EXPECT_EQ(states->getActionNo(), 2);
    EXPECT_EQ(states->getPosition(), Vec2(100, 200));
    EXPECT_EQ(states->getScenePartsId(), 1u);
    EXPECT_EQ(states->getDispDirection(), 4);
    EXPECT_EQ(states->getPlayObjectData(), hero->getPlayObjectData());
    EXPECT_FALSE(ObjectTakeoverStatesData::create(world.create(1, {}))) << "it was not placed";
}
