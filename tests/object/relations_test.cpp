#include "action/Commands.h"
#include "data/ObjectCommandData.h"
#include "data/PlayData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/GuiManager.h"
#include "Lib/geometry/FollowPath.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/ObjectSetNode.h"
#include "Lib/walls/ObjectCollision.h"
#include "object/World.h"

using namespace norv;
using cocos2d::RefPtr;
using cocos2d::Vec2;

namespace {

data::ObjectData* follower(const std::string& members) {
    return data::ObjectData::create(Parsed("{'id': 1, " + members + "}"));
}

// An object that carries another one while its switch is on. Switch 2000 is its own.
std::string carrier(const std::string& settingMembers = "") {
    const std::string setting =
        with(settingMembers, "'objectId': 2, 'objectSwitch': true, 'objectSwitchId': 2000, 'systemSwitchId': -1,"
                             "'positionType': 0, 'connectionId': -1, 'adjustX': 10, 'adjustY': 0");
    return object("'connectSettingFlag': true, 'connectSettingList': " + listed({setting}) +
                  ", 'switchList': [{'id': 2000, 'name': 'Carry', 'initialValue': false}]");
}

} // namespace

// --- parents and children ---

TEST(ObjectChildren, followTheirParentAtOnce) {
    ObjectWorld world({object(), object("'followType': 1, 'takeoverScaling': true, 'takeoverDispDirection': true")},
                      {placed(1, 100, 200), placed(2, 0, 0)});
    Object *parent = world.at(1), *child = world.at(2);
    parent->addChildObject(child, {5, -10}, -1);
    parent->setScale({2, 2});
    parent->setDispDirection(4);
    world.frames(1);
    EXPECT_EQ(child->getPosition(), parent->getCenterPosition() + Vec2(5, -10));
    EXPECT_EQ(child->getScaleX(), 2);
    EXPECT_EQ(child->getDispDirection(), 4);
    EXPECT_FALSE(child->getPushedbackByObject());

    Object* fresh = world.create(2, {});
    parent->addNewChild(fresh, {}, -1);
    EXPECT_EQ(fresh->getDispDirection(), 4) << "in its first picture, too";
}

TEST(ObjectChildren, followWithADelay) {
    ObjectWorld world({object("'horizontalMove': 2"), object("'followType': 3, 'followIntervalByLocusLength': 20")},
                      {placed(1, 100, 200), placed(2, 0, 0)});
    Object *parent = world.at(1), *child = world.at(2);
    child->setPosition(parent->getCenterPosition());
    parent->addChildObject(child, {}, -1);
    parent->getObjectMovement()->setDirection({1, 0});
    world.frames(30);
    EXPECT_FLOAT_EQ(child->getPosition().x, parent->getPosition().x - 20 - 2) << "it arrives in the next frame";
    EXPECT_EQ(child->getPosition().y, parent->getCenterPosition().y);

    parent->setPosition(parent->getPosition() + Vec2(400, 0)); // as in a world whose edges are joined
    world.frames(1);
    EXPECT_FLOAT_EQ(child->getPosition().x, parent->getPosition().x - 20 - 2);
}

// A command that takes the first of several objects would otherwise take another one after each new object.
// A boss with solid arms, a hero with a shield. The parent goes by itself, or another object pushes it from behind.
TEST(ObjectChildren, neitherPushNorHoldTheirParent) {
    const std::string meets = "'gravity': 0, 'collideWithObjectGroupBit': 7", walks = meets + ", 'horizontalMove': 2";
    for (const auto& [ahead, mover] : {std::pair(0, 1), {16, 1}, {31, 1}, {32, 1}, {32, 3}}) {
        SCOPED_TRACE(testing::Message() << ahead << ", " << mover);
        ObjectWorld world({object(walks), object(meets + ", 'followType': 1"), object(meets)},
                          {placed(1, 200, 200), placed(2, 200 + ahead, 200), placed(1, 168, 200), placed(3, 264, 200)});
        const Object *parent = world.at(1), *crate = world.at(4);
        world.at(1)->addChildObject(world.at(2), Vec2(static_cast<float>(ahead), 24), -1);
        world.frames(10);
        EXPECT_EQ(parent->getPosition(), Vec2(200, 200));
        world.at(mover)->getObjectMovement()->setDirection({1, 0});
        world.frames(40);
        EXPECT_EQ(parent->getPosition(), Vec2(280, 200));
        EXPECT_NEAR(crate->getPosition().x, 312 + ahead, 2.01) << "the child pushes it ahead";
    }
}

