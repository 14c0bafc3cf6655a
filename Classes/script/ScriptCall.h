#pragma once

#include "data/RecordFields.h"
#include "script/NativeFunction.h"

#include <js/PropertyAndElement.h>
#include <js/PropertySpec.h>

#include <string>
#include <vector>

// The base of all functions of `Norv`. Script objects never refer to objects of the game. They have copies of values,
// and ids by which every call looks the game's object up again. So they may outlive it.
namespace norv {

class MemberName;

// One call by a script. Functions return whether the call was possible:
//
//     bool getText(ScriptCall& call) {
//         std::string language;
//         return call.getText(0, &language) && call.give(...);
//     }
//     const JSFunctionSpec textFunctions[] = {JS_FN("getText", native<getText>, 0, 0), JS_FS_END};
//
// After an impossible call, such as one with a wrong argument, the script ends at once and can't catch the error. The
// console then names the place.
class ScriptCall {
public:
    ScriptCall(JSContext* context, unsigned count, JS::Value* values);

    JSContext* const context;
    const JS::CallArgs arguments;
    const JS::RootedObject self; // null when the script calls the function without an object

    // These read an argument. For a missing argument or one of another kind they give false and do nothing.
    bool getNumber(unsigned place, int* number) const; // cuts the fraction off
    // Refuses numbers with a fraction. 3.0 counts as whole, because a script can't tell whether the engine stores 3 as
    // an integer.
    bool getWhole(unsigned place, int* number) const;
    bool getText(unsigned place, std::string* text) const;
    bool getOwn(const char* name, int* number) const; // reads a property of `this`

    // These set the call's result and give true. Scripts get whole numbers as integers, even if the game stores them
    // otherwise.
    bool give(const auto& value) const { return cocos2d::script::write(context, value, arguments.rval()); }
    bool giveNull() const;
    bool giveList(const std::vector<int>& numbers) const;
    bool giveList(const std::vector<std::string>& texts) const;
    // Gives an object that also becomes a member of `this` and replaces the last member of that name.
    bool giveMember(const char* name, JS::HandleObject object) const;
    bool giveMember(MemberName& name, JS::HandleObject object) const;

    bool fail() const; // always gives false

private:
    const JS::RootedObject mFunction; // kept here, because the result overwrites it among the arguments
};

template<bool (*function)(ScriptCall& call)>
bool native(JSContext* context, unsigned count, JS::Value* values) {
    ScriptCall call(context, count, values);
    return function(call) || call.fail();
}

// The text that the console shows for a value. False for a kind of value that it can't show.
bool describe(JSContext* context, JS::HandleValue value, std::string* text);

// --- objects ---

// Makes script objects of one kind. Their functions stand on a shared prototype; each object has its own accessors and
// constants. The prototype is made at the first use, and anew after a restart of the script engine.
class ScriptObjectType {
public:
    struct Constant {
        const char* name;
        int value;
    };

    explicit ScriptObjectType(const char* name, const JSFunctionSpec* functions = nullptr,
                              std::span<const Constant> constants = {}, const JSPropertySpec* accessors = nullptr)
        : mName(name), mFunctions(functions), mAccessors(accessors), mConstants(constants) {}
    const char* getName() const { return mName; }
    JSObject* create(JSContext* context); // null when out of memory

private:
    const char* const mName; // for a script, String(object) is "[object name]"
    const JSFunctionSpec* const mFunctions;
    const JSPropertySpec* const mAccessors;
    const std::span<const Constant> mConstants;
    JS::PersistentRootedObject mPattern;
};

// The name of a member that is added very often. It is looked up once instead of every time.
class MemberName {
public:
    explicit MemberName(const char* text) : mText(text) {}
    JS::HandleId get(JSContext* context); // void when out of memory

private:
    const char* const mText;
    JS::PersistentRootedId mKey;
};

// A new object with the properties of a pattern, which must be an object that no script can change.
JSObject* copyObject(JSContext* context, JS::HandleObject pattern);

// These add members to a new object. Scripts can overwrite copies of values, but not delete them. Keys are ordinary
// properties; the object's functions use them to find the game's record.
bool addValue(JSContext* context, JS::HandleObject object, const char* name, JS::HandleValue value);
bool addCopy(JSContext* context, JS::HandleObject object, const char* name, const auto& value) {
    JS::RootedValue copy(context);
    return cocos2d::script::write(context, value, &copy) && addValue(context, object, name, copy);
}
bool addCopy(JSContext* context, JS::HandleObject object, MemberName& name, int number);
bool addKey(JSContext* context, JS::HandleObject object, const char* name, int id);
bool addObject(JSContext* context, JS::HandleObject object, const char* name, JS::HandleObject member);
// Adds a new object with functions and constants, for objects that exist only once.
bool addNewObject(JSContext* context, JS::HandleObject object, const char* name, const JSFunctionSpec* functions,
                  std::span<const ScriptObjectType::Constant> constants = {});
// Adds fields of a record under their names in the record's table. Scripts get their numbers as integers.
bool addField(JSContext* context, JS::HandleObject object, const data::Field& field, void* record);
bool addFields(JSContext* context, JS::HandleObject object, data::FieldTable table, void* record,
               std::span<const char* const> names); // names end at the first null

} // namespace norv
