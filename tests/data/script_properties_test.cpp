#include "base/Values.h"
#include "data/ScriptObject.h"
#include "script/JsProperties.h"

#include <optional>

namespace {

template<class Value>
std::optional<Value> read(bool (*reader)(void*, void*, const char*, Value*), ScriptObject& object) {
    Value value{};
    return reader(object.context(), object.address(), "p", &value) ? std::optional(value) : std::nullopt;
}

} // namespace

TEST(ScriptProperties, eachKindOfValueReadsAsItsTypeOrNotAtAll) {
    const struct {
        const char* object;
        std::optional<bool> asBool;
        std::optional<int> asInt;
        std::optional<double> asDouble;
    } cases[] = {
        {"{p: true}", true, 1, 1.0},
        {"{p: 2.9}", true, 2, 2.9},
        {"{p: -2.9}", true, -2, -2.9},
        {"{p: 0.0}", false, 0, 0.0},
        {"{p: null}", false, 0, 0.0},
        {"{p: 1e10}", true, {}, 1e10},
        {"{p: '5'}", {}, {}, {}},
        {"{p: {}}", {}, {}, {}},
        {"{p: undefined}", {}, {}, {}},
        {"{}", {}, {}, {}},
        {"{get p() { throw 1; }}", {}, {}, {}},
    };
    for (const auto& expected : cases) {
        ScriptObject object(expected.object);
        EXPECT_EQ(read(getJsBoolProperty, object), expected.asBool) << expected.object;
        EXPECT_EQ(read(getJsIntProperty, object), expected.asInt) << expected.object;
        EXPECT_EQ(read(getJsDoubleProperty, object), expected.asDouble) << expected.object;
        EXPECT_FALSE(JS_IsExceptionPending(object.context())) << expected.object;
    }
}

TEST(ScriptProperties, notANumberIsTrueAndNoInteger) {
    ScriptObject object("{p: NaN}");
    EXPECT_EQ(read(getJsBoolProperty, object), true);
    EXPECT_EQ(read(getJsIntProperty, object), std::nullopt);
}

TEST(ScriptProperties, theAssignedScriptIsWrittenOutAsText) {
    const struct {
        const char* object;
        const char* text; // null: not read
    } cases[] = {
        {"{assignScript: 'a + \\u3042'}", "a + \u3042"},
        {"{assignScript: 12}", "12"},
        {"{assignScript: 1.5}", "1.5"},
        {"{assignScript: true}", "true"},
        {"{assignScript: null}", ""},
        {"{assignScript: Symbol()}", nullptr},
        {"{}", nullptr},
    };
    for (const auto& expected : cases) {
        ScriptObject object(expected.object);
        cocos2d::__String* text = nullptr;
        EXPECT_EQ(getJsAssignScript(object.context(), object.address(), &text), expected.text != nullptr)
            << expected.object;
        EXPECT_STREQ(text ? text->getCString() : nullptr, expected.text) << expected.object;
    }
}
