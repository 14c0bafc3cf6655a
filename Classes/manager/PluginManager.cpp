#include "manager/PluginManager.h"

#include "base/Values.h"
#include "files/FileUtils.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"
#include "script/ScriptEngineManager.h"
#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"

#include <strings.h>
#include <utility>

using namespace cocos2d;

namespace {

cocos2d::RefPtr<DllPluginManagerWin32> manager;

bool isScriptEngineRunning() { return ScriptEngineManager::getInstance()->getScriptEngine() != nullptr; }

// Calls a plug-in's export. The context and the address of the global object follow the other arguments.
template<class Export, class... Arguments>
auto call(Export function, Arguments... arguments) {
    const ScriptScope scope;
    const JS::HandleObject global = ScriptingCore::getInstance()->getGlobalObject();
    return function(arguments..., scope.context(), global.address());
}

template<class Export>
void find(void* module, const char* name, Export* function) {
    *function = reinterpret_cast<Export>(platform::findSymbol(module, name));
}

} // namespace

DllPluginManagerWin32* DllPluginManagerWin32::getInstance() {
    if (!manager) manager = cocos2d::RefPtr<DllPluginManagerWin32>::adopt(new DllPluginManagerWin32);
    return manager;
}

void DllPluginManagerWin32::purge() { manager = nullptr; }
DllPluginManagerWin32::~DllPluginManagerWin32() { unloadPlugins(); }

bool DllPluginManagerWin32::loadPlugins() {
    const std::string folder = FileUtils::getInstance()->getDefaultResourceRootPath() + "plugins/win32/";
    bool complete = true;
    for (const std::string& name : listPluginDllFiles(folder)) complete = loadPluginDll(folder + name) && complete;
    return complete;
}

std::vector<std::string> DllPluginManagerWin32::listPluginDllFiles(const std::string& folder) {
    constexpr std::string_view ending = ".dll";
    std::vector<std::string> names;
    for (const auto& [name, isFolder] : platform::listFolder(folder)) {
        const size_t start = name.size() - std::min(name.size(), ending.size());
        if (!isFolder && strcasecmp(name.c_str() + start, ending.data()) == 0) names.push_back(name);
    }
    return names;
}

bool DllPluginManagerWin32::loadPluginDll(const std::string& path) {
    PluginInfo plugin = {};
    if (!isScriptEngineRunning()) return false;
    const auto skip = [&](const std::string& reason) {
        GameManager::report("The plug-in " + path + " is not used: " + reason);
        if (plugin.module) platform::closeLibrary(plugin.module);
        return false;
    };
    plugin.module = platform::openLibrary(path);
    if (!plugin.module) return skip(platform::libraryError());
    find(plugin.module, "initialize", &plugin.initialize);
    find(plugin.module, "update", &plugin.update);
    find(plugin.module, "finalize", &plugin.finalize);

    const auto text = [](const __String* value) { return value ? value->getValue() : ""; };
    const GameManager* game = GameManager::getInstance();
    const std::string program = text(game->getAppName()) + " " + text(game->getAppVersion());
    if (!plugin.initialize || !plugin.finalize) return skip("it needs the functions initialize and finalize");
    if (!call(plugin.initialize, program.c_str())) return skip("its initialize gives false");
    mPlugins.push_back(plugin);
    return true;
}

void DllPluginManagerWin32::updatePlugins(float dt) {
    for (size_t i = 0; i < mPlugins.size(); ++i) {
        if (mPlugins[i].update) call(mPlugins[i].update, dt);
    }
}

void DllPluginManagerWin32::unloadPlugins() {
    const std::vector<PluginInfo> plugins = std::exchange(mPlugins, {});
    if (!isScriptEngineRunning()) return; // without the script engine, plug-ins can't be finalised
    for (const PluginInfo& plugin : plugins) {
        call(plugin.finalize);
        platform::closeLibrary(plugin.module);
    }
}
