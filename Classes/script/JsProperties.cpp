#include "script/JsProperties.h"

#include "base/Values.h"
#include "script/ScriptingCore.h"

#include <js/Array.h>
#include <js/Conversions.h>
#include <jsapi.h>

#include <cmath>
#include <string>

namespace {

JSContext* contextOf(void* context) { return static_cast<JSContext*>(context); }

void reportError() { cocos2d::ScriptingCore::getInstance()->reportPendingError(); }

// False when the property is missing or can't be read. In the second case the console gets the error.
bool getValue(void* context, void* object, const char* name, JS::MutableHandleValue value) {
    auto* const* address = static_cast<JSObject* const*>(object);
    if (!address || !*address) return false;
    JSContext* cx = contextOf(context);
    if (!JS_GetProperty(cx, JS::HandleObject::fromMarkedLocation(address), name, value)) {
        reportError();
        return false;
    }
    return !value.isUndefined();
}

bool toNumber(const JS::Value& value, double* number) {
    if (value.isNumber()) {
        *number = value.toNumber();
    } else if (value.isBoolean()) {
        *number = value.toBoolean();
    } else if (value.isNull()) {
        *number = 0;
    } else {
        return false;
    }
    return true;
}

void* addressOf(const JS::RootedObject& object) { return const_cast<JSObject**>(object.address()); }

} // namespace

// Not-a-number is refused, because it would spoil places, times and speeds for good. Scripts easily get it from a sum
// with a missing value.
bool getJsDoubleProperty(void* context, void* object, const char* name, double* value) {
    JS::RootedValue property(contextOf(context));
    double number;
    if (!getValue(context, object, name, &property) || !toNumber(property, &number)) return false;
    if (!std::isfinite(number)) {
        cocos2d::ScriptingCore::getInstance()->reportFailure(
            (std::string(name) + " is left out: " + std::to_string(number) + " is no number to go on with").c_str());
        return false;
    }
    *value = number;
    return true;
}

bool getJsBoolProperty(void* context, void* object, const char* name, bool* value) {
    JS::RootedValue property(contextOf(context));
    double number;
    if (!getValue(context, object, name, &property) || !toNumber(property, &number)) return false;
    *value = number != 0; // not-a-number counts as true
    return true;
}

bool getJsIntProperty(void* context, void* object, const char* name, int* value) {
    double number;
    if (!getJsDoubleProperty(context, object, name, &number)) return false;
    if (!(number > -2147483649.0 && number < 2147483648.0)) return false;
    *value = static_cast<int>(number);
    return true;
}

bool getJsAssignScript(void* context, void* object, cocos2d::__String** text) {
    JSContext* cx = contextOf(context);
    JS::RootedValue value(cx);
    if (!getValue(context, object, "assignScript", &value)) return false;
    if (value.isNull()) {
        *text = cocos2d::__String::create("");
        return true;
    }
    if (!value.isString() && !value.isNumber() && !value.isBoolean()) return false;
    JS::RootedString string(cx, JS::ToString(cx, value));
    const JS::UniqueChars characters = string ? JS_EncodeStringToUTF8(cx, string) : nullptr;
    if (!characters) {
        reportError();
        return false;
    }
    *text = cocos2d::__String::create(characters.get());
    return true;
}

bool hasJsProperty(void* context, void* object, const char* name) {
    JS::RootedValue value(contextOf(context));
    return getValue(context, object, name, &value);
}

void useJsObjectProperty(void* context, void* object, const char* name, const std::function<void(void* held)>& use) {
    JSContext* cx = contextOf(context);
    JS::RootedValue value(cx);
    getValue(context, object, name, &value);
    JS::RootedObject held(cx, value.isObject() ? &value.toObject() : nullptr);
    use(held ? addressOf(held) : nullptr);
}

bool useJsElements(void* context, void* object, const std::function<void(void* element)>& use) {
    auto* const* address = static_cast<JSObject* const*>(object);
    if (!address || !*address) return false;
    JSContext* cx = contextOf(context);
    const auto array = JS::HandleObject::fromMarkedLocation(address);
    bool isArray = false;
    uint32_t length = 0;
    if (!JS::IsArrayObject(cx, array, &isArray) || !isArray || !JS::GetArrayLength(cx, array, &length)) {
        reportError();
        return false;
    }
    JS::RootedValue value(cx);
    JS::RootedObject element(cx);
    for (uint32_t index = 0; index < length; ++index) {
        if (!JS_GetElement(cx, array, index, &value)) {
            reportError();
            value.setUndefined();
        }
        element = value.isObject() ? &value.toObject() : nullptr;
        use(element ? addressOf(element) : nullptr);
    }
    return true;
}
