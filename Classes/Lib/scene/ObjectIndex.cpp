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
    function(mGroups[anyGroup]);
}

// Bullets come and go in every frame, so they cost no new index.
void ObjectIndex::add(Object* object) {
    if (!mInstancesValid) return;
    const auto standsBefore = [object](const Object* other) { // scene layers come from the highest id down, then menus
        const SceneLayer* layer = other->getSceneLayer();
        return layer->getType() == SceneLayer::scene && layer->getLayerId() >= object->getSceneLayer()->getLayerId();
    };
    forEachList(object, [&](std::vector<Object*>& list) {
        auto place = list.end();
        while (place != list.begin() && !standsBefore(place[-1])) --place;
        list.insert(place, object);
    });
    mIdsValid = false;
    if (object->getPlayObjectData()->getLock()) --mLockChanges;
}

void ObjectIndex::remove(const Object* object) {
    if (!mInstancesValid) return;
    const auto erase = [object](std::vector<Object*>& list) {
        const auto place = std::find(list.begin(), list.end(), object);
        if (place != list.end()) list.erase(place);
    };
    forEachList(object, erase);
    erase(mLocked);
    mIdsValid = false;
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

std::pair<const ObjectIndex::Entry*, const ObjectIndex::Entry*> ObjectIndex::getByInstanceId(int instanceId) {
    if (!mIdsValid) {
        mIds.clear();
        for (Object* object : getGroup(anyGroup)) {
            mIds.push_back({object->getInstanceId(), static_cast<int>(mIds.size()), object});
        }
        // Menu objects count their ids anew, so two may have the same one.
        std::sort(mIds.begin(), mIds.end(), [](const Entry& a, const Entry& b) {
            return a.instanceId != b.instanceId ? a.instanceId < b.instanceId : a.place < b.place;
        });
        mIdsValid = true;
    }
    const auto isBefore = [](const Entry& entry, int id) { return entry.instanceId < id; };
    const Entry* end = mIds.data() + mIds.size();
    const Entry* first = std::lower_bound(static_cast<const Entry*>(mIds.data()), end, instanceId, isBefore);
    const Entry* last = first;
    while (last != end && last->instanceId == instanceId) ++last;
    return {first, last};
}

} // namespace norv
