#pragma once

#include "Lib/values/ValueTimers.h"

#include <rapidjson/fwd.h>

namespace norv {

// How strong an effect is: 0 (not at all) to 1.
class ShaderValue : public TimerFloat {
public:
    static ShaderValue* create();

    // At once without a time. What is already the value or the target changes nothing: effects are applied again and
    // again and must not start over.
    void setValue(float target, float seconds);

    bool getIgnored() const { return mIgnored; } // the effect rests, whatever its value
    void setIgnored(bool ignored) { mIgnored = ignored; }

    void copy(const ShaderValue* other); // with a move that is under way

    // For save slots: a move goes on for the time that was left.
    void getJsonData(rapidjson::Value& json, rapidjson::MemoryPoolAllocator<rapidjson::CrtAllocator>& allocator) const;
    void setJsonData(const rapidjson::Value& json);

private:
    bool mIgnored = false;
};

} // namespace norv