TEST(ObjectChildren, keepTheirOrderWhateverComesNew) {
    ObjectWorld world({object(), object("'followType': 1")}, {placed(2, 0, 0), placed(2, 0, 0), placed(1, 100, 200)});
    for (const int child : {1, 2}) world.at(3)->addChildObject(world.at(child), {}, -1);
    for (int i = 0; i < 3; ++i) {
        world.create(1, {});
        world.frames(1);
        const cocos2d::__Array* objects = world.layer()->getObjectList();
        EXPECT_EQ(objects->getIndexOfObject(world.at(3)), 0);
        EXPECT_EQ(objects->getIndexOfObject(world.at(1)), 1);
        EXPECT_EQ(objects->getIndexOfObject(world.at(2)), 2);
    }
}

TEST(ObjectChildren, areNeverTheirOwnAncestors) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 0, 0), placed(1, 0, 0)});
    world.at(1)->addChildObject(world.at(2), {}, -1);
    world.at(2)->addChildObject(world.at(3), {}, -1);
    world.at(3)->addChildObject(world.at(1), {}, -1);
    EXPECT_FALSE(world.at(1)->getOwnParentObject());
    EXPECT_EQ(world.at(3)->getChildrenObjectList()->count(), 0);
    world.at(1)->addChildObject(world.at(3), {}, -1);
    EXPECT_EQ(world.at(2)->getChildrenObjectList()->count(), 0) << "it has changed its parent";
}

TEST(FollowPath, leadsAlongTheParentsWay) {
    constexpr float frame = 1 / 60.0f;
    const auto walk = [](FollowPath& path, int frames) { // two units a frame, then down
        Vec2 place;
        for (int i = 0; i < frames; ++i) {
            const float way = 2.0f * static_cast<float>(i);
            path.follow(way < 40 ? Vec2(way, 0) : Vec2(40, way - 40), frame, frame, &place);
        }
        return place;
    };
    const auto byLength = FollowPath::create(follower("'followType': 3, 'followIntervalByLocusLength': 10"));
    EXPECT_EQ(walk(*byLength, 4), Vec2(0, 0)) << "the way isn't long enough yet";
    const auto corner = FollowPath::create(follower("'followType': 3, 'followIntervalByLocusLength': 10"));
    const Vec2 place = walk(*corner, 24); // the parent is at 40, 6
    EXPECT_NEAR(place.x, 36, 1e-3f) << "round the corner, not straight";
    EXPECT_NEAR(place.y, 0, 1e-3f);

    const auto byTime = FollowPath::create(follower("'followType': 2, 'followIntervalByTime300': 30")); // 6 frames
    EXPECT_NEAR(walk(*byTime, 20).x, 30, 1e-3f) << "the move itself takes the other two frames";
    const auto late = FollowPath::create(follower("'followType': 2, 'followIntervalByTime300': 30"));
    late->begin({{-50, 0}, {0, 0}}, frame);
    EXPECT_NEAR(walk(*late, 20).x, 30, 1e-3f) << "wherever the child begins";
    EXPECT_FALSE(FollowPath::create(follower("'followType': 1")));

    // Far more frames than the ring has room for.
    const auto endless = FollowPath::create(follower("'followType': 2, 'followIntervalByTime300': 0"));
    EXPECT_NEAR(walk(*endless, 1000).y, 1998 - 40, 4.01f);
}

