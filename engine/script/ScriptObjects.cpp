#include "script/ScriptObjects.h"

#include "base/Utf8.h"
#include "script/ScriptingCore.h"

#include <js/CharacterEncoding.h>
#include <js/PropertyAndElement.h>
#include <js/String.h>

namespace cocos2d {

ScriptScope::ScriptScope()
    : mContext(ScriptingCore::getInstance()->getGlobalContext()),
      mRealm(mContext, ScriptingCore::getInstance()->getGlobalObject()) {}

bool toText(JSContext* context, JS::HandleValue value, std::string* text) {
    if (!value.isString()) return false;
    JSLinearString* string = JS_EnsureLinearString(context, value.toString());
    if (!string) return false;
    text->resize(JS::GetDeflatedUTF8StringLength(string));
    JS::DeflateStringToUTF8Buffer(string, mozilla::Span<char>(text->data(), text->size()));
    return true;
}

JSString* toScriptString(JSContext* context, std::string_view text) {
    if (JSString* string = JS_NewStringCopyUTF8N(context, JS::UTF8Chars(text.data(), text.size()))) return string;
    JS_ClearPendingException(context); // the text isn't UTF-8: invalid bytes are left out
    std::u32string codePoints;
    readCodePoints(text, &codePoints);
    std::string sound = codePointsToUtf8(codePoints);
    return JS_NewStringCopyUTF8N(context, JS::UTF8Chars(sound.data(), sound.size()));
}

} // namespace cocos2d
