#pragma once

#include "data/ObjectCommandData.h"
#include "Lib/action/ObjectAction.h"
#include "object/World.h"
#include "script/ScriptingCore.h"

// Short forms for commands of actions in tests.

inline std::string command(int type, const std::string& member = "", const std::string& fields = "",
                           const std::string& others = "") {
    const std::string own = member.empty() ? "" : ", '" + member + "': {" + fields + "}";
    return with(others, "'commandType': " + std::to_string(type) + own);
}

inline std::string commands(std::initializer_list<std::string> list) { return "'objCommandList': " + listed(list); }

inline std::string wait(int ticks, const std::string& fields = "") {
    return command(34, "wait", with(fields, "'duration300': " + std::to_string(ticks)));
}

inline std::string script(const std::string& text = "run") {
    return command(50, "scriptEvaluate", "'script': '" + text + "'");
}

inline std::string change(const std::string& fields) { return command(31, "switchVariableChange", fields); }

inline std::string actionExec(int objectId, int qualifier, int actionId) {
    return command(40, "actionExec",
                   "'objectId': " + std::to_string(objectId) + ", 'qualifierId': " + std::to_string(qualifier) +
                       ", 'actionId': " + std::to_string(actionId));
}

inline std::string changeInto(int objectId, const std::string& fields = "") {
    return command(3, "objectChange", with(fields, "'objectId': " + std::to_string(objectId) + ", 'probability': 100"));
}

// For the definition of an object that runs these commands at its end.
inline std::string atItsEnd(std::initializer_list<std::string> list) {
    return "'disappearSettingFlag': true, 'disappearSetting': {'otherObjectDecrementHp': false, 'decrement': 0,"
           "'targetObjectType': 0, 'targetObjectGroup': 0, 'targetObjectId': 0, 'damageRange': 1,"
           "'cameraRangeAdjust': 0, " +
           commands(list) + "}";
}

// Runs a command at once, as if it belonged to the object's action.
inline norv::ObjectAction::ExecResult run(const norv::Object* object, const std::string& record) {
    return object->getCurrentObjectAction()->execute(
        norv::data::ObjectCommandData::create(Parsed("{" + with(record, "'id': 1") + "}")));
}

// A world after the first frame. Objects follow no links in that frame.
class SettledWorld : public ObjectWorld {
public:
    SettledWorld(std::initializer_list<std::string> objects, std::initializer_list<std::string> placements,
                 const std::string& sceneMembers = "", const std::string& projectMembers = "")
        : ObjectWorld(objects, placements, sceneMembers, projectMembers) {
        frames(1);
    }
};

// The script side of a game. Every script command notes its id in `seen` and returns the next entry of its `answers`.
class Scripts {
public:
    Scripts() {
        EXPECT_TRUE(mCore->start());
        run(R"(var seen = '', answers = {}, Norv = {scriptFunctions: {}, plugins: {}};
               Norv.scriptFunctions.execObjectActionCommandScriptEvaluate = function() {
                   var id = arguments[5], own = answers[id] || [];
                   seen += id;
                   return own.length ? own.shift() : 0;
               };)");
    }
    ~Scripts() { mCore->cleanup(); }

    void run(const std::string& text) const { EXPECT_TRUE(mCore->evalString(text)); }
    std::string takeSeen() const { return text("(function() { var s = seen; seen = ''; return s; })()"); }
    std::string text(const std::string& expression) const {
        run("function result() { return String(" + expression + "); }");
        cocos2d::ScriptValue value;
        EXPECT_TRUE(mCore->callFunction("", "result", {}, &value));
        return std::get<std::string>(value);
    }

private:
    cocos2d::ScriptingCore* const mCore = cocos2d::ScriptingCore::getInstance();
};
