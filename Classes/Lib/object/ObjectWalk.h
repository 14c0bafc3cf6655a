#pragma once

#include "base/Containers.h"

#include <utility>
#include <vector>

namespace norv {

class Object;

// Walks through a copy of an object list, for loops whose body may remove, create or reorder objects. Objects that
// leave their layer meanwhile are skipped, and stay in memory until the outermost walk ends. The copies' memory is used
// again.
//
//     for (Object* object : ObjectWalk(layer->getObjectList())) object->update(dt);
class ObjectWalk {
public:
    ObjectWalk();
    explicit ObjectWalk(const cocos2d::__Array* objects) : ObjectWalk() { add(objects); }
    ~ObjectWalk();
    ObjectWalk(const ObjectWalk&) = delete;
    ObjectWalk& operator=(const ObjectWalk&) = delete;

    void add(const cocos2d::__Array* objects); // before the loop
    void add(Object* object) { mObjects.push_back(object); }
    static void leave(Object* object); // called when the layer removes the object
    static void releaseGone();         // called between objects: releases those that have left, unless walks are nested

    class Iterator {
    public:
        Iterator(Object* const* place, Object* const* end) : mPlace(place), mEnd(end) { passGone(); }
        Object* operator*() const { return *mPlace; }
        Iterator& operator++() {
            ++mPlace;
            passGone();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return mPlace != other.mPlace; }

    private:
        void passGone() {
            while (mPlace != mEnd && !*mPlace) ++mPlace;
        }
        Object* const* mPlace;
        Object* const* mEnd;
    };
    Iterator begin() const { return {mObjects.data(), mObjects.data() + size()}; }
    Iterator end() const { return {mObjects.data() + size(), mObjects.data() + size()}; }
    struct Range {
        Iterator first, last;
        Iterator begin() const { return first; }
        Iterator end() const { return last; }
    };
    Range from(size_t place) const { return {{mObjects.data() + place, mObjects.data() + size()}, end()}; }

    size_t size() const { return mObjects.size(); }            // includes objects that have left
    Object* at(size_t place) const { return mObjects[place]; } // null when the object has left or was taken
    Object* take(size_t place) { return std::exchange(mObjects[place], nullptr); } // the walk skips it from now on

private:
    std::vector<Object*> mObjects;
    ObjectWalk* const mOuter; // the walk whose loop body has started this one
};

} // namespace norv
