#include "action/Commands.h"
#include "data/Parsed.h"
#include "data/PlayData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"
#include "object/World.h"
#include "PlayedGame.h"

#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv::data;

namespace {

constexpr double noNumber = NAN;

// Applies a list of changes. Members given here win over the others, which every entry has.
void assignAll(GameManager* manager, std::initializer_list<std::string> entries) {
    __Array* list = __Array::create();
    for (const std::string& members : entries) {
        list->addObject(SwitchVariableAssignData::create(
            Parsed("{" + members + R"(, 'swtch': false, 'switchId': 0, 'switchObjectId': 0, 'switchQualifierId': 0,
                'switchValue': 0, 'variableId': 0, 'variableObjectId': 0, 'variableQualifierId': 0,
                'variableAssignValueType': 0, 'variableAssignOperator': 0, 'assignValue': 0, 'assignVariableId': 0,
                'assignVariableObjectId': 0, 'assignVariableQualifierId': 0, 'randomMin': 0, 'randomMax': 0,
                'assignScript': ''})")));
    }
    manager->calcSwichVariableChange(list, GameManager::placeLink, 1, 0, 0);
}

// A game with the common switch 101 and the common variables 101 (7.5) and 102 (2).
class Switches : public testing::Test {
protected:
    Switches()
        : mGame(mFolder.write("game/data/project.json",
                              projectDocument("'switchList': [{'id': 101, 'name': 'Door', 'initialValue': false}],"
                                              "'variableList': [{'id': 101, 'name': 'Coins', 'initialValue': 7.5},"
                                              "                 {'id': 102, 'name': 'Keys', 'initialValue': 2}]"))) {
        EXPECT_TRUE(mGame.start());
        manager = GameManager::getInstance();
        play = manager->getPlayData();
    }

    void assign(std::initializer_list<std::string> entries) { assignAll(manager, entries); }

private:
    const TestFolder mFolder;
    PlayedGame mGame;

protected:
    GameManager* manager;
    PlayData* play;
};

MATCHER_P(isSameNumber, number, "") { return arg == number || (std::isnan(arg) && std::isnan(number)); }

} // namespace

TEST_F(Switches, compareNotANumberAsAValueWithoutPlaceAmongTheNumbers) {
    const struct {
        double value, other;
        const char* holds; // <, <=, ==, >=, >, !=
    } cases[] = {{1, 2, "110001"},
                 {2, 2, "011100"},
                 {3, 2, "000111"},
                 {1, noNumber, "000001"},
                 {noNumber, noNumber, "011100"},
                 {noNumber, 1, "000001"}};
    for (const auto& [value, other, holds] : cases) {
        for (int compareOperator = 0; compareOperator < 6; ++compareOperator) {
            EXPECT_EQ(manager->checkVariableCondition(SwitchVariableConditionData::Constant, value, compareOperator,
                                                      other, 0, 0, 0),
                      holds[compareOperator] == '1')
                << value << " operator " << compareOperator << " " << other;
        }
    }
    // With variable 102, with one that is missing, and with not-a-number itself.
    EXPECT_TRUE(manager->checkVariableCondition(SwitchVariableConditionData::Variable, 2,
                                                SwitchVariableConditionData::Equal, 0, 0, 0, 102));
    EXPECT_FALSE(manager->checkVariableCondition(SwitchVariableConditionData::Variable, 2,
                                                 SwitchVariableConditionData::NotEqual, 0, 0, 0, 999));
    EXPECT_TRUE(manager->checkVariableCondition(SwitchVariableConditionData::NotANumber, noNumber,
                                                SwitchVariableConditionData::Equal, 0, 0, 0, 0));
}

TEST_F(Switches, calculate) {
    enum { set, add, subtract, multiply, divide, remainder };
    const struct {
        double value;
        int assignOperator;
        double operand, result;
    } cases[] = {{7.5, set, 2, 2},
                 {7.5, add, 2, 9.5},
                 {7.5, subtract, 2, 5.5},
                 {7.5, multiply, 2, 15},
                 {7.5, divide, 2, 3.75},
                 {7.5, divide, 0, noNumber},
                 {7.5, remainder, 2.9, 1},
                 {-7.5, remainder, 2, -1},
                 {7.5, remainder, 0.5, noNumber},
                 {-2147483648.0, remainder, -1, 0},
                 {1e300, remainder, 10, -8},
                 {7.5, 6, 2, 7.5}};
    PlayVariableData* variable = play->getCommonVariableData(101);
    for (const auto& [value, assignOperator, operand, result] : cases) {
        variable->setValue(value);
        manager->assignVariableData(assignOperator, variable, operand);
        EXPECT_THAT(variable->getValue(), isSameNumber(result)) << value << " " << assignOperator << " " << operand;
    }
}

TEST_F(Switches, changeInTheOrderOfTheListUntilASourceIsMissing) {
    assign({"'swtch': true, 'switchId': 101, 'switchValue': 2",
            "'variableId': 101, 'variableAssignOperator': 1, 'variableAssignValueType': 1, 'assignVariableId': 102",
            "'variableId': 102, 'variableAssignOperator': 0, 'variableAssignValueType': 2, 'randomMin': 5, "
            "'randomMax': 4",
            "'variableId': 102, 'variableAssignOperator': 1, 'variableAssignValueType': 1, 'assignVariableId': 999",
            "'swtch': true, 'switchId': 101, 'switchValue': 2"});
    EXPECT_TRUE(play->getCommonSwitchData(101)->getValue()); // toggled only once
    EXPECT_EQ(play->getCommonVariableData(101)->getValue(), 9.5);
    EXPECT_EQ(play->getCommonVariableData(102)->getValue(), 5); // there is no number between 5 and 4
}

TEST_F(Switches, keepVolumesWithinTheirBoundsOnceTheyAreRead) {
    const struct {
        int id;
        double stored, kept;
    } cases[] = {{ProjectVariableBgmVolume, 150, 100}, {ProjectVariableVoiceVolume, -1, 0}, {101, 150, 150}};
    for (const auto& [id, stored, kept] : cases) {
        play->getCommonVariableData(id)->setValue(stored);
        double read = 0;
        EXPECT_TRUE(manager->getVariableValue(0, 0, id, read, nullptr));
        EXPECT_EQ(read, stored) << id;
        EXPECT_EQ(play->getCommonVariableData(id)->getValue(), kept) << id;
    }
    double read = 0;
    EXPECT_FALSE(manager->getVariableValue(0, 0, 999, read, nullptr));
    EXPECT_EQ(manager->getSwitchValue(0, 0, 101), 0);
    EXPECT_EQ(manager->getSwitchValue(0, 0, 999), 2);
}

// Two cats with the instance ids 1 and 2, of which the first is the single one, and the dog 3.
TEST(ObjectSwitches, belongToTheInstancesThatTheQualifierNames) {
    ObjectWorld world({object("'variableList': [{'id': 2001, 'name': 'Fish', 'initialValue': 0}],"
                              "'switchList': [{'id': 2001, 'name': 'Awake', 'initialValue': false}]"),
                       object()},
                      {placed(1, 0, 0), placed(1, 50, 0), placed(2, 100, 0)});
    GameManager* manager = GameManager::getInstance();
    const struct {
        int qualifier;
        double first, second;
    } cases[] = {{-2, 5, 5}, {-1, 5, 0}, {2, 0, 5}, {3, 0, 0}, {0, 0, 0}, {-3, 0, 0}};
    for (const auto& [qualifier, first, second] : cases) {
        const std::string target = std::to_string(qualifier);
        assignAll(manager,
                  {"'variableObjectId': 1, 'variableQualifierId': -2, 'variableId': 2001",
                   "'swtch': true, 'switchObjectId': 1, 'switchQualifierId': -2, 'switchId': 2001,"
                   "'switchValue': 1",
                   "'variableObjectId': 1, 'variableId': 2001, 'assignValue': 5, 'variableQualifierId': " + target,
                   "'swtch': true, 'switchObjectId': 1, 'switchId': 2001, 'switchQualifierId': " + target});
        EXPECT_EQ(world.variable(world.at(1), 2001), first) << qualifier;
        EXPECT_EQ(world.variable(world.at(2), 2001), second) << qualifier;
        EXPECT_EQ(manager->getSwitchValue(1, 1, 2001), first > 0) << qualifier;
        EXPECT_EQ(manager->getSwitchValue(1, 2, 2001), second > 0) << qualifier;
    }
    EXPECT_EQ(manager->getSwitchValue(1, -2, 2001), 2) << "all instances have no single value";
    EXPECT_EQ(manager->getSwitchValue(1, 3, 2001), 2) << "the dog is no cat";
}

// A way to the next level opens when no enemy is left, and a number tells how many there are.
TEST(ObjectSwitches, countInstancesEvenWhenThereAreNone) {
    ObjectWorld world({object(), object()}, {placed(1, 0, 0)}, "", "'variableList': [{'id': 101, 'name': ''}]");
    GameManager* manager = GameManager::getInstance();
    PlayVariableData* left = manager->getPlayData()->getCommonVariableData(101);
    for (const int qualifier : {-1, -2}) {
        EXPECT_TRUE(manager->checkVariableCondition(SwitchVariableConditionData::Variable, 0,
                                                    SwitchVariableConditionData::Equal, 0, qualifier, 2, 20));
        const std::string count = "'assignVariableObjectId': 2, 'assignVariableId': 20, 'assignVariableQualifierId': " +
                                  std::to_string(qualifier);
        left->setValue(7);
        assignAll(manager, {"'variableId': 101, 'variableAssignValueType': 1, " + count});
        EXPECT_EQ(left->getValue(), 0) << "by a way to another scene";
        left->setValue(7);
        run(world.at(1),
            command(31, "switchVariableChange", "'variableId': 101, 'variableAssignValueType': 1, " + count));
        EXPECT_EQ(left->getValue(), 0) << "by a command";
    }
}

TEST(ObjectSwitches, areReadFromTheObjectItselfItsParentAndTheLast) {
    ObjectWorld world({object("'variableList': [{'id': 2001, 'name': 'Fish', 'initialValue': 0}]")},
                      {placed(1, 0, 0), placed(1, 50, 0)});
    norv::Object* parent = world.at(1);
    norv::Object* child = world.at(2);
    child->getPlayObjectData()->setParentObjectInstanceId(1);
    parent->getPlayObjectData()->getVariableData(2001)->setValue(10);
    child->getPlayObjectData()->getVariableData(2001)->setValue(20);
    const struct {
        int objectId, qualifier;
        norv::Object* self;
        double value; // not a number: none
    } cases[] = {{-2, 0, child, 20},         {-7, 0, child, 10},        {-7, 0, parent, noNumber},
                 {-2, 0, nullptr, noNumber}, {1, -2, nullptr, 20},      {1, -1, nullptr, 10},
                 {1, 2, nullptr, 20},        {1, 9, nullptr, noNumber}, {-5, 0, child, noNumber},
                 {-3, 0, child, noNumber},   {2, -2, nullptr, noNumber}};
    for (const auto& [objectId, qualifier, self, value] : cases) {
        double read = noNumber;
        EXPECT_EQ(GameManager::getInstance()->getVariableValue(objectId, qualifier, 2001, read, self),
                  !std::isnan(value));
        EXPECT_THAT(read, isSameNumber(value)) << objectId << " " << qualifier;
    }
}

TEST(ObjectSwitches, showAndHideTheirObjectOnceTheyAreLookedAfter) {
    ObjectWorld world({object()}, {placed(1, 0, 0)});
    norv::Object* cat = world.at(1);
    PlaySwitchData* disabled = cat->getPlayObjectData()->getSwitchData(ObjectSwitchDisabled);
    for (const bool hidden : {true, false}) {
        disabled->setValue(hidden);
        GameManager::getInstance()->updateObjectVariableAndSwitch();
        EXPECT_NE(cat->isVisible(), hidden);
    }
}
