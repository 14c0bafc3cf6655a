#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct JSContext;
class JSObject;
namespace JS {
template<typename T>
class Handle;
}

namespace cocos2d {

// A plain value given to a script or got from one. Whatever is no number, boolean or text arrives as std::monostate,
// which goes out as undefined.
using ScriptValue = std::variant<std::monostate, bool, int, double, std::string>;

// A number, whole or not; nothing for any other value.
inline std::optional<double> getNumber(const ScriptValue& value) {
    if (const auto* number = std::get_if<int>(&value)) return *number;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    return std::nullopt;
}

// The one script context with its global object. A script that fails, whatever it does wrong, ends in false and one
// call of the error reporter.
//
// Natives that need the engine's own types include script/ScriptObjects.h.
class ScriptingCore {
public:
    static ScriptingCore* getInstance();

    using RegisterCallback = std::function<void(JSContext*, JS::Handle<JSObject*> global)>;
    void addRegisterCallback(RegisterCallback callback);
    bool start();   // makes context and global object, then runs the callbacks in order
    void cleanup(); // ends the context; all later calls give false

    JSContext* getGlobalContext() const;           // null while not started
    JS::Handle<JSObject*> getGlobalObject() const; // only while started
    bool runScript(const std::string& path);       // through the file utilities
    // In the global object. Errors name the file, or whatever else tells where the text stands.
    bool evalString(std::string_view text, const char* file = nullptr);
    using ErrorReporter = std::function<void(const char* message, const char* file, unsigned line)>;
    void setErrorReporter(ErrorReporter reporter); // the file is null when there is none

    // Calls a function of the script side, such as ("Norv.plugins", "updatePlugins", {dt}), with that object as `this`.
    // False when the call fails, and without an error when the object or the function is missing.
    bool callFunction(const char* object, const char* name, std::initializer_list<ScriptValue> arguments,
                      ScriptValue* result = nullptr);

    // Reports and clears what a failed call into the script engine left behind.
    void reportPendingError();
    // For natives that end their script without an exception: names the place of the script that runs.
    void reportFailure(const char* message);

private:
    void report(const char* message, const char* file, unsigned line);
    ScriptingCore();
    ~ScriptingCore();
    void update();
    void reportFailedPromises();

    struct Engine;
    std::unique_ptr<Engine> mEngine; // while started
    std::vector<RegisterCallback> mRegisterCallbacks;
    ErrorReporter mErrorReporter;
};

// The engine's own classes for scripts: cc.Node, cc.Layer and cc.LabelTTF. A register callback.
void registerEngineBindings(JSContext* context, JS::Handle<JSObject*> global);
void releaseEngineBindings(JSContext* context); // by cleanup()

// Every font name that a script gives to a label passes through this function, when there is one.
using FontNameHook = std::function<std::string(const std::string& name)>;
FontNameHook setFontNameHook(FontNameHook hook); // gives the one before
const FontNameHook& getFontNameHook();

} // namespace cocos2d
