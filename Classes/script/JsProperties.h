#pragma once

#include <functional>

namespace cocos2d {
class __String;
}

// Reading single properties of a script object, for the records that a script can build. So that records need no header
// of the script engine, the context is its JSContext* and the object the address of a rooted JSObject* (what
// JS::HandleObject::address() gives). Without an object every property is undefined. A getter that throws counts as
// undefined too, and its exception is dropped.
//
// Each returns false and leaves the value alone when the property is undefined or of a kind that can't be used.
// Numbers, booleans and null can (null is 0 or false); for an int only numbers of its range.
bool getJsBoolProperty(void* context, void* object, const char* name, bool* value);
bool getJsIntProperty(void* context, void* object, const char* name, int* value);
bool getJsDoubleProperty(void* context, void* object, const char* name, double* value);

// The property "assignScript" as a new text: strings unchanged, numbers and booleans written out, null empty.
bool getJsAssignScript(void* context, void* object, cocos2d::__String** text);

bool hasJsProperty(void* context, void* object, const char* name); // present and not undefined

// Calls back with the object that a property holds, or with null when it holds none.
void useJsObjectProperty(void* context, void* object, const char* name, const std::function<void(void* held)>& use);

// Calls back for each element of an array, with null for those that are no objects. False when the object is no array.
bool useJsElements(void* context, void* object, const std::function<void(void* element)>& use);
