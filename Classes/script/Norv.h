#pragma once

#include <js/TypeDecls.h>

// Defines the global object `Norv`, by which a game's scripts control the game. If the game's own scripts have already
// made one, it keeps its members. From then on, script errors become lines of the console. Must be called inside the
// realm of the global object.
bool registerNorvObject(JSContext* context);

namespace norv {

// These add the members, one function for each file Norv_*.cpp. False when out of memory.
bool addValueObjects(JSContext* context, JS::HandleObject norv);      // switches, variables
bool addControlObjects(JSContext* context, JS::HandleObject norv);    // actionCommands, controllers, system, settings
bool addResourceObjects(JSContext* context, JS::HandleObject norv);   // images, fonts, texts, movies, sounds ...
bool addAnimationObjects(JSContext* context, JS::HandleObject norv);  // animations
bool addDefinitionObjects(JSContext* context, JS::HandleObject norv); // objects
bool addSceneObjects(JSContext* context, JS::HandleObject norv);      // scenes, portals, sceneInstances
bool addInstanceObjects(JSContext* context, JS::HandleObject norv);   // objectInstances

} // namespace norv
