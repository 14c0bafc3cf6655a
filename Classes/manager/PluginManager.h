#pragma once

#include "base/Ref.h"

#include <string>
#include <vector>

struct JSContext;
class JSObject;

// Native plug-ins that a game brings along. They link the program's public methods, so those that nothing in the program
// calls stay: they are there for plug-ins.
class DllPluginManager : public cocos2d::Ref {
public:
    virtual bool loadPlugins() = 0; // at the start of a project
    virtual void unloadPlugins() = 0;
    virtual void updatePlugins(float dt) = 0; // every frame
};

// The plug-ins in "plugins/win32/": shared objects whose name ends in ".dll". One that can't be loaded, that lacks an
// export, or that doesn't want to run is skipped; the others still get their turn.
//
// The exports, with C linkage, are called inside the realm of the global object. The last argument points to the place
// that holds it.
//     bool initialize(const char* nameAndVersion, JSContext*, JSObject** global);
//     void update(float seconds, JSContext*, JSObject** global);   // may be missing
//     void finalize(JSContext*, JSObject** global);
class DllPluginManagerWin32 : public DllPluginManager {
public:
    static DllPluginManagerWin32* getInstance();
    static void purge();
    ~DllPluginManagerWin32() override;

    bool loadPlugins() override; // true when all could be loaded
    void unloadPlugins() override;
    void updatePlugins(float dt) override;
    bool hasPlugins() const { return !mPlugins.empty(); }

private:
    struct PluginInfo {
        void* module;
        bool (*initialize)(const char*, JSContext*, JSObject* const*);
        void (*update)(float, JSContext*, JSObject* const*);
        void (*finalize)(JSContext*, JSObject* const*);
    };
    static std::vector<std::string> listPluginDllFiles(const std::string& folder);
    bool loadPluginDll(const std::string& path);

    std::vector<PluginInfo> mPlugins; // in the order of loading
};
