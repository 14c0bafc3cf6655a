#pragma once

struct JSContext;

// Defines the global object `Norv`, through which a game's scripts reach the game. One that is there already, from the
// game's own scripts, keeps its members. Errors of scripts become lines of the console from then on. Inside the realm
// of the global object.
bool registerNorvObject(JSContext* context);
