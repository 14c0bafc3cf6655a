#pragma once

#include <cstdint>
#include <vector>

namespace norv {

class Object;

// A reference to an object that may leave the scene at any time. It becomes empty when the object leaves
// (Object::finalize), even if the object still exists in memory. An object that changes its layer or goes through a
// portal doesn't leave.
//
//     ObjectRef mOwner;                                  // = object
//     if (Object* owner = mOwner.get()) owner->...       // null once the object has left
//
// ObjectList holds several objects in this way. The parts of an object know it by a plain pointer, because they end
// with it. References are made on the main thread only; during the wall phase any thread may read them.
class ObjectRef {
public:
    ObjectRef() = default;
    ObjectRef(const Object* object); // empty for null or an object that has left
    Object* get() const {
        return mPlace != nowhere && places[mPlace].generation == mGeneration ? places[mPlace].object : nullptr;
    }
    explicit operator bool() const { return get(); }
    bool operator==(const ObjectRef& other) const { return get() == other.get(); }
    bool operator==(const Object* object) const { return get() == object; }
    bool isSame(const ObjectRef& other) const { // also true for two references to the same object that has left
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

// The part of an object to which references lead. They become empty when it ends.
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
