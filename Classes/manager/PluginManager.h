#pragma once

#include "base/Ref.h"

#include <string>
#include <vector>

struct JSContext;
class JSObject;

// Native plug-ins of a game. They call the program's public methods. Methods that nothing else calls exist for them.
class DllPluginManager : public cocos2d::Ref {
public:
    virtual bool loadPlugins() = 0; // at the start of a project
    virtual void unloadPlugins() = 0;
    virtual void updatePlugins(float dt) = 0; // every frame
};

// The plug-ins in "plugins/win32/": shared objects whose name ends in ".dll". A plug-in is skipped when it can't be
// loaded, lacks an export or refuses to start. All others are used.
//
// The exports, with C linkage, are called inside the realm of the global object. The last argument is the address of
// the pointer to the global object.
//     bool initialize(const char* nameAndVersion, JSContext*, JSObject** global);
//     void update(float seconds, JSContext*, JSObject** global);   // may be missing
//     void finalize(JSContext*, JSObject** global);
class DllPluginManagerWin32 : public DllPluginManager {
public:
    static DllPluginManagerWin32* getInstance();
    static void purge();
    ~DllPluginManagerWin32() override;

    bool loadPlugins() override; // true when all plug-ins could be loaded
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
