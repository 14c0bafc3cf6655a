#include "Lib/effects/ShaderValue.h"

#include "data/Json.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

ShaderValue* ShaderValue::create() {
    auto* value = new ShaderValue;
    return autoreleaseIf(value->init(0), value);
}

void ShaderValue::setValue(float target, float seconds) {
    target = std::clamp(target, 0.0f, 1.0f);
    if (seconds > 0) {
        TimerFloat::setValue(target, seconds);
        return;
    }
    mValue = mNext = mPrev = target;
    mState = idle;
}

void ShaderValue::copy(const ShaderValue* other) {
    mValue = other->mValue;
    mNext = other->mNext;
    mPrev = other->mPrev;
    mOld = other->mOld;
    mIgnored = other->mIgnored;
    mElapsed = other->mElapsed;
    mSeconds = other->mSeconds;
    mState = other->mState;
}

void ShaderValue::getJsonData(data::json::Value& json, data::json::Allocator& allocator) const {
    json.AddMember("value", mValue, allocator);
    json.AddMember("nextValue", mNext, allocator);
    json.AddMember("prevValue", mPrev, allocator);
    json.AddMember("oldValue", mOld, allocator);
    json.AddMember("ignored", mIgnored, allocator);
    json.AddMember("timer", mElapsed, allocator);
    json.AddMember("seconds", mSeconds, allocator);
}

void ShaderValue::setJsonData(const data::json::Value& json) {
    const auto read = [&json](const char* key) {
        float number = 0;
        data::json::read(data::json::member(json, key), number);
        return number;
    };
    mValue = read("value");
    mNext = read("nextValue");
    mPrev = read("prevValue");
    mOld = read("oldValue");
    mIgnored = data::json::getBool(json, "ignored");
    mElapsed = read("timer");
    mSeconds = read("seconds");
    mState = mElapsed < mSeconds && mValue != mNext ? processing : idle;
}

} // namespace norv
