#include "Lib/scene/ObjectSetNode.h"

#include "data/PlayNotes.h"
#include "data/ScenePartData.h"
#include "Lib/object/Object.h"

#include <algorithm>
#include <tuple>

using namespace cocos2d;

namespace norv {

bool ObjectSetNode::Entry::operator<(const Entry& other) const {
    return std::tie(priority, placementPriority, localZ, arrival) <
           std::tie(other.priority, other.placementPriority, other.localZ, other.arrival);
}

void ObjectSetNode::sortObjects() {
    const bool changed = std::exchange(mChanged, false);
    const unsigned int priorityChanges = std::exchange(mPriorityChanges, data::PlayNotes::priorityChanges);
    if (!changed && priorityChanges == mPriorityChanges) return;
    if (changed) readEntries();
    for (Entry& entry : mEntries) {
        if (entry.object) entry.priority = entry.object->getDispPriority();
    }
    const bool sorted = std::is_sorted(mEntries.begin(), mEntries.end());
    if (sorted && !changed) return;
    if (!sorted) std::sort(mEntries.begin(), mEntries.end());
    mDrawingOrder.clear();
    for (const Entry& entry : mEntries) mDrawingOrder.emplace_back(entry.node);
    placeConnectedObjects();
}

void ObjectSetNode::readEntries() {
    mEntries.clear();
    for (const auto& child : mChildren) { // these stay in order of arrival, as nobody sorts them
        auto* object = dynamic_cast<Object*>(child.get());
        const data::ScenePartObjectData* placement = object ? object->getScenePartObjectData() : nullptr;
        mEntries.push_back({child, object, 0, placement ? placement->getDispPriority() : 0, child->getLocalZOrder(),
                            static_cast<int>(mEntries.size())});
    }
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
