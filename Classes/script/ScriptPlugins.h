#pragma once

#include <string>

// The project's own script plug-ins. Each file holds one expression, which gives the plug-in. It is passed to
// `Norv.plugins`, an object of the game's scripts. Functions that this object lacks are not called.
void loadScriptPlugins();
void unloadScriptPlugins();

// The following functions do nothing while no plug-ins are loaded.
void updateScriptPlugins(float dt);
void setScriptPluginsLocale(const std::string& locale);
std::string getScriptPluginInternals(); // state that the plug-ins want to save; "{}" for none
void setScriptPluginInternals(const std::string& internals);
