#include "Lib/object/ObjectRef.h"

#include "Lib/object/Object.h"

#include <utility>

namespace norv {

ObjectRef::ObjectRef(const Object* object) {
    if (object) *this = object->getPresence().getReference();
}

ObjectPresence::ObjectPresence(Object* object) {
    if (ObjectRef::freePlaces.empty()) {
        mReference.mPlace = static_cast<uint32_t>(ObjectRef::places.size());
        ObjectRef::places.push_back({object, 0});
        ObjectRef::freePlaces.reserve(ObjectRef::places.capacity()); // so that leaving needs no memory
        return;
    }
    mReference.mPlace = ObjectRef::freePlaces.back();
    ObjectRef::freePlaces.pop_back();
    ObjectRef::Place& place = ObjectRef::places[mReference.mPlace];
    place.object = object;
    mReference.mGeneration = place.generation;
}

void ObjectPresence::end() {
    const uint32_t place = std::exchange(mReference, {}).mPlace;
    if (place == ObjectRef::nowhere) return;
    ObjectRef::places[place].object = nullptr;
    ++ObjectRef::places[place].generation;
    ObjectRef::freePlaces.push_back(place);
}

} // namespace norv
