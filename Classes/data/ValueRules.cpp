#include "data/ValueRules.h"

#include "base/Numbers.h"
#include "data/PlaySwitchData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace norv::data {

namespace {

constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

// The remainder of the whole parts. A number outside the range of int counts as the smallest int.
double remainderOf(double value, double divisor) {
    const auto toInt = [](double number) -> int64_t {
        return cocos2d::truncateToInt(number, std::numeric_limits<int>::min());
    };
    return toInt(divisor) ? static_cast<double>(toInt(value) % toInt(divisor)) : notANumber;
}

} // namespace

std::optional<bool> holds(int condition, bool value, int state) {
    switch (condition) {
    case SwitchVariableConditionData::On:
        return value;
    case SwitchVariableConditionData::Off:
        return !value;
    case SwitchVariableConditionData::TurnedOn:
        return state == PlaySwitchData::TurnedOn;
    case SwitchVariableConditionData::TurnedOff:
        return state == PlaySwitchData::TurnedOff;
    }
    return std::nullopt;
}

std::optional<bool> holds(int condition, const PlaySwitchData* data) {
    return data ? holds(condition, data->getValue(), data->isState()) : false;
}

bool compares(int compareOperator, double value, double other, double tolerance) {
    const bool isEqual =
        value == other || std::abs(value - other) <= tolerance || (std::isnan(value) && std::isnan(other));
    switch (compareOperator) {
    case SwitchVariableConditionData::Less:
        return value < other;
    case SwitchVariableConditionData::LessOrEqual:
        return value < other || isEqual;
    case SwitchVariableConditionData::Equal:
        return isEqual;
    case SwitchVariableConditionData::GreaterOrEqual:
        return value > other || isEqual;
    case SwitchVariableConditionData::Greater:
        return value > other;
    case SwitchVariableConditionData::NotEqual:
        return !isEqual;
    }
    return false;
}

std::optional<double> assignedValue(int assignOperator, double value, double operand) {
    switch (assignOperator) {
    case SwitchVariableAssignData::Assign:
        return operand;
    case SwitchVariableAssignData::Add:
        return value + operand;
    case SwitchVariableAssignData::Subtract:
        return value - operand;
    case SwitchVariableAssignData::Multiply:
        return value * operand;
    case SwitchVariableAssignData::Divide:
        return operand == 0 ? notANumber : value / operand;
    case SwitchVariableAssignData::Remainder:
        return remainderOf(value, operand);
    }
    return std::nullopt;
}

double randomBetween(int a, int b) {
    const auto [least, most] = std::minmax({static_cast<int64_t>(a), static_cast<int64_t>(b)});
    const int64_t width = most - least + 1;
    int64_t number = 0, range = 1; // one draw gives 15 bits
    do {
        number = number << 15 | cocos2d::platform::random15();
        range <<= 15;
    } while (range < width);
    return static_cast<double>(least + number % width);
}

} // namespace norv::data
