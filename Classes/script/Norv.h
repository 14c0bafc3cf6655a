#pragma once

#include <js/TypeDecls.h>

// Defines the global object `Norv`, through which a game's scripts reach the game. One that is there already, from the
// game's own scripts, keeps its members. Errors of scripts become lines of the console from then on. Inside the realm
// of the global object.
bool registerNorvObject(JSContext* context);

namespace norv {

// Its members, one function for each file Norv_*.cpp. False when out of memory.
bool addValueObjects(JSContext* context, JS::HandleObject norv);      // switches, variables
bool addControlObjects(JSContext* context, JS::HandleObject norv);    // actionCommands, controllers, system, settings
bool addResourceObjects(JSContext* context, JS::HandleObject norv);   // images, fonts, texts, movies, sounds ...
bool addAnimationObjects(JSContext* context, JS::HandleObject norv);  // animations
bool addDefinitionObjects(JSContext* context, JS::HandleObject norv); // objects
bool addSceneObjects(JSContext* context, JS::HandleObject norv);      // scenes, portals, sceneInstances
bool addInstanceObjects(JSContext* context, JS::HandleObject norv);   // objectInstances

} // namespace norv