// --- connected objects ---

TEST(ConnectObject, comesAndGoesWithItsSwitch) {
    ObjectWorld world({carrier(), object()}, {placed(1, 100, 200)});
    Object* base = world.at(1);
    world.frames(1);
    EXPECT_EQ(base->getConnectObjectList()->count(), 0);

    data::PlaySwitchData* carries = base->getPlayObjectData()->getSwitchData(2000);
    ASSERT_TRUE(carries);
    const auto turn = [&](bool on) {
        base->getSwitchInfoCreateConnectObject();
        carries->setValue(on);
        base->checkCreateConnectObject(false, true);
    };
    turn(true);
    turn(true);
    ASSERT_EQ(base->getConnectObjectList()->count(), 1);
    const RefPtr<ConnectObject> carried =
        static_cast<ConnectObject*>(base->getConnectObjectList()->getObjectAtIndex(0));
    world.layer()->updateObjectDispPriority();
    EXPECT_EQ(world.layer()->getObjectSetNode()->getDrawingOrder().back(), carried) << "before its base";
    base->setDispDirection(4);
    base->setPosition(300, 200);
    world.frames(1);
    EXPECT_EQ(carried->getPosition(), base->getCenterPosition() + Vec2(-10, 0)) << "mirrored for a base facing left";

    turn(false);
    EXPECT_EQ(base->getConnectObjectList()->count(), 0);
    EXPECT_FALSE(carried->getIsConnecting());
    base->setPosition(100, 200);
    world.frames(1);
    EXPECT_EQ(carried->getPosition().x, 290) << "it stays behind";

    turn(true);
    const auto* next = static_cast<ConnectObject*>(base->getConnectObjectList()->getObjectAtIndex(0));
    EXPECT_EQ(next->getPosition(), base->getCenterPosition() + Vec2(-10, 0)) << "before its first frame, too";
}

TEST(ConnectObject, isNoChildOfTheBaseThatLeavesItBehind) {
    ObjectWorld world({carrier("'objectSwitchId': -1, 'childObject': true"), object("'takeoverScaling': true")},
                      {placed(1, 100, 200)});
    world.at(1)->setScale({2, 2});
    world.frames(1);
    auto* carried = static_cast<ConnectObject*>(world.at(1)->getConnectObjectList()->getObjectAtIndex(0));
    EXPECT_EQ(carried->getScaleX(), 2) << "in its first picture, too";
    EXPECT_EQ(world.variable(carried, data::ObjectVariableParentInstanceId), 1);
    const RefPtr<Object> thrown = carried;
    carried->unconnect();
    EXPECT_EQ(world.variable(thrown, data::ObjectVariableParentInstanceId), 1)
        << "it may still hurt or heal its parent";
    world.at(1)->removeSelf(false, false, 0);
    EXPECT_EQ(world.variable(thrown, data::ObjectVariableParentInstanceId), -1);
}

TEST(ConnectObject, isGoneWhileItsBaseIsDisabled) {
    for (const char* isChild : {"'childObject': true", "'childObject': false"}) {
        ObjectWorld world({carrier("'objectSwitchId': -1, " + std::string(isChild)), object()}, {placed(1, 100, 200)});
        world.frames(2);
        const auto* carried = static_cast<Object*>(world.at(1)->getConnectObjectList()->getObjectAtIndex(0));
        for (const bool isGone : {false, true, false}) {
            world.at(1)->setDisabled(isGone);
            world.frames(2);
            EXPECT_EQ(carried->getDisabled(), isGone) << isChild;
            EXPECT_EQ(carried->isVisible(), !isGone) << isChild;
        }
    }
}

