#include "script/Norv.h"

#include "base/Values.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"
#include "script/ScriptCollection.h"
#include "script/ScriptingCore.h"

using norv::DebugExecuteLogWindow;

namespace {

// Also writes the line to standard error, with its place in the script. When the same line comes again, as from a
// script that logs in every frame, it is written only once. Scripts without a file, which the player itself runs, write
// nothing there.
void showLine(JSContext* context, const std::string& line) {
    static std::string last;
    JS::AutoFilename file;
    unsigned number = 0;
    if (!JS::DescribeScriptedCaller(context, &file, &number) || !file.get() || !*file.get()) return;
    const std::string whole = std::string(file.get()) + ":" + std::to_string(number) + ": " + line;
    if (whole != last) cocos2d::log("%s", whole.c_str());
    last = whole;
}

// Norv.log(...): writes a line to the console.
bool log(JSContext* context, unsigned count, JS::Value* values) {
    const JS::CallArgs arguments = JS::CallArgsFromVp(count, values);
    std::string line;
    bool known = true;
    for (unsigned i = 0; i < count; ++i) {
        std::string text;
        known = norv::describe(context, arguments[i], &text) && known;
        line += (i > 0 ? ", " : "") + text;
    }
    DebugExecuteLogWindow::addLog("%s", line.c_str());
    showLine(context, line);
    arguments.rval().setUndefined();
    return known;
}

// Norv.reset(): restarts the game.
bool reset(JSContext*, unsigned count, JS::Value* values) {
    GameManager::getInstance()->restartScene();
    JS::CallArgsFromVp(count, values).rval().setUndefined();
    return true;
}

// The order in which scripts that list the members find them.
constexpr const char* rootMembers[] = {
    "version", "log",      "reset",      "actionCommands", "controllers",     "switches",       "variables", "settings",
    "scenes",  "tilesets", "objects",    "images",         "fonts",           "texts",          "movies",    "bgms",
    "ses",     "voices",   "animations", "portals",        "objectInstances", "sceneInstances", "databases", "system"};

const JSFunctionSpec rootFunctions[] = {JS_FN("log", log, 0, 0), JS_FN("reset", reset, 0, 0), JS_FS_END};

// Members that ended with the last game become null, not undefined.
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
    for (const char* name : rootMembers) {
        if (!norv || !JS_DefineProperty(context, norv, name, JS::UndefinedHandleValue, JSPROP_ENUMERATE)) return false;
    }
    if (!version || !JS_SetProperty(context, norv, "version", versionValue)) return false;
    if (!JS_DefineFunctions(context, norv, rootFunctions)) return false;
    norv::RecordPatterns::clear();
    for (const auto addObjects :
         {norv::addControlObjects, norv::addValueObjects, norv::addSceneObjects, norv::addDefinitionObjects,
          norv::addResourceObjects, norv::addAnimationObjects, norv::addInstanceObjects}) {
        if (!addObjects(context, norv)) return false;
    }
    return true;
}
