#pragma once

namespace cocos2d {

class ScriptingCore;

// Knows the running script engine. Null means that there is none (any more).
class ScriptEngineManager {
public:
    static ScriptEngineManager* getInstance();
    void setScriptEngine(ScriptingCore* engine) { mEngine = engine; }
    ScriptingCore* getScriptEngine() const { return mEngine; }

private:
    ScriptingCore* mEngine = nullptr;
};

} // namespace cocos2d
