#include "data/RecordLists.h"

#include <cstdlib>

namespace norv::data {

namespace {
template<class Box, class Convert>
cocos2d::__Array* readValues(const json::Value& list, Convert convert) {
    cocos2d::__Array* values = cocos2d::__Array::create();
    for (const json::Value& element : json::Elements(list)) {
        const cocos2d::AutoreleaseScope scope;
        values->addObject(Box::create(convert(element)));
    }
    return values;
}
} // namespace

cocos2d::__Array* readIntegers(const json::Value& list) {
    return readValues<cocos2d::__Integer>(list, [](const json::Value& value) { return json::toInt(value); });
}
cocos2d::__Array* readDoubles(const json::Value& list) {
    return readValues<cocos2d::__Double>(list, [](const json::Value& value) { return json::toDouble(value); });
}
cocos2d::__Array* readBools(const json::Value& list) {
    return readValues<cocos2d::__Bool>(list, [](const json::Value& value) { return json::toBool(value); });
}
cocos2d::__Array* readTexts(const json::Value& list) { return readValues<cocos2d::__String>(list, json::text); }

int toKey(const json::Value& name) { return std::atoi(name.GetString()); }

} // namespace norv::data
