#include "manager/ExpressionResult.h"

#include "base/Numbers.h"
#include "manager/DebugExecuteLogWindow.h"

#include <cmath>

namespace norv {

std::optional<double> getExpressionNumber(const cocos2d::ScriptValue& result, const char* expression) {
    const std::optional<double> number = cocos2d::getNumber(result);
    if (!number || std::isnan(*number)) DebugExecuteLogWindow::showError(expression, "gives no number");
    return number;
}

std::optional<bool> getExpressionAnswer(const cocos2d::ScriptValue& result, const char* expression) {
    if (const auto* answer = std::get_if<bool>(&result)) return *answer;
    if (const auto number = cocos2d::getNumber(result)) return cocos2d::truncateToInt(*number) != 0;
    DebugExecuteLogWindow::showError(expression, "gives neither true nor false");
    return std::nullopt;
}

} // namespace norv
