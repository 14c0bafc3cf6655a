#pragma once

#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"

#include <gtest/gtest.h>

#include <js/CompilationAndEvaluation.h>
#include <js/SourceText.h>

#include <string>

// The result of a script expression, in the form that records and property readers take. The script engine runs until
// the program ends.
class ScriptObject {
public:
    explicit ScriptObject(const std::string& expression) : mObject(context()) {
        const std::string text = "(" + expression + ")";
        JS::SourceText<mozilla::Utf8Unit> source;
        JS::RootedValue value(context());
        const bool evaluated = source.init(context(), text.data(), text.size(), JS::SourceOwnership::Borrowed) &&
                               JS::Evaluate(context(), JS::CompileOptions(context()), source, &value);
        EXPECT_TRUE(evaluated && value.isObject()) << text;
        if (value.isObject()) mObject = &value.toObject();
    }
    JSContext* context() const { return mScope.context(); }
    void* address() { return mObject.address(); }

private:
    static cocos2d::ScriptScope enter() {
        cocos2d::ScriptingCore::getInstance()->start();
        return {};
    }

    const cocos2d::ScriptScope mScope = enter();
    JS::RootedObject mObject;
};
