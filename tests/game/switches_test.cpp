#include "data/Parsed.h"
#include "data/PlayData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"
#include "PlayedGame.h"

#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv::data;

namespace {

constexpr double noNumber = NAN;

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

    // Members given here win over the others, which every entry has.
    void assign(std::initializer_list<std::string> entries) {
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
