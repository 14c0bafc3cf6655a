#pragma once

#include "script/ScriptingCore.h"

#include <optional>

namespace norv {

// The result of an author's expression as a number or as an answer. Nothing for any other value, which is reported once
// for each expression.
std::optional<double> getExpressionNumber(const cocos2d::ScriptValue& result, const char* expression);
std::optional<bool> getExpressionAnswer(const cocos2d::ScriptValue& result, const char* expression);

} // namespace norv
