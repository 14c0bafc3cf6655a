#include "files/FileUtils.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/GameManager.h"
#include "manager/PluginManager.h"
#include "script/Expressions.h"
#include "script/Norv.h"
#include "script/ScriptEngineManager.h"
#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"
#include "script/ScriptPlugins.h"

using cocos2d::ScriptingCore;

namespace {

// A project that was started by its path may have its own start scripts. Otherwise the scripts beside the player are
// used.
void runStartScript(const std::string& name) {
    const cocos2d::__String* project = GameManager::getInstance()->getProjectFilePath();
    const std::string own = GameManager::getProjectPathFromProjectFile(project ? project->getValue() : "") + name;
    const std::string& path = cocos2d::FileUtils::getInstance()->isFileExist(own) ? own : name;
    if (ScriptingCore::getInstance()->runScript(path)) return;
    norv::DebugExecuteLogWindow::addLog("Runtime error in %s", name.c_str());
    if (!cocos2d::FileUtils::getInstance()->isFileExist(path)) {
        norv::DebugExecuteLogWindow::showError(name, "the script is missing");
    }
}

bool isScriptEngineRunning() { return cocos2d::ScriptEngineManager::getInstance()->getScriptEngine() != nullptr; }

} // namespace

// The game's start scripts run before and after `Norv` is made: the first can prepare it, the second uses the finished
// object.
void GameManager::initPlugins() {
    finalPlugins(); // a plug-in may start the project anew without ending it first
    if (!isScriptEngineRunning()) return;
    runStartScript("plugins/prepare.js");
    {
        const cocos2d::ScriptScope scope;
        registerNorvObject(scope.context());
    }
    runStartScript("plugins/init.js");
    DllPluginManagerWin32::getInstance()->loadPlugins();
    loadScriptPlugins();
    compileProjectScripts();
}

void GameManager::finalPlugins() {
    unloadScriptPlugins();
    DllPluginManagerWin32::getInstance()->unloadPlugins();
    if (!isScriptEngineRunning()) return;
    ScriptingCore::getInstance()->evalString(
        "if(typeof Norv != 'undefined' && Norv){ Norv.log('Norv: ' + Norv); delete Norv; Norv = null; }");
}

void GameManager::compileProjectScripts() { norv::compileProjectExpressions(mProjectData); }
void GameManager::compileObjectScripts(norv::data::ObjectData* definition) {
    norv::compileObjectExpressions(definition);
}
void GameManager::compileSceneObjectScripts(int sceneId, norv::data::ScenePartObjectData* placement) {
    norv::compilePlacementExpressions(mProjectData, sceneId, placement);
}
