#include "Lib/scene/ObjectIndex.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"

#include <algorithm>
#include <iterator>

namespace norv {

void ObjectIndex::rebuild(const ObjectWalk& objects) {
    for (Lists* lists : {&mInstances, &mGroups}) {
        for (auto& [key, list] : *lists) list.clear();
    }
    mIds.clear();
    std::vector<Object*>& everybody = mGroups[anyGroup];
    for (Object* object : objects) {
        const data::ObjectData* definition = object->getObjectData();
        mInstances[static_cast<int>(definition->getId())].push_back(object);
        if (definition->getGroup() != anyGroup) mGroups[definition->getGroup()].push_back(object);
        everybody.push_back(object);
        mIds.push_back({0, static_cast<int>(mIds.size()), object});
    }
    mInstancesValid = true;
    mIdsValid = false;
    mLockChanges = data::PlayObjectData::getLockChanges() - 1;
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
        for (Entry& entry : mIds) entry.instanceId = entry.object->getInstanceId();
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
