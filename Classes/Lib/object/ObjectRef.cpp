#include "Lib/object/ObjectRef.h"

#include "Lib/object/Object.h"

#include <utility>

namespace norv {

ObjectRef::ObjectRef(const Object* object) {
    if (!object || object->getPresence().mPlace == nowhere) return;
    mPlace = object->getPresence().mPlace;
    mGeneration = places[mPlace].generation;
}

ObjectPresence::ObjectPresence(Object* object) {
    if (ObjectRef::freePlaces.empty()) {
        mPlace = static_cast<uint32_t>(ObjectRef::places.size());
        ObjectRef::places.push_back({object, 0});
        ObjectRef::freePlaces.reserve(ObjectRef::places.capacity()); // leaving needs no memory
        return;
    }
    mPlace = ObjectRef::freePlaces.back();
    ObjectRef::freePlaces.pop_back();
    ObjectRef::places[mPlace].object = object;
}

void ObjectPresence::end() {
    const uint32_t place = std::exchange(mPlace, ObjectRef::nowhere);
    if (place == ObjectRef::nowhere) return;
    ObjectRef::places[place].object = nullptr;
    ++ObjectRef::places[place].generation;
    ObjectRef::freePlaces.push_back(place);
}

} // namespace norv
