#pragma once

#include "base/Containers.h"

#include <vector>

namespace norv {

class Object;

// The live objects as they stood when the loop began, for loops whose body may remove, create or reorder objects. Those
// that leave their layer meanwhile are passed over and stay in memory until no walk goes on. Costs no allocation once
// as many objects have been walked before.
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
    static void leave(Object* object); // the layer removes it
    static void releaseGone();         // nobody is at work in a body now; walks further out may still be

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

    size_t size() const { return mObjects.size(); }            // with those that have gone
    Object* at(size_t place) const { return mObjects[place]; } // null when it has gone

private:
    std::vector<Object*> mObjects;
    ObjectWalk* const mOuter; // the walk in whose body this one takes place
};

} // namespace norv