// It may be the clock that wakes the base. Only the number beside it is gone meanwhile.
TEST(ConnectObject, goesOnWithoutAPictureWhileItsBaseIsDisabled) {
    const std::string number = ", 'additionalDisplayList': " + listed({"'paramTextFontId': 1, 'variableId': 2"});
    ObjectWorld world({carrier("'objectSwitchId': -1"), object("'animationId': -1" + number)}, {placed(1, 100, 200)},
                      "", "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}]");
    world.frames(2);
    const auto* clock = static_cast<Object*>(world.at(1)->getConnectObjectList()->getObjectAtIndex(0));
    for (const bool isGone : {false, true}) {
        world.at(1)->setDisabled(isGone);
        world.frames(2);
        GuiManager::getInstance()->update(1 / 60.0f);
        EXPECT_FALSE(clock->getDisabled());
        ASSERT_EQ(clock->getChildrenCount(), 1);
        EXPECT_EQ(clock->getChildren().front()->getChildren().front()->isVisible(), !isGone);
    }
}

TEST(ConnectObject, isGoneWhileItsBaseLacksTheConnectionPoint) {
    ObjectWorld world({carrier("'positionType': 2, 'connectionId': 3, 'objectSwitchId': -1"), object()},
                      {placed(1, 100, 200)});
    world.frames(2);
    const auto* carried = static_cast<Object*>(world.at(1)->getConnectObjectList()->getObjectAtIndex(0));
    ASSERT_TRUE(carried) << "without a switch it is there from the first frame";
    EXPECT_TRUE(carried->getDisabled());
}

TEST(ConnectObject, standsInTheMiddleWithoutAChosenConnectionPoint) {
    ObjectWorld world({carrier("'positionType': 2, 'connectionId': -1, 'adjustX': 0, 'objectSwitchId': -1"), object()},
                      {placed(1, 100, 200)});
    world.frames(2);
    const auto* carried = static_cast<Object*>(world.at(1)->getConnectObjectList()->getObjectAtIndex(0));
    ASSERT_TRUE(carried);
    EXPECT_FALSE(carried->getDisabled());
    EXPECT_EQ(carried->getPosition(), world.at(1)->getCenterPosition());
}

TEST(ConnectObject, isNoLiftForTheObjectThatLeadsIt) {
    const std::string board = object("'gravity': 0, 'followType': 1, 'pushedbackByObject': false, "
                                     "'collideWithObjectGroupBit': 7");
    for (const char* isChild : {"'childObject': true", "'childObject': false"}) {
        const std::string setting = "'positionType': 1, 'adjustX': 0, 'adjustY': 48, 'objectSwitchId': -1, ";
        ObjectWorld world(
            {with("'horizontalMove': 2, 'collideWithObjectGroupBit': 7", carrier(setting + isChild)), board},
            {placed(1, 100, 200)}, "'gravityAccel': 0.5, 'gravityDirection': 180");
        Object* rider = world.at(1);
        world.frames(10);
        ASSERT_FALSE(rider->getDownWallObjectList().empty()) << isChild << ": it stands on the board";
        const float start = rider->getPosition().x;
        rider->getObjectMovement()->setDirection({1, 0});
        world.frames(20);
        EXPECT_NEAR(rider->getPosition().x, start + 40, 0.01f) << isChild;
    }
}

TEST(ConnectObject, takesAlongWhatStandsOnItInTheSameFrame) {
    const std::string board = object("'gravity': 0, 'followType': 1, 'pushedbackByObject': false, "
                                     "'collideWithObjectGroupBit': 7");
    for (const char* isChild : {"'childObject': true", "'childObject': false"}) {
        const std::string setting = "'positionType': 1, 'adjustX': 100, 'adjustY': 0, 'objectSwitchId': -1, ";
        ObjectWorld world({with("'gravity': 0, 'horizontalMove': 3", carrier(setting + isChild)), board,
                           object("'collideWithObjectGroupBit': 7")},
                          {placed(1, 200, 200), placed(3, 305, 128)}, "'gravityAccel': 0.5, 'gravityDirection': 180");
        world.frames(20);
        const auto* carried = static_cast<Object*>(world.at(1)->getConnectObjectList()->getObjectAtIndex(0));
        const Vec2 distance = world.at(2)->getPosition() - carried->getPosition();
        ASSERT_FALSE(world.at(2)->getDownWallObjectList().empty()) << isChild << ": it stands on the board";
        for (const float way : {1.0f, -1.0f}) {
            world.at(1)->getObjectMovement()->setDirection({way, 0});
            for (int frame = 0; frame < 5; ++frame) {
                world.frames(1);
                EXPECT_EQ(world.at(2)->getPosition() - carried->getPosition(), distance) << isChild << ", " << frame;
            }
        }
    }
}

