#pragma once

#include "Lib/values/ValueTimers.h"

#include <rapidjson/fwd.h>

namespace norv {

// How strong an effect is: 0 (not at all) to 1.
class ShaderValue : public TimerFloat {
public:
    static ShaderValue* create();

    // Changes at once when seconds is 0. Nothing happens when the value or its target is the same already: effects are
    // applied again and again and must not start over.
    void setValue(float target, float seconds);

    bool getIgnored() const { return mIgnored; } // whether the effect rests, whatever its value
    void setIgnored(bool ignored) { mIgnored = ignored; }

    void copy(const ShaderValue* other); // also copies a change that is under way

    // For save slots: after loading, a change goes on for the remaining time.
    void getJsonData(rapidjson::Value& json, rapidjson::MemoryPoolAllocator<rapidjson::CrtAllocator>& allocator) const;
    void setJsonData(const rapidjson::Value& json);

private:
    bool mIgnored = false;
};

} // namespace norv
