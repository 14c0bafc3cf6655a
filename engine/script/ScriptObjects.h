#pragma once

#include <jsapi.h>

#include <string>
#include <string_view>

namespace cocos2d {

class Node;

// For natives and callers that use the script engine's own types. Only .cpp files include this.

// Enters the realm of the global object for its lifetime. Everything below needs one, and so does every call into the
// script engine from outside of a script. Only while the engine is started.
//
// jsapi.h brings a global RefPtr of its own: say cocos2d::RefPtr where it is included.
class ScriptScope {
public:
    ScriptScope();
    JSContext* context() const { return mContext; }

private:
    JSContext* const mContext;
    JSAutoRealm mRealm;
};

// UTF-8 both ways.
bool toText(JSContext* context, JS::HandleValue value, std::string* text); // false, without an error, for no string
JSString* toScriptString(JSContext* context, std::string_view text);       // null when out of memory

// A class without behaviour of its own.
constexpr JSClass plainClass(const char* name) { return {name, 0, nullptr, nullptr, nullptr, nullptr}; }

// The script object of a node: always the same one as long as the node lives.
JSObject* getProxy(JSContext* context, Node* node);

} // namespace cocos2d
