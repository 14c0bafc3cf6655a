#pragma once

#include "base/Color.h"
#include "base/Rect.h"
#include "script/NodeProxy.h"
#include "script/ScriptObjects.h"

#include <js/CallArgs.h>

#include <optional>
#include <string>
#include <tuple>
#include <utility>

// Makes script functions out of plain functions whose first parameter is the node:
//     JS_FN("setScaleX", native<[](Node& node, float scale) { node.setScaleX(scale); }>, 1, 0)
// Arguments are read by the types of the parameters. An unusable argument is an error of the script. When the node is
// gone, nothing happens and the result is undefined.
namespace cocos2d::script {

// Points are {x, y}, sizes {width, height} and colours {r, g, b}.
bool read(JSContext* context, JS::HandleValue value, float* result);
bool read(JSContext* context, JS::HandleValue value, int* result);
bool read(JSContext* context, JS::HandleValue value, bool* result);
bool read(JSContext* context, JS::HandleValue value, std::string* result);
bool read(JSContext* context, JS::HandleValue value, Vec2* result);
bool read(JSContext* context, JS::HandleValue value, Size* result);
bool read(JSContext* context, JS::HandleValue value, Color3B* result);
bool read(JSContext* context, JS::HandleValue value, Node** result);
template<class T>
bool read(JSContext* context, JS::HandleValue value, std::optional<T>* result) {
    return value.isUndefined() || read(context, value, &result->emplace());
}

bool write(JSContext* context, double value, JS::MutableHandleValue result); // a whole number becomes an integer
bool write(JSContext* context, int value, JS::MutableHandleValue result);
bool write(JSContext* context, bool value, JS::MutableHandleValue result);
bool write(JSContext* context, const std::string& value, JS::MutableHandleValue result);
bool write(JSContext* context, const char* value, JS::MutableHandleValue result); // null becomes the empty text
bool write(JSContext* context, const Vec2& value, JS::MutableHandleValue result);
bool write(JSContext* context, const Size& value, JS::MutableHandleValue result);
bool write(JSContext* context, const Color3B& value, JS::MutableHandleValue result);
bool write(JSContext* context, Node* value, JS::MutableHandleValue result); // null becomes null

template<class Result, class Receiver, class... Parameters, size_t... places>
bool invoke(Result (*function)(Receiver&, Parameters...), JSContext* context, const JS::CallArgs& arguments,
            std::index_sequence<places...>) {
    arguments.rval().setUndefined();
    auto* receiver = dynamic_cast<Receiver*>(NodeProxy::nodeOf(arguments.thisv()));
    if (!receiver) return true;
    std::tuple<std::decay_t<Parameters>...> values;
    int place = 0;
    if (!((++place, read(context, arguments.get(places), &std::get<places>(values))) && ...)) {
        if (!JS_IsExceptionPending(context)) JS_ReportErrorUTF8(context, "argument %d can't be used", place);
        return false;
    }
    if constexpr (std::is_void_v<Result>) {
        function(*receiver, std::get<places>(values)...);
        return true;
    } else {
        return write(context, function(*receiver, std::get<places>(values)...), arguments.rval());
    }
}

template<class Result, class Receiver, class... Parameters>
bool invoke(Result (*function)(Receiver&, Parameters...), JSContext* context, const JS::CallArgs& arguments) {
    return invoke(function, context, arguments, std::index_sequence_for<Parameters...>());
}

template<auto function>
bool native(JSContext* context, unsigned count, JS::Value* values) {
    return invoke(+function, context, JS::CallArgsFromVp(count, values));
}

} // namespace cocos2d::script
