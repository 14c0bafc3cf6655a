#include "data/RecordLists.h"

#include <cstdio>
#include <cstdlib>

namespace norv::data {

void reportSkipped(const json::Value& element) {
    std::fprintf(stderr, "Left out an entry of the project that can't be read: id %d, name \"%s\"\n",
                 json::getInt(element, "id", -1), json::getString(element, "name")->getCString());
}

cocos2d::__Array* readIntegers(const json::Value& list) {
    cocos2d::__Array* numbers = cocos2d::__Array::create();
    for (const json::Value& element : json::Elements(list))
        numbers->addObject(cocos2d::__Integer::create(json::toInt(element)));
    return numbers;
}

cocos2d::__Array* readDoubles(const json::Value& list) {
    cocos2d::__Array* numbers = cocos2d::__Array::create();
    for (const json::Value& element : json::Elements(list))
        numbers->addObject(cocos2d::__Double::create(json::toDouble(element)));
    return numbers;
}

int toKey(const json::Value& name) { return std::atoi(name.GetString()); }

} // namespace norv::data
