#pragma once

#include <jsapi.h>

#include <string>
#include <string_view>

namespace cocos2d {

class Node;

// For functions that use the script library's own types. Only .cpp files include this header.

// Enters the realm of the global object for its lifetime. Every function below needs such a scope, and so does every
// call into the script library from outside of a script. May only be made while the engine is started.
//
// jsapi.h brings a global RefPtr of its own: write cocos2d::RefPtr in files that include it.
class ScriptScope {
public:
    ScriptScope();
    JSContext* context() const { return mContext; }

private:
    JSContext* const mContext;
    JSAutoRealm mRealm;
};

// Both functions use UTF-8.
// False, without an error, when the value is no string.
bool toText(JSContext* context, JS::HandleValue value, std::string* text);
JSString* toScriptString(JSContext* context, std::string_view text); // null when out of memory

// A class without behaviour of its own.
constexpr JSClass plainClass(const char* name) { return {name, 0, nullptr, nullptr, nullptr, nullptr}; }

// The script object of a node: always the same one as long as the node lives.
JSObject* getProxy(JSContext* context, Node* node);

} // namespace cocos2d
