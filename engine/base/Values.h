#pragma once

#include "base/Ref.h"

#include <string>
#include <string_view>

namespace cocos2d {

// Immutable boxes that let plain values stand in the retaining containers.
template<class T>
class Boxed final : public Ref {
public:
    static Boxed* create(T value) { return static_cast<Boxed*>((new Boxed(value))->autorelease()); }
    T getValue() const { return mValue; }

private:
    explicit Boxed(T value) : mValue(value) {}
    const T mValue;
};

using __Integer = Boxed<int>;
using __Float = Boxed<float>;
using __Double = Boxed<double>;
using __Bool = Boxed<bool>;

// Owns a copy of its bytes (UTF-8), which may hold zeros.
class __String final : public Ref {
public:
    static __String* create(std::string_view text) {
        return static_cast<__String*>((new __String(text))->autorelease());
    }
    const char* getCString() const { return mText.c_str(); }
    const std::string& getValue() const { return mText; }
    size_t length() const { return mText.size(); }

private:
    explicit __String(std::string_view text) : mText(text) {}
    const std::string mText;
};

} // namespace cocos2d
