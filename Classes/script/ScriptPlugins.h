#pragma once

#include <string>

// The project's own script plug-ins. Each file holds one expression, the plug-in, which is handed to `Norv.plugins`.
// That object belongs to the game's scripts; whatever of it is missing is not called.
void loadScriptPlugins();
void unloadScriptPlugins();

// These do nothing while no plug-ins are loaded.
void updateScriptPlugins(float dt);
void setScriptPluginsLocale(const std::string& locale);
std::string getScriptPluginInternals(); // the state that they want to be saved; "{}" for none
void setScriptPluginInternals(const std::string& internals);
