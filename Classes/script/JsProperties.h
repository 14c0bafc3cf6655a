#pragma once

#include <functional>

namespace cocos2d {
class __String;
}

// Functions that read properties of a script object, for records that scripts can make. Records shall need no header of
// the script engine: so the context is a JSContext* and the object the address of a rooted JSObject* (the result of
// JS::HandleObject::address()). Without an object every property is undefined. A getter that throws also counts as
// undefined, and its exception is dropped.
//
// Each function returns false and leaves the value alone when the property is undefined or of an unusable kind.
// Numbers, booleans and null are usable (null is 0 or false). An int only takes numbers of its range.
bool getJsBoolProperty(void* context, void* object, const char* name, bool* value);
bool getJsIntProperty(void* context, void* object, const char* name, int* value);
bool getJsDoubleProperty(void* context, void* object, const char* name, double* value);

// Reads the property "assignScript" as a new text. Numbers and booleans are written out, and null is the empty text.
bool getJsAssignScript(void* context, void* object, cocos2d::__String** text);

bool hasJsProperty(void* context, void* object, const char* name); // whether the property is present and not undefined

// Calls the function with the object that a property holds, or with null when it holds none.
void useJsObjectProperty(void* context, void* object, const char* name, const std::function<void(void* held)>& use);

// Calls the function with each element of an array, or with null for elements that are no objects. False when the
// object is no array.
bool useJsElements(void* context, void* object, const std::function<void(void* element)>& use);
