#include "Lib/ObjectSetNode.h"

#include "data/ScenePartData.h"
#include "Lib/Object.h"

#include <algorithm>
#include <tuple>

using namespace cocos2d;

namespace norv {

bool ObjectSetNode::Entry::operator<(const Entry& other) const {
    return std::tie(priority, placementPriority, localZ, arrival) <
           std::tie(other.priority, other.placementPriority, other.localZ, other.arrival);
}

void ObjectSetNode::sortObjects() {
    const bool hadConnectedObjects = mHasConnectedObjects;
    const bool changed = updateEntries();
    if (!changed && !mHasConnectedObjects && !hadConnectedObjects) return;
    mDrawingOrder.clear();
    for (const Entry& entry : mEntries) mDrawingOrder.emplace_back(entry.node);
    if (mHasConnectedObjects) placeConnectedObjects();
}

// False when everything still stands as it did.
bool ObjectSetNode::updateEntries() {
    const bool changed = std::exchange(mChanged, false);
    if (changed) {
        mEntries.clear();
        for (const auto& child : mChildren) { // these stay in order of arrival, as nobody sorts them
            mEntries.push_back({child, dynamic_cast<Object*>(child.get()), 0, 0, 0, static_cast<int>(mEntries.size())});
        }
    }
    mHasConnectedObjects = false;
    for (Entry& entry : mEntries) {
        entry.localZ = entry.node->getLocalZOrder();
        if (!entry.object) continue;
        const data::ScenePartObjectData* placement = entry.object->getScenePartObjectData();
        const __Array* connected = entry.object->getConnectObjectDispPriorityList();
        entry.priority = entry.object->getDispPriority();
        entry.placementPriority = placement ? placement->getDispPriority() : 0;
        mHasConnectedObjects = mHasConnectedObjects || (connected && connected->count() > 0);
    }
    if (std::is_sorted(mEntries.begin(), mEntries.end())) return changed;
    std::sort(mEntries.begin(), mEntries.end());
    return true;
}

void ObjectSetNode::placeConnectedObjects() {
    using Fixed = Object::ConnectObjectDispPriority;
    for (const Entry& base : mEntries) {
        if (!base.object) continue;
        for (const Fixed* fixed : walk<Fixed>(base.object->getConnectObjectDispPriorityList())) {
            const auto place = std::find(mDrawingOrder.begin(), mDrawingOrder.end(), fixed->getObject());
            if (place == mDrawingOrder.end()) continue;
            const RefPtr<Node> node = *place;
            mDrawingOrder.erase(place);
            const bool behind = fixed->getLowerPriority() || node->getLocalZOrder() < base.localZ;
            const auto basePlace = std::find(mDrawingOrder.begin(), mDrawingOrder.end(), base.node);
            mDrawingOrder.insert(behind ? basePlace : basePlace + 1, node);
        }
    }
}

void ObjectSetNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible()) return;
    if (mChanged) sortObjects();
    const Mat4 transform = parentTransform * getNodeToParentTransform();
    for (size_t i = 0; i < mDrawingOrder.size(); ++i) mDrawingOrder[i]->visit(renderer, transform, parentFlags);
}

} // namespace norv