// --- created by a command ---

TEST(ObjectCreateCommand, placesChildrenAndLeavesOutWhatItCannotPlace) {
    ObjectWorld world({object(), object("'group': 1")}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    const auto run = [&](const std::string& members) {
        hero->execActionObjectCreate(data::ObjectCommandData::create(Parsed(
            "{'id': 1, 'commandType': 2, 'objectCreate': {" +
            with(members, "'objectId': 2, 'actionId': -1, 'adjustX': 20, 'adjustY': 0, 'probability': 100") + "}}")));
        return world.scene->getObjectAll(2, Scene::sceneLayers, -1)->count();
    };
    EXPECT_EQ(run("'createPosition': 1"), 0) << "no object is locked on";
    EXPECT_EQ(run("'createPosition': 0, 'useConnect': true, 'connectId': 7"), 0) << "no such point";
    EXPECT_EQ(run("'objectId': 44, 'createPosition': 0"), 0);
    ASSERT_EQ(run("'createPosition': 0, 'childObject': true"), 1);
    const Object* created = world.scene->getObjectInstance(2, -1, Scene::sceneLayers);
    EXPECT_EQ(created->getPosition(), hero->getCenterPosition() + Vec2(20, 0));
    EXPECT_EQ(created->getOwnParentObject(), hero);
    EXPECT_EQ(world.variable(created, data::ObjectVariableParentInstanceId), 1);
}

// As a number that floats up from a blow. It would show "0" for a frame.
TEST(ObjectCreateCommand, showsNoNumberThatTheFirstCommandsMaySet) {
    const std::string number =
        "'animationId': -1, 'additionalDisplayList': " + listed({"'paramTextFontId': 1, 'variableId': 2"});
    ObjectWorld world({object(), object(number)}, {placed(1, 100, 200)}, "",
                      "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}]");
    world.frames(2);
    run(world.at(1), command(2, "objectCreate", "'objectId': 2, 'actionId': -1, 'probability': 100"));
    const Object* created = world.scene->getObjectInstance(2, -1, Scene::sceneLayers);
    for (const int frames : {0, 0, 1, 1}) { // a blow may stop the game for a moment
        world.frames(frames);
        GuiManager::getInstance()->update(1 / 60.0f);
        EXPECT_EQ(created->getChildren().front()->getChildren().front()->isVisible(), frames > 0);
    }
}

// Each call of a script has a command of its own, without an id.
TEST(ObjectCreateCommand, ofAScriptMakesNoSecondChildInAnActionThatBeginsAnew) {
    ObjectWorld world({object(), object("'group': 1"), object("'group': 1")}, {placed(1, 100, 200)});
    ObjectAction* action = world.at(1)->getCurrentObjectAction();
    const auto countWith = [&](int objectId) {
        action->execute(data::ObjectCommandData::create(
            Parsed("{'id': -1, 'commandType': 2, 'objectCreate': {'actionId': -1, 'probability': 100, 'childObject': "
                   "true, 'objectId': " +
                   std::to_string(objectId) + "}}")));
        return world.at(1)->getChildrenObjectList()->count();
    };
    EXPECT_EQ(countWith(2), 1);
    EXPECT_EQ(countWith(2), 2);
    action->setIsRepeated(true);
    for (Object* child : walk<Object>(world.at(1)->getChildrenObjectList())) child->setCreationCommand(nullptr);
    EXPECT_EQ(countWith(2), 2);
    EXPECT_EQ(countWith(2), 2);
    EXPECT_EQ(countWith(2), 3) << "each child that has come along stands for one call";
    EXPECT_EQ(countWith(3), 4);
}

// --- leaving ---

TEST(ObjectRemoval, leavesEveryList) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 0, 0), placed(1, 0, 0)});
    Object *stays = world.at(1), *goes = world.at(2), *child = world.at(3);
    stays->addChildObject(goes, {}, -1);
    goes->addChildObject(child, {}, -1);
    child->getPlayObjectData()->setParentObjectInstanceId(2);
    stays->getDownWallObjectList().push_back(goes);
    stays->getAttackObjectList().push_back(goes);
    stays->getCollisionAttackHitList().push_back({goes, 4});
    stays->getObjectMovement()->getObjectMoveLiftList().push_back(goes);
    stays->getObjectCollision()->getHitObjectList().push_back(goes);
    stays->addConnectObjectDispPriority(goes, true);

    const ObjectRef remembered = goes, other = stays;
    goes->removeSelf(false, false, 0);
    goes->removeSelf(false, false, 0); // a second call in the same frame does no harm
    EXPECT_FALSE(world.at(2));
    EXPECT_EQ(stays->getChildrenObjectList()->count(), 0);
    EXPECT_TRUE(stays->getDownWallObjectList().empty());
    EXPECT_TRUE(stays->getAttackObjectList().empty());
    EXPECT_FALSE(stays->getCollisionAttackHitList().empty()) << "links still have to see the hit";
    EXPECT_TRUE(stays->getObjectMovement()->getObjectMoveLiftList().empty());
    EXPECT_TRUE(stays->getObjectCollision()->getHitObjectList().empty());
    EXPECT_EQ(stays->getConnectObjectDispPriorityList()->count(), 0);
    EXPECT_FALSE(child->getOwnParentObject());
    EXPECT_EQ(world.variable(child, data::ObjectVariableParentInstanceId), -1);
    EXPECT_EQ(world.variable(stays, data::ObjectVariableInstanceCount), 2);
    Object* next = world.create(1, {0, 0});
    EXPECT_FALSE(remembered) << "also when another object has taken its place";
    EXPECT_EQ(ObjectRef(next).get(), next);
    EXPECT_EQ(other.get(), stays);
}

