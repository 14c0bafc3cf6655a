#pragma once

#include "script/ScriptingCore.h"

#include <optional>

namespace norv {

// What an author's expression gave, as the number or the answer that its place asks for; nothing for any other value,
// which is then told once for each expression.
std::optional<double> getExpressionNumber(const cocos2d::ScriptValue& result, const char* expression);
std::optional<bool> getExpressionAnswer(const cocos2d::ScriptValue& result, const char* expression);

} // namespace norv
