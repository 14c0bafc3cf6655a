#include "script/Norv.h"

#include "base/Values.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"
#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"

#include <js/CallArgs.h>
#include <js/PropertyAndElement.h>
#include <js/PropertySpec.h>

using norv::DebugExecuteLogWindow;

namespace {

// False, and the text says so, for a kind of value that has no notation here.
bool appendValue(JSContext* context, JS::HandleValue value, std::string* line) {
    std::string text;
    if (value.isInt32()) {
        text = std::to_string(value.toInt32());
    } else if (value.isDouble()) {
        text = std::to_string(value.toDouble());
    } else if (value.isNull()) {
        text = "null";
    } else if (value.isBoolean()) {
        text = value.toBoolean() ? "true" : "false";
    } else if (value.isUndefined()) {
        text = "undefined";
    } else if (value.isObject()) {
        text = "Object";
    } else if (!cocos2d::toText(context, value, &text)) {
        *line += "Unknown value";
        return false;
    }
    *line += text;
    return true;
}

// Standard error gets the line, too, with its place in the script. What a script logs in every frame stands there once,
// and what the player evaluates itself doesn't.
void showLine(JSContext* context, const std::string& line) {
    static std::string last;
    JS::AutoFilename file;
    unsigned number = 0;
    if (!JS::DescribeScriptedCaller(context, &file, &number) || !file.get() || !*file.get()) return;
    const std::string whole = std::string(file.get()) + ":" + std::to_string(number) + ": " + line;
    if (whole != last) cocos2d::log("%s", whole.c_str());
    last = whole;
}

// Norv.log(...): one line of the console.
bool log(JSContext* context, unsigned count, JS::Value* values) {
    const JS::CallArgs arguments = JS::CallArgsFromVp(count, values);
    std::string line;
    bool known = true;
    for (unsigned i = 0; i < count; ++i) {
        if (i > 0) line += ", ";
        known = appendValue(context, arguments[i], &line) && known;
    }
    DebugExecuteLogWindow::addLog("%s", line.c_str());
    showLine(context, line);
    arguments.rval().setUndefined();
    return known;
}

// Norv.reset(): the game begins anew.
bool reset(JSContext*, unsigned count, JS::Value* values) {
    GameManager::getInstance()->restartScene();
    JS::CallArgsFromVp(count, values).rval().setUndefined();
    return true;
}

const JSFunctionSpec rootFunctions[] = {JS_FN("log", log, 0, 0), JS_FN("reset", reset, 0, 0), JS_FS_END};

// What ended with the last game is null, not undefined.
JSObject* findOrCreateNorv(JSContext* context) {
    const JS::HandleObject global = cocos2d::ScriptingCore::getInstance()->getGlobalObject();
    JS::RootedValue value(context);
    if (!JS_GetProperty(context, global, "Norv", &value)) return nullptr;
    if (value.isObject()) return &value.toObject();
    JS::RootedObject norv(context, JS_NewPlainObject(context));
    if (!norv) return nullptr;
    value.setObject(*norv);
    return JS_SetProperty(context, global, "Norv", value) ? norv.get() : nullptr;
}

std::string getProgramName() {
    const auto text = [](const cocos2d::__String* value) { return value ? value->getValue() : std::string(); };
    const GameManager* game = GameManager::getInstance();
    return text(game->getAppName()) + " " + text(game->getAppVersion());
}

} // namespace

bool registerNorvObject(JSContext* context) {
    cocos2d::ScriptingCore::getInstance()->setErrorReporter([](const char* message, const char* file, unsigned line) {
        DebugExecuteLogWindow::addLog("%s:%u:%s\n", file ? file : "no filename", line, message);
        DebugExecuteLogWindow::showError(file ? file + (":" + std::to_string(line)) : "script", message);
    });
    JS::RootedObject norv(context, findOrCreateNorv(context));
    JS::RootedString version(context, cocos2d::toScriptString(context, getProgramName()));
    JS::RootedValue versionValue(context);
    if (version) versionValue.setString(version);
    return norv && version && JS_SetProperty(context, norv, "version", versionValue) &&
           JS_DefineFunctions(context, norv, rootFunctions);
}
