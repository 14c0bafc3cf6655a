#pragma once

#include "base/Containers.h"

namespace norv::data {

// The live switches, or variables, of one record, as far as they have been asked for. All others are as their
// definition says. The built-in ones, with ids below the end, have a place of their own.
template<class Data, class Definition, int builtInEnd>
class PlayValueList {
public:
    using Value = Data;

    Data* find(int id) const { // null when it isn't made yet
        if (id > 0 && id < builtInEnd) return mBuiltIn[id];
        return mOthers ? static_cast<Data*>(mOthers->objectForKey(id)) : nullptr;
    }

    void add(Data* data) {
        const int id = static_cast<int>(data->getId());
        if (id > 0 && id < builtInEnd) {
            mBuiltIn[id] = data;
            return;
        }
        if (!mOthers) mOthers = cocos2d::__Dictionary::create();
        mOthers->setObject(data, id);
    }

    void clear() {
        for (auto& data : mBuiltIn) data = nullptr;
        mOthers = nullptr;
    }

    // The function may make others meanwhile.
    template<class Act>
    void forEach(Act act) const {
        const cocos2d::RefPtr<cocos2d::__Dictionary> others = mOthers;
        for (Data* data : cocos2d::walk<Data>(others.get())) act(data);
        for (const auto& place : mBuiltIn) {
            if (const cocos2d::RefPtr<Data> data = place) act(data.get());
        }
    }

    Definition* getDefinition(int id) const {
        return mDefinitions ? static_cast<Definition*>(mDefinitions->objectForKey(id)) : nullptr;
    }
    auto walkDefinitions() const { return cocos2d::walk<Definition>(mDefinitions.get()); }
    void shareDefinitions(const PlayValueList& other) { mDefinitions = other.mDefinitions; }
    void setDefinitions(cocos2d::__Dictionary* definitions) { mDefinitions = definitions; }

private:
    cocos2d::RefPtr<Data> mBuiltIn[builtInEnd]; // by id
    cocos2d::RefPtr<cocos2d::__Dictionary> mOthers;
    cocos2d::RefPtr<cocos2d::__Dictionary> mDefinitions; // by id, in their order; shared by all records of an object
};

} // namespace norv::data
