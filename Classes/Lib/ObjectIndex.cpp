#include "Lib/ObjectIndex.h"

#include "data/ObjectData.h"
#include "Lib/Object.h"
#include "Lib/ObjectWalk.h"

#include <algorithm>

namespace norv {

void ObjectIndex::rebuild(const ObjectWalk& objects) {
    for (auto& [id, instances] : mInstances) instances.clear();
    mIds.clear();
    for (Object* object : objects) {
        mInstances[static_cast<int>(object->getObjectData()->getId())].push_back(object);
        mIds.push_back({0, static_cast<int>(mIds.size()), object});
    }
    mInstancesValid = true;
    mIdsValid = false;
}

const std::vector<Object*>& ObjectIndex::getInstances(int objectId) const {
    static const std::vector<Object*> none;
    const auto found = mInstances.find(objectId);
    return found == mInstances.end() ? none : found->second;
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
