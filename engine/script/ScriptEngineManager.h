#pragma once

namespace cocos2d {

class ScriptingCore;

// Gives the running script engine, or null before its start and after its end.
class ScriptEngineManager {
public:
    static ScriptEngineManager* getInstance();
    void setScriptEngine(ScriptingCore* engine) { mEngine = engine; }
    ScriptingCore* getScriptEngine() const { return mEngine; }

private:
    ScriptingCore* mEngine = nullptr;
};

} // namespace cocos2d
