#include "script/NativeFunction.h"

#include "base/Numbers.h"

#include <js/Conversions.h>
#include <js/PropertyAndElement.h>

namespace cocos2d::script {

namespace {

struct Member {
    const char* name;
    float* place;
};

bool readMembers(JSContext* context, JS::HandleValue value, std::initializer_list<Member> members) {
    if (!value.isObject()) return false;
    JS::RootedObject object(context, &value.toObject());
    JS::RootedValue number(context);
    for (const Member& member : members) {
        if (!JS_GetProperty(context, object, member.name, &number) || !read(context, number, member.place))
            return false;
    }
    return true;
}

struct NamedNumber {
    const char* name;
    float value;
};

bool writeMembers(JSContext* context, std::initializer_list<NamedNumber> members, JS::MutableHandleValue result) {
    JS::RootedObject object(context, JS_NewPlainObject(context));
    if (!object) return false;
    for (const NamedNumber& member : members) {
        JS::RootedValue number(context, JS::NumberValue(member.value));
        if (!JS_SetProperty(context, object, member.name, number)) return false;
    }
    result.setObject(*object);
    return true;
}

} // namespace

bool read(JSContext*, JS::HandleValue value, float* result) {
    if (value.isNumber()) *result = static_cast<float>(value.toNumber());
    return value.isNumber();
}
bool read(JSContext* context, JS::HandleValue value, int* result) {
    return value.isNumber() && JS::ToInt32(context, value, result);
}
bool read(JSContext*, JS::HandleValue value, bool* result) {
    if (value.isBoolean()) *result = value.toBoolean();
    return value.isBoolean();
}
bool read(JSContext* context, JS::HandleValue value, std::string* result) { return toText(context, value, result); }
bool read(JSContext* context, JS::HandleValue value, Vec2* result) {
    return readMembers(context, value, {{"x", &result->x}, {"y", &result->y}});
}
bool read(JSContext* context, JS::HandleValue value, Size* result) {
    return readMembers(context, value, {{"width", &result->width}, {"height", &result->height}});
}
bool read(JSContext* context, JS::HandleValue value, Color3B* result) {
    Color4F color;
    if (!readMembers(context, value, {{"r", &color.r}, {"g", &color.g}, {"b", &color.b}})) return false;
    *result = Color3B(truncateToInt(color.r), truncateToInt(color.g), truncateToInt(color.b));
    return true;
}
bool read(JSContext*, JS::HandleValue value, Node** result) {
    *result = NodeProxy::nodeOf(value);
    return *result;
}

bool write(JSContext*, double value, JS::MutableHandleValue result) {
    result.setNumber(value);
    return true;
}
bool write(JSContext*, int value, JS::MutableHandleValue result) {
    result.setInt32(value);
    return true;
}
bool write(JSContext*, bool value, JS::MutableHandleValue result) {
    result.setBoolean(value);
    return true;
}
bool write(JSContext* context, const std::string& value, JS::MutableHandleValue result) {
    JSString* string = toScriptString(context, value);
    if (string) result.setString(string);
    return string;
}
bool write(JSContext* context, const char* value, JS::MutableHandleValue result) {
    return write(context, std::string(value ? value : ""), result);
}
bool write(JSContext* context, const Vec2& value, JS::MutableHandleValue result) {
    return writeMembers(context, {{"x", value.x}, {"y", value.y}}, result);
}
bool write(JSContext* context, const Size& value, JS::MutableHandleValue result) {
    return writeMembers(context, {{"width", value.width}, {"height", value.height}}, result);
}
bool write(JSContext* context, const Color3B& value, JS::MutableHandleValue result) {
    return writeMembers(context, {{"r", float(value.r)}, {"g", float(value.g)}, {"b", float(value.b)}}, result);
}
bool write(JSContext* context, Node* value, JS::MutableHandleValue result) {
    JSObject* object = value ? getProxy(context, value) : nullptr;
    result.setObjectOrNull(object);
    return object || !value;
}

} // namespace cocos2d::script
