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

// A plain value for a script or from one. A value that is no number, boolean or text arrives as std::monostate, which
// is passed to scripts as undefined.
using ScriptValue = std::variant<std::monostate, bool, int, double, std::string>;

// A number, whole or not; nothing for any other value.
inline std::optional<double> getNumber(const ScriptValue& value) {
    if (const auto* number = std::get_if<int>(&value)) return *number;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    return std::nullopt;
}

// The one script context with its global object. When a script fails, whatever the reason, the call gives false and the
// error reporter is called once.
//
// Functions that need the script library's own types include script/ScriptObjects.h.
class ScriptingCore {
public:
    static ScriptingCore* getInstance();

    using RegisterCallback = std::function<void(JSContext*, JS::Handle<JSObject*> global)>;
    void addRegisterCallback(RegisterCallback callback);
    bool start();   // makes context and global object, then calls the register callbacks in order
    void cleanup(); // ends the context; all later calls give false

    JSContext* getGlobalContext() const;           // null while not started
    JS::Handle<JSObject*> getGlobalObject() const; // only while started
    bool runScript(const std::string& path);       // through the file utilities
    // Runs the text in the global object. Errors name the file, or another text that tells where the script stands.
    bool evalString(std::string_view text, const char* file = nullptr);
    using ErrorReporter = std::function<void(const char* message, const char* file, unsigned line)>;
    void setErrorReporter(ErrorReporter reporter); // the file is null when it is unknown

    // Calls a function of a script object, such as ("Norv.plugins", "updatePlugins", {dt}), with the object as `this`.
    // False when the call fails, and also, without an error, when the object or the function is missing.
    bool callFunction(const char* object, const char* name, std::initializer_list<ScriptValue> arguments,
                      ScriptValue* result = nullptr);

    // Reports and clears the error that a failed call into the script library left.
    void reportPendingError();
    // For native functions that end their script without an exception: reports the message with the script's current
    // line.
    void reportFailure(const char* message);

private:
    void report(const char* message, const char* file, unsigned line);
    ScriptingCore();
    ~ScriptingCore();
    void update();
    void reportFailedPromises();

    struct Engine;
    std::unique_ptr<Engine> mEngine; // null unless started
    std::vector<RegisterCallback> mRegisterCallbacks;
    ErrorReporter mErrorReporter;
};

// The engine's own classes for scripts: cc.Node, cc.Layer and cc.LabelTTF. To be added as a register callback.
void registerEngineBindings(JSContext* context, JS::Handle<JSObject*> global);
void releaseEngineBindings(JSContext* context); // called by cleanup()

// Every font name that a script gives to a label passes through the hook, when there is one.
using FontNameHook = std::function<std::string(const std::string& name)>;
FontNameHook setFontNameHook(FontNameHook hook); // gives the former hook
const FontNameHook& getFontNameHook();

} // namespace cocos2d
