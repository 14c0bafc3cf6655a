#pragma once

#include "data/RecordFields.h"
#include "script/NativeFunction.h"

#include <js/PropertyAndElement.h>
#include <js/PropertySpec.h>

#include <string>
#include <vector>

// What the functions of `Norv` are made of. Scripts never hold anything of the game: their objects carry copies of
// values, and ids by which every call looks the real thing up again. So they may outlive it.
namespace norv {

class MemberName;

// One call by a script. Functions return whether it was possible:
//
//     bool getText(ScriptCall& call) {
//         std::string language;
//         return call.getText(0, &language) && call.give(...);
//     }
//     const JSFunctionSpec textFunctions[] = {JS_FN("getText", native<getText>, 0, 0), JS_FS_END};
//
// Where it wasn't, because of a wrong argument for instance, the script ends on the spot; it can't catch that. The
// console then tells the place.
class ScriptCall {
public:
    ScriptCall(JSContext* context, unsigned count, JS::Value* values);

    JSContext* const context;
    const JS::CallArgs arguments;
    const JS::RootedObject self; // null when the function is called without an object

    // False, and nothing else happens, for an argument of another kind or none.
    bool getNumber(unsigned place, int* number) const; // cut to a whole one
    // Only whole ones. A script can't tell whether the engine keeps 3 as an integer, so 3.0 is one.
    bool getWhole(unsigned place, int* number) const;
    bool getText(unsigned place, std::string* text) const;
    bool getOwn(const char* name, int* number) const; // a property of `this`

    // Answers; they are true. Whole numbers are integers for scripts, whatever the game stores them as.
    bool give(const auto& value) const { return cocos2d::script::write(context, value, arguments.rval()); }
    bool giveNull() const;
    bool giveList(const std::vector<int>& numbers) const;
    bool giveList(const std::vector<std::string>& texts) const;
    // An object that becomes a member of `this`, too, in place of the last one of that name.
    bool giveMember(const char* name, JS::HandleObject object) const;
    bool giveMember(MemberName& name, JS::HandleObject object) const;

    bool fail() const; // false

private:
    const JS::RootedObject mFunction; // the answer takes its place among the arguments
};

template<bool (*function)(ScriptCall& call)>
bool native(JSContext* context, unsigned count, JS::Value* values) {
    ScriptCall call(context, count, values);
    return function(call) || call.fail();
}

// As the console shows it. False for a kind of value that has no notation there.
bool describe(JSContext* context, JS::HandleValue value, std::string* text);

// --- objects ---

// The pattern of all script objects of a kind. Its functions stand on a prototype that they share; each has accessors
// and constants of its own. It is made when it is first used, and anew when the script engine has started again.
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
    const char* const mName; // String(object) is "[object name]"
    const JSFunctionSpec* const mFunctions;
    const JSPropertySpec* const mAccessors;
    const std::span<const Constant> mConstants;
    JS::PersistentRootedObject mPattern;
};

// The name of a member that is added very often: the script engine then needn't look it up each time.
class MemberName {
public:
    explicit MemberName(const char* text) : mText(text) {}
    JS::HandleId get(JSContext* context); // void when out of memory

private:
    const char* const mText;
    JS::PersistentRootedId mKey;
};

// A new object with the properties of another one that no script has seen.
JSObject* copyObject(JSContext* context, JS::HandleObject pattern);

// Members of a new object. Scripts can write copies of values, but not delete them; keys, by which its functions find
// what it stands for, are ordinary properties.
bool addValue(JSContext* context, JS::HandleObject object, const char* name, JS::HandleValue value);
bool addCopy(JSContext* context, JS::HandleObject object, const char* name, const auto& value) {
    JS::RootedValue copy(context);
    return cocos2d::script::write(context, value, &copy) && addValue(context, object, name, copy);
}
bool addCopy(JSContext* context, JS::HandleObject object, MemberName& name, int number);
bool addKey(JSContext* context, JS::HandleObject object, const char* name, int id);
bool addObject(JSContext* context, JS::HandleObject object, const char* name, JS::HandleObject member);
// A new one with functions and constants, for what exists once.
bool addNewObject(JSContext* context, JS::HandleObject object, const char* name, const JSFunctionSpec* functions,
                  std::span<const ScriptObjectType::Constant> constants = {});
// Fields of a record by their names in its table. Their numbers are whole for scripts.
bool addField(JSContext* context, JS::HandleObject object, const data::Field& field, void* record);
bool addFields(JSContext* context, JS::HandleObject object, data::FieldTable table, void* record,
               std::span<const char* const> names); // up to the first null

} // namespace norv
