#include "script/ScriptCall.h"

#include "base/Numbers.h"
#include "script/ScriptingCore.h"

#include <js/Array.h>
#include <js/Object.h>
#include <jsapi.h>
#include <jsfriendapi.h>

#include <algorithm>
#include <cassert>

using cocos2d::truncateToInt;

namespace norv {

namespace {

constexpr unsigned copyFlags = JSPROP_ENUMERATE | JSPROP_PERMANENT;
constexpr unsigned replaceableFlags = JSPROP_ENUMERATE | JSPROP_READONLY; // the next value of the same name replaces it
constexpr unsigned memberFlags = replaceableFlags | JSPROP_PERMANENT;

template<class Value>
bool giveArray(const ScriptCall& call, const std::vector<Value>& values) {
    JS::RootedValueVector elements(call.context);
    if (!elements.resize(values.size())) return false;
    for (size_t place = 0; place < values.size(); ++place) {
        if (!cocos2d::script::write(call.context, values[place], elements[place])) return false;
    }
    JSObject* array = JS::NewArrayObject(call.context, elements);
    if (array) call.arguments.rval().setObject(*array);
    return array;
}

} // namespace

// --- calls ---

ScriptCall::ScriptCall(JSContext* context, unsigned count, JS::Value* values)
    : context(context), arguments(JS::CallArgsFromVp(count, values)),
      self(context, arguments.thisv().isObject() ? &arguments.thisv().toObject() : nullptr),
      mFunction(context, &arguments.callee()) {
    arguments.rval().setUndefined();
}

bool ScriptCall::getNumber(unsigned place, int* number) const {
    const JS::HandleValue value = arguments.get(place);
    if (value.isNumber()) *number = truncateToInt(value.toNumber());
    return value.isNumber();
}

bool ScriptCall::getWhole(unsigned place, int* number) const {
    return getNumber(place, number) && *number == arguments.get(place).toNumber();
}

bool ScriptCall::getText(unsigned place, std::string* text) const {
    return cocos2d::toText(context, arguments.get(place), text);
}

bool ScriptCall::getOwn(const char* name, int* number) const {
    JS::RootedValue value(context);
    if (!self || !JS_GetProperty(context, self, name, &value) || !value.isNumber()) return false;
    *number = truncateToInt(value.toNumber());
    return true;
}

bool ScriptCall::giveNull() const {
    arguments.rval().setNull();
    return true;
}

bool ScriptCall::giveList(const std::vector<int>& numbers) const { return giveArray(*this, numbers); }
bool ScriptCall::giveList(const std::vector<std::string>& texts) const { return giveArray(*this, texts); }

bool ScriptCall::giveMember(const char* name, JS::HandleObject object) const {
    if (!object || !self || !JS_DefineProperty(context, self, name, object, replaceableFlags)) return false;
    arguments.rval().setObject(*object);
    return true;
}

bool ScriptCall::giveMember(MemberName& name, JS::HandleObject object) const {
    if (!object || !self || !JS_DefinePropertyById(context, self, name.get(context), object, replaceableFlags))
        return false;
    arguments.rval().setObject(*object);
    return true;
}

bool ScriptCall::fail() const {
    if (JS_IsExceptionPending(context)) return false; // the pending exception says more
    std::string call;
    if (JSFunction* function = JS_GetObjectFunction(mFunction)) {
        JS::RootedString name(context, JS_GetFunctionId(function));
        if (name) cocos2d::toText(context, JS::RootedValue(context, JS::StringValue(name)), &call);
    }
    call += "(";
    for (unsigned place = 0; place < arguments.length(); ++place) {
        std::string argument;
        describe(context, arguments[place], &argument);
        call += (place > 0 ? ", " : "") + argument;
    }
    cocos2d::ScriptingCore::getInstance()->reportFailure((call + ") is not possible here").c_str());
    return false;
}

bool describe(JSContext* context, JS::HandleValue value, std::string* text) {
    if (value.isInt32()) {
        *text = std::to_string(value.toInt32());
    } else if (value.isDouble()) {
        *text = std::to_string(value.toDouble());
    } else if (value.isNull()) {
        *text = "null";
    } else if (value.isBoolean()) {
        *text = value.toBoolean() ? "true" : "false";
    } else if (value.isUndefined()) {
        *text = "undefined";
    } else if (value.isObject()) {
        *text = "Object";
    } else if (!cocos2d::toText(context, value, text)) {
        *text = "Unknown value";
        return false;
    }
    return true;
}

// --- objects ---

JSObject* copyObject(JSContext* context, JS::HandleObject pattern) {
    JS::RootedObject prototype(context);
    if (!JS_GetPrototype(context, pattern, &prototype)) return nullptr;
    JS::RootedObject object(context, JS_NewObjectWithGivenProto(context, nullptr, prototype));
    return object && JS_InitializePropertiesFromCompatibleNativeObject(context, object, pattern) ? object.get()
                                                                                                 : nullptr;
}

JSObject* ScriptObjectType::create(JSContext* context) {
    if (mPattern.initialized()) return copyObject(context, mPattern);
    JS::RootedObject prototype(context, JS_NewPlainObject(context));
    const JS::RootedString name(context, JS_NewStringCopyZ(context, mName));
    const JS::RootedId tag(context, JS::GetWellKnownSymbolKey(context, JS::SymbolCode::toStringTag));
    if (!prototype || !name || !JS_DefinePropertyById(context, prototype, tag, name, JSPROP_READONLY) ||
        (mFunctions && !JS_DefineFunctions(context, prototype, mFunctions)) || !JS_FreezeObject(context, prototype))
        return nullptr;
    JS::RootedObject pattern(context, JS_NewObjectWithGivenProto(context, nullptr, prototype));
    if (!pattern || (mAccessors && !JS_DefineProperties(context, pattern, mAccessors))) return nullptr;
    for (const Constant& constant : mConstants) {
        if (!addKey(context, pattern, constant.name, constant.value)) return nullptr;
    }
    mPattern.init(context, pattern);
    return copyObject(context, mPattern);
}

JS::HandleId MemberName::get(JSContext* context) {
    if (!mKey.initialized()) {
        const JS::RootedString text(context, JS_AtomizeAndPinString(context, mText));
        mKey.init(context, text ? JS::PropertyKey::fromPinnedString(text) : JS::PropertyKey::Void());
    }
    return mKey;
}

bool addValue(JSContext* context, JS::HandleObject object, const char* name, JS::HandleValue value) {
    return JS_DefineProperty(context, object, name, value, copyFlags);
}

bool addCopy(JSContext* context, JS::HandleObject object, MemberName& name, int number) {
    return JS_DefinePropertyById(context, object, name.get(context), number, copyFlags);
}

bool addKey(JSContext* context, JS::HandleObject object, const char* name, int id) {
    return JS_DefineProperty(context, object, name, id, JSPROP_ENUMERATE);
}

bool addObject(JSContext* context, JS::HandleObject object, const char* name, JS::HandleObject member) {
    return member && JS_DefineProperty(context, object, name, member, memberFlags);
}

bool addNewObject(JSContext* context, JS::HandleObject object, const char* name, const JSFunctionSpec* functions,
                  std::span<const ScriptObjectType::Constant> constants) {
    const JS::RootedObject member(context, ScriptObjectType(name, functions, constants).create(context));
    return addObject(context, object, name, member);
}

bool addField(JSContext* context, JS::HandleObject object, const data::Field& field, void* record) {
    using Kind = data::Field::Kind;
    const char* name = field.key.data(); // ends with a zero, because it is a literal
    const void* place = field.place(record);
    switch (field.kind) {
    case Kind::Int:
        return addCopy(context, object, name, *static_cast<const int*>(place));
    case Kind::Byte:
        return addCopy(context, object, name, int(*static_cast<const uint8_t*>(place)));
    case Kind::Double:
        return addCopy(context, object, name, truncateToInt(*static_cast<const double*>(place)));
    case Kind::Float:
        return addCopy(context, object, name, truncateToInt(*static_cast<const float*>(place)));
    case Kind::Bool:
        return addCopy(context, object, name, *static_cast<const bool*>(place));
    case Kind::Text: {
        const auto& text = *static_cast<const cocos2d::RefPtr<cocos2d::__String>*>(place);
        return addCopy(context, object, name, text ? text->getValue() : std::string());
    }
    }
    return false;
}

bool addFields(JSContext* context, JS::HandleObject object, data::FieldTable table, void* record,
               std::span<const char* const> names) {
    for (const char* name : names) {
        if (!name) break;
        const auto field = std::find_if(table.begin(), table.end(), [name](auto& row) { return row.key == name; });
        assert(field != table.end());
        if (!addField(context, object, *field, record)) return false;
    }
    return true;
}

} // namespace norv
