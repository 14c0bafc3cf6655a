#include "Lib/scene/ObjectIndex.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/SceneLayer.h"

#include <algorithm>
#include <iterator>

namespace norv {

void ObjectIndex::rebuild(const ObjectWalk& objects) {
    for (Lists* lists : {&mInstances, &mGroups}) {
        for (auto& [key, list] : *lists) list.clear();
    }
    for (Object* object : objects) {
        forEachList(object, [object](std::vector<Object*>& list) { list.push_back(object); });
    }
    mInstancesValid = true;
    mIdsValid = false;
    mLockChanges = data::PlayObjectData::getLockChanges() - 1;
}

template<class Function>
void ObjectIndex::forEachList(const Object* object, Function function) {
    const data::ObjectData* definition = object->getObjectData();
    function(mInstances[static_cast<int>(definition->getId())]);
    if (definition->getGroup() != anyGroup) function(mGroups[definition->getGroup()]);
    if (definition->getConnectSettingFlag()) function(mGroups[connectingGroup]);
    function(mGroups[anyGroup]);
}

// Bullets come and go in every frame, and a whole crowd may turn into other objects at once. Adding an object therefore
// doesn't build the index anew.
void ObjectIndex::add(Object* object, const Object* nextTo) {
    if (!mInstancesValid) return;
    if (nextTo) {
        if (!addBehind(object, nextTo)) return invalidate();
    } else if (object->getSceneLayer()->getType() == SceneLayer::menu) {
        return invalidate(); // menus stand in the order in which they were shown
    } else {
        addLast(object);
    }
    addId(object, nextTo);
    if (object->getPlayObjectData()->getLock()) --mLockChanges;
}

void ObjectIndex::addLast(Object* object) {
    const auto standsBefore = [object](const Object* other) { // scene layers come from the highest id down, then menus
        const SceneLayer* layer = other->getSceneLayer();
        return layer->getType() == SceneLayer::scene && layer->getLayerId() >= object->getSceneLayer()->getLayerId();
    };
    forEachList(object, [&](std::vector<Object*>& list) {
        auto place = list.end();
        while (place != list.begin() && !standsBefore(place[-1])) --place;
        list.insert(place, object);
    });
}

// In each list the object stands behind the last entry that comes before it in the layers. False when `nextTo` is not
// in the index.
bool ObjectIndex::addBehind(Object* object, const Object* nextTo) {
    std::vector<Object*>& all = mGroups[anyGroup];
    const auto found = std::find(all.begin(), all.end(), nextTo);
    if (found == all.end()) return false;
    const size_t place = found - all.begin() + 1;
    const data::ObjectData* definition = object->getObjectData();
    const auto addWhere = [&](std::vector<Object*>& list, auto belongs) {
        size_t before = place;
        while (before > 0 && !belongs(all[before - 1]->getObjectData())) --before;
        const auto last = before > 0 ? std::find(list.begin(), list.end(), all[before - 1]) + 1 : list.begin();
        list.insert(last, object);
    };
    addWhere(mInstances[static_cast<int>(definition->getId())],
             [definition](const data::ObjectData* other) { return other->getId() == definition->getId(); });
    if (definition->getGroup() != anyGroup) {
        addWhere(mGroups[definition->getGroup()],
                 [definition](const data::ObjectData* other) { return other->getGroup() == definition->getGroup(); });
    }
    if (definition->getConnectSettingFlag()) {
        addWhere(mGroups[connectingGroup],
                 [](const data::ObjectData* other) { return other->getConnectSettingFlag(); });
    }
    mGroups[anyGroup].insert(mGroups[anyGroup].begin() + place, object);
    return true;
}

void ObjectIndex::remove(const Object* object) {
    if (!mInstancesValid) return;
    const auto erase = [object](std::vector<Object*>& list) {
        const auto place = std::find(list.begin(), list.end(), object);
        if (place != list.end()) list.erase(place);
    };
    forEachList(object, erase);
    erase(mLocked);
    removeId(object);
}

const std::vector<Object*>& ObjectIndex::find(const Lists& lists, int key) {
    static const std::vector<Object*> none;
    const auto found = lists.find(key);
    return found == lists.end() ? none : found->second;
}

const std::vector<Object*>& ObjectIndex::getLocked() {
    const unsigned int changes = data::PlayObjectData::getLockChanges();
    if (mLockChanges != changes) {
        mLockChanges = changes;
        mLocked.clear();
        const auto isLocked = [](const Object* object) { return object->getPlayObjectData()->getLock(); };
        std::copy_if(getGroup(anyGroup).begin(), getGroup(anyGroup).end(), std::back_inserter(mLocked), isLocked);
    }
    return mLocked;
}

// --- instance ids ---

namespace {
bool isBefore(const ObjectIndex::Entry& entry, int id) { return entry.instanceId < id; }
} // namespace

const std::vector<ObjectIndex::Entry>& ObjectIndex::getIds() {
    if (mIdsValid) return mIds;
    mIds.clear();
    for (Object* object : getGroup(anyGroup)) mIds.push_back({object->getInstanceId(), object});
    // Menu objects count their ids anew, so two objects may have the same id.
    std::stable_sort(mIds.begin(), mIds.end(),
                     [](const Entry& a, const Entry& b) { return a.instanceId < b.instanceId; });
    mIdsValid = true;
    return mIds;
}

std::pair<const ObjectIndex::Entry*, const ObjectIndex::Entry*> ObjectIndex::getByInstanceId(int instanceId) {
    const std::vector<Entry>& ids = getIds();
    const Entry* end = ids.data() + ids.size();
    const Entry* first = std::lower_bound(ids.data(), end, instanceId, isBefore);
    const Entry* last = first;
    while (last != end && last->instanceId == instanceId) ++last;
    return {first, last};
}

void ObjectIndex::addId(Object* object, const Object* nextTo) {
    if (!mIdsValid) return;
    const int id = object->getInstanceId();
    auto place = std::lower_bound(mIds.begin(), mIds.end(), id, isBefore);
    if (place != mIds.end() && place->instanceId == id) {
        if (place->object != nextTo) {
            mIdsValid = false; // objects with the same id stand in the order of the layers
            return;
        }
        ++place; // an object that takes another's place takes over its id
    }
    mIds.insert(place, {id, object});
}

void ObjectIndex::removeId(const Object* object) {
    if (!mIdsValid) return;
    auto place = std::lower_bound(mIds.begin(), mIds.end(), object->getInstanceId(), isBefore);
    while (place != mIds.end() && place->object != object && place->instanceId == object->getInstanceId()) ++place;
    if (place != mIds.end() && place->object == object) {
        mIds.erase(place);
    } else {
        mIdsValid = false;
    }
}

} // namespace norv
