#pragma once

#include <gtest/gtest.h>

#include <js/CompilationAndEvaluation.h>
#include <js/Initialization.h>
#include <js/SourceText.h>
#include <jsapi.h>

#include <string>

// What a script expression gives, as records and property readers take it. The engine runs until the program ends.
class ScriptObject {
public:
    explicit ScriptObject(const std::string& expression)
        : mRealm(Engine::get().context, Engine::get().global), mObject(context()) {
        const std::string text = "(" + expression + ")";
        JS::SourceText<mozilla::Utf8Unit> source;
        JS::RootedValue value(context());
        const bool evaluated = source.init(context(), text.data(), text.size(), JS::SourceOwnership::Borrowed) &&
                               JS::Evaluate(context(), JS::CompileOptions(context()), source, &value);
        EXPECT_TRUE(evaluated && value.isObject()) << text;
        if (value.isObject()) mObject = &value.toObject();
    }
    JSContext* context() const { return Engine::get().context; }
    void* address() { return mObject.address(); }

private:
    struct Engine {
        JSContext* context;
        JS::PersistentRootedObject global;

        Engine() {
            JS_Init();
            context = JS_NewContext(JS::DefaultHeapMaxBytes);
            JS::InitSelfHostedCode(context);
            static const JSClass globalClass = {
                "global", JSCLASS_GLOBAL_FLAGS, &JS::DefaultGlobalClassOps, nullptr, nullptr, nullptr};
            global.init(context, JS_NewGlobalObject(context, &globalClass, nullptr, JS::FireOnNewGlobalHook,
                                                    JS::RealmOptions()));
        }
        ~Engine() {
            global.reset();
            JS_DestroyContext(context);
            JS_ShutDown();
        }
        static Engine& get() {
            static Engine engine;
            return engine;
        }
    };

    JSAutoRealm mRealm;
    JS::RootedObject mObject;
};