// The object has a new instance id on the other layer.
TEST(ObjectOnAnotherLayer, isStillTheSameForAllOtherObjects) {
    ObjectWorld world({object("'reappearCondition': 1")}, {placed(1, 0, 0), placed(1, 0, 0), placed(1, 0, 0)});
    Object *moves = world.at(1), *child = world.at(2), *other = world.at(3);
    data::PlayObjectData *own = moves->getPlayObjectData(), *others = other->getPlayObjectData();
    data::PlayVariableData* single = world.play()->getVariableData(1, data::ObjectVariableSingleInstanceId);
    single->forceValue(1);
    moves->addChildObject(child, {}, -1);
    moves->addConnectObjectDispPriority(child, true);
    others->setParentObjectInstanceId(1);
    other->setPlayObjectData(others); // as after a load: it knows its parent by the id alone
    others->addLocking(1);
    own->addLocking(3);
    const ObjectRef remembered = moves;

    world.layer(2)->takeObjectOver(moves);
    const int id = moves->getInstanceId();
    EXPECT_GT(id, 3);
    EXPECT_EQ(remembered.get(), moves);
    EXPECT_EQ(child->getOwnParentObject(), moves);
    EXPECT_EQ(moves->getConnectObjectDispPriorityList()->count(), 1);
    EXPECT_EQ(others->getParentObjectInstanceId(), id);
    EXPECT_TRUE(others->isLocked(id) && !others->isLocked(1) && own->isLocked(3));
    EXPECT_EQ(single->getIntValue(), id);
    EXPECT_EQ(world.variable(moves, data::ObjectVariableInstanceCount), 3);

    moves->removeSelf(false, false, 0);
    EXPECT_FALSE(others->getLock());
    world.frames(1);
    ASSERT_TRUE(world.at(1)) << "it has come back";
    EXPECT_EQ(world.at(1)->getLayerId(), 1);
}

