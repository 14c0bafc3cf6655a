#pragma once

#include <cstdint>
#include <vector>

namespace norv {

class Object;

// How everybody remembers an object that may leave the scene at any time: empty from the moment the object leaves
// (Object::finalize), whoever still holds the object itself. Costs eight bytes, and nothing when the object goes. Who
// only changes its layer, or goes through a portal, stays remembered.
//
// For several objects there is ObjectList. Only the parts that an object consists of know it by a plain pointer: they
// end with it.
//
//     ObjectRef mOwner;                                  // = object
//     if (Object* owner = mOwner.get()) owner->...       // null once it has left
//
// Main thread only for making them and for leaving; any thread may ask during the wall phase.
class ObjectRef {
public:
    ObjectRef() = default;
    ObjectRef(const Object* object); // null, or one that has left: empty
    Object* get() const {
        return mPlace != nowhere && places[mPlace].generation == mGeneration ? places[mPlace].object : nullptr;
    }
    explicit operator bool() const { return get(); }
    bool operator==(const ObjectRef& other) const { return get() == other.get(); }
    bool operator==(const Object* object) const { return get() == object; }
    bool isSame(const ObjectRef& other) const { // without a look at the objects; who has left still equals himself
        return mPlace == other.mPlace && mGeneration == other.mGeneration;
    }

private:
    friend class ObjectPresence;
    struct Place {
        Object* object;
        uint32_t generation; // grows when the object leaves, so that references to it no longer fit
    };
    static constexpr uint32_t nowhere = ~0u;
    static inline std::vector<Place> places;
    static inline std::vector<uint32_t> freePlaces;

    uint32_t mPlace = nowhere;
    uint32_t mGeneration = 0;
};

// What an object holds while others may remember it.
class ObjectPresence {
public:
    explicit ObjectPresence(Object* object);
    ~ObjectPresence() { end(); }
    ObjectPresence(const ObjectPresence&) = delete;
    ObjectPresence& operator=(const ObjectPresence&) = delete;
    void end(); // a second call does nothing
    const ObjectRef& getReference() const { return mReference; }

private:
    ObjectRef mReference;
};

} // namespace norv
