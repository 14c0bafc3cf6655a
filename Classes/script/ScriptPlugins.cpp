#include "script/ScriptPlugins.h"

#include "data/Json.h"
#include "data/PluginData.h"
#include "data/ProjectData.h"
#include "files/FileUtils.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/GameManager.h"
#include "script/ScriptingCore.h"

#include <strings.h>

using cocos2d::ScriptValue;
using norv::DebugExecuteLogWindow;
using norv::data::PluginData;

namespace {

bool areLoaded = false;

bool call(const char* function, std::initializer_list<ScriptValue> arguments, ScriptValue* result = nullptr) {
    return areLoaded &&
           cocos2d::ScriptingCore::getInstance()->callFunction("Norv.plugins", function, arguments, result);
}

// The path of the plug-in's script. A plug-in written in the editor's second language is run by the translation that
// lies beside it.
std::string getPath(PluginData* plugin) {
    const GameManager* game = GameManager::getInstance();
    const std::string folder = GameManager::getProjectPathFromProjectFile(game->getProjectFilePath()->getValue());
    std::string name = plugin->getFilename();
    if (name.starts_with(folder)) name.erase(0, folder.size());
    constexpr std::string_view ending = ".coffee";
    if (name.size() >= ending.size() && strcasecmp(name.c_str() + name.size() - ending.size(), ending.data()) == 0) {
        name.replace(name.size() - ending.size(), ending.size(), ".js");
    }
    return joinPath(name, folder);
}

void load(PluginData* plugin, const char* language) {
    const std::string path = getPath(plugin);
    std::string script = cocos2d::FileUtils::getInstance()->getStringFromFile(path);
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (script.starts_with(byteOrderMark)) script.erase(0, byteOrderMark.size());
    if (script.empty()) {
        DebugExecuteLogWindow::addLog("Runtime error: %s is not found or empty.", path.c_str());
        DebugExecuteLogWindow::showError(path, "the script is missing or empty");
        return;
    }
    const std::string id = std::to_string(plugin->getId());
    const std::string locale = norv::data::json::write(rapidjson::Value(rapidjson::StringRef(language))); // in quotes
    const std::string internals = plugin->getInternalJson();
    const std::string parameters = plugin->getParamValueJson();
    // The line break is there because the file may end with a comment.
    if (cocos2d::ScriptingCore::getInstance()->evalString(
            "(function(){ var obj = " + script + "\n; if(obj != null) Norv.plugins.reload(obj, " + id + ", " + locale +
                ", " + internals + ", " + parameters + "); })()",
            path.c_str())) {
        return;
    }
    DebugExecuteLogWindow::addLog("Runtime error in Norv.plugins.reload(script: %s, pluginId: %s, locale: %s, "
                                  "internal: %s, param: %s).",
                                  script.c_str(), id.c_str(), language, internals.c_str(), parameters.c_str());
}

} // namespace

void loadScriptPlugins() {
    const norv::data::ProjectData* project = norv::data::project();
    for (PluginData* plugin : cocos2d::walk<PluginData>(project->getPluginArray())) {
        if (plugin->getEnabled()) load(plugin, project->getGameInformation()->getMainLanguage());
    }
    areLoaded = true;
}

void unloadScriptPlugins() {
    call("unloadPlugins", {});
    areLoaded = false;
}

void updateScriptPlugins(float dt) { call("updatePlugins", {dt}); }
void setScriptPluginsLocale(const std::string& locale) { call("setLocalePlugins", {locale}); }

std::string getScriptPluginInternals() {
    ScriptValue internals;
    call("getPluginInternals", {}, &internals);
    const auto* text = std::get_if<std::string>(&internals);
    return text ? *text : "{}";
}

void setScriptPluginInternals(const std::string& internals) { call("setPluginInternals", {internals}); }