TEST(ObjectRemoval, isNoticedByChildrenThatOnlyKnowTheParentsId) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 0, 0)});
    Object *parent = world.at(1), *child = world.at(2);
    child->getPlayObjectData()->setParentObjectInstanceId(1);
    for (Object* object : {parent, child}) object->setPlayObjectData(object->getPlayObjectData()); // as after a load
    parent->removeSelf(false, false, 0);
    EXPECT_EQ(world.variable(child, data::ObjectVariableParentInstanceId), -1);
}

TEST(ObjectRemoval, passesOnTheSingleInstance) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 0, 0), placed(1, 0, 0)});
    data::PlayVariableData* single = world.play()->getVariableData(1, data::ObjectVariableSingleInstanceId);
    single->forceValue(2);
    world.at(2)->removeSelf(false, false, 0);
    EXPECT_EQ(single->getValue(), 1);
    world.at(1)->removeSelf(false, false, 0);
    EXPECT_EQ(single->getValue(), 3);
    world.at(3)->removeSelf(false, false, 0);
    EXPECT_EQ(single->getValue(), 0);
}

TEST(ObjectRemoval, runsTheLastCommandsFirst) {
    const std::string setting = "'disappearSettingFlag': true, 'disappearSetting': {'otherObjectDecrementHp': true,"
                                "'decrement': 30, 'targetObjectType': 1, 'targetObjectGroup': -1, 'targetObjectId': -3,"
                                "'damageRange': 1, 'cameraRangeAdjust': 0, 'objCommandList': [{'id': 1, 'commandType':"
                                "34, 'wait': {'duration300': 0}}]}";
    ObjectWorld world({object(setting), object()}, {placed(1, 0, 0), placed(2, 0, 0)});
    world.at(1)->setLateRemove(true);
    world.frames(1);
    ASSERT_TRUE(world.at(1));
    EXPECT_TRUE(world.at(1)->getDisappearFlag());
    EXPECT_EQ(world.at(1)->getPlayObjectData()->getHp(), 100);
    EXPECT_EQ(world.at(2)->getPlayObjectData()->getHp(), 70);
    world.frames(2);
    EXPECT_FALSE(world.at(1));
    EXPECT_EQ(world.at(2)->getPlayObjectData()->getHp(), 70) << "once";
}

TEST(ObjectRemoval, destroysAllObjectsWithTheirScene) {
    const int before = Object::_objectCount;
    {
        ObjectWorld world({carrier("'childObject': true, 'objectSwitchId': -1"), object()},
                          {placed(1, 0, 0), placed(2, 0, 0), placed(2, 0, 0)});
        world.frames(2);
        world.at(2)->addChildObject(world.at(3), {}, -1);
        EXPECT_EQ(Object::_objectCount, before + 4);
    }
    EXPECT_EQ(Object::_objectCount, before) << "parents, children and connected objects held each other";
}

TEST(ObjectVisibility, canBeForced) {
    ObjectWorld world({carrier("'objectSwitchId': -1"), object()}, {placed(1, 0, 0)});
    world.frames(1);
    Object* base = world.at(1);
    const auto* carried = static_cast<Object*>(base->getConnectObjectList()->getObjectAtIndex(0));
    base->setForceVisibleStateAll(0);
    EXPECT_FALSE(base->getPlayerVisible());
    EXPECT_FALSE(carried->getPlayerVisible());
    base->setForceVisibleStateAll(-1);
    EXPECT_TRUE(base->getPlayerVisible());
    base->setVisible(false);
    EXPECT_FALSE(base->isVisible());
    base->setForceVisibleState(1);
    EXPECT_TRUE(base->getPlayerVisible()) << "though it is hidden";
}
