#pragma once

namespace cocos2d {
class __String;
}

// Reading single properties of a script object, for the records that a script can build. So that records need no header
// of the script engine, the context is its JSContext* and the object the address of a rooted JSObject* (what
// JS::HandleObject::address() gives).
//
// Each returns false and leaves the value alone when the property is undefined or of a kind that can't be used.
// Numbers, booleans and null can (null is 0 or false).
bool getJsBoolProperty(void* context, void* object, const char* name, bool* value);
bool getJsIntProperty(void* context, void* object, const char* name, int* value);
bool getJsDoubleProperty(void* context, void* object, const char* name, double* value);

// The property "assignScript" as a new text: strings unchanged, numbers and booleans written out, null empty.
bool getJsAssignScript(void* context, void* object, cocos2d::__String** text);
