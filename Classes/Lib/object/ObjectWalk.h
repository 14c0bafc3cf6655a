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

    // What the body does, so that the memory for it is there in time.
    enum Work { anything, phase1, phase2, phase3, hits, lateUpdate };
    static constexpr int fetchReach = 8; // objects

    class Iterator {
    public:
        Iterator(Object* const* place, Object* const* end, Work work) : mPlace(place), mEnd(end), mWork(work) {
            passGone();
        }
        Object* operator*() const { return *mPlace; }
        Iterator& operator++() {
            ++mPlace;
            passGone();
            fetchAhead();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return mPlace != other.mPlace; }

    private:
        void passGone() {
            while (mPlace != mEnd && !*mPlace) ++mPlace;
        }
        void fetchAhead() const;
        Object* const* mPlace;
        Object* const* mEnd;
        Work mWork;
    };
    Iterator begin() const { return from(0); }
    Iterator end() const { return from(mObjects.size()); }
    Iterator from(size_t place, Work work = anything) const { return from(place, size(), work); }
    Iterator from(size_t place, size_t end, Work work) const { // knows nobody from there on
        return {mObjects.data() + place, mObjects.data() + end, work};
    }

    size_t size() const { return mObjects.size(); }            // with those that have gone
    Object* at(size_t place) const { return mObjects[place]; } // null when it has gone

private:
    std::vector<Object*> mObjects;
    ObjectWalk* const mOuter; // the walk in whose body this one takes place
};

} // namespace norv
