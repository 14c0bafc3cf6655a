#include "data/Json.h"

#include "base/Values.h"

#include <limits>

namespace norv::data::json {

namespace {
const Value nullValue;
}

const Value& member(const Value& json, std::string_view key) {
    if (!json.IsObject()) return nullValue;
    for (const auto& entry : json.GetObject()) {
        if (std::string_view(entry.name.GetString(), entry.name.GetStringLength()) == key) return entry.value;
    }
    return nullValue;
}

int toInt(const Value& value, int otherwise) {
    if (value.IsInt()) return value.GetInt();
    if (!value.IsNumber()) return otherwise;
    const double number = value.GetDouble();
    constexpr double least = std::numeric_limits<int>::min(), greatest = std::numeric_limits<int>::max();
    return number > least - 1 && number < greatest + 1 ? static_cast<int>(number) : otherwise;
}

double toDouble(const Value& value, double otherwise) { return value.IsNumber() ? value.GetDouble() : otherwise; }

bool toBool(const Value& value, bool otherwise) { return value.IsBool() ? value.GetBool() : otherwise; }

cocos2d::__String* toString(const Value& value, std::string_view otherwise) {
    return cocos2d::__String::create(value.IsString() ? std::string_view(value.GetString(), value.GetStringLength())
                                                      : otherwise);
}

const Value& Elements::at(int index) const { return index >= 0 && index < count() ? mBegin[index] : nullValue; }

} // namespace norv::data::json
