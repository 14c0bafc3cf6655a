#include "Lib/scene/ObjectSetNode.h"

#include "data/PlayNotes.h"
#include "data/ScenePartData.h"
#include "Lib/object/Object.h"
#include "Lib/physics/PhysicsBase.h"

#include <algorithm>
#include <tuple>

using namespace cocos2d;

namespace norv {

bool ObjectSetNode::Entry::operator<(const Entry& other) const {
    return std::tie(priority, placementPriority, localZ, arrival) <
           std::tie(other.priority, other.placementPriority, other.localZ, other.arrival);
}

void ObjectSetNode::childRemoved(Node* child) {
    const auto added = std::find(mAdded.begin(), mAdded.end(), child);
    if (added != mAdded.end()) {
        mAdded.erase(added);
    } else {
        mRemoved.push_back(child);
    }
}

void ObjectSetNode::sortObjects() {
    const unsigned int priorityChanges = std::exchange(mPriorityChanges, data::PlayNotes::priorityChanges);
    const bool hasChanged = takeChanges();
    if (priorityChanges != mPriorityChanges) {
        for (Entry& entry : mEntries) {
            if (entry.object) entry.priority = entry.object->getDispPriority();
        }
    } else if (!hasChanged) {
        return;
    }
    const bool isSorted = std::is_sorted(mEntries.begin(), mEntries.end());
    if (isSorted && !hasChanged) return;
    if (!isSorted) std::sort(mEntries.begin(), mEntries.end());
    mDrawingOrder.clear();
    for (const Entry& entry : mEntries) mDrawingOrder.push_back(entry.node);
    if (mHasFixedObjects) placeConnectedObjects();
}

// Bullets come and go in every frame, so new children are sorted in without reading all the others.
bool ObjectSetNode::takeChanges() {
    const bool isStale = std::exchange(mIsStale, false);
    if (!isStale && mAdded.empty() && mRemoved.empty()) return false;
    if (isStale) {
        mEntries.clear();
        mArrivals = 0;
        mHasFixedObjects = false;
        for (const auto& child : mChildren) mEntries.push_back(createEntry(child)); // in order of arrival
    } else {
        std::sort(mRemoved.begin(), mRemoved.end());
        std::erase_if(mEntries, [this](const Entry& entry) {
            return std::binary_search(mRemoved.begin(), mRemoved.end(), entry.node);
        });
        const auto old = static_cast<std::ptrdiff_t>(mEntries.size());
        for (Node* child : mAdded) mEntries.push_back(createEntry(child));
        std::sort(mEntries.begin() + old, mEntries.end());
        mSpareEntries.resize(mEntries.size());
        std::merge(mEntries.begin(), mEntries.begin() + old, mEntries.begin() + old, mEntries.end(),
                   mSpareEntries.begin());
        mEntries.swap(mSpareEntries);
    }
    mAdded.clear();
    mRemoved.clear();
    return true;
}

ObjectSetNode::Entry ObjectSetNode::createEntry(Node* child) {
    auto* object = dynamic_cast<Object*>(child);
    const auto* part = object ? nullptr : dynamic_cast<PhysicsBase*>(child);
    const data::ScenePartObjectData* placement = object ? object->getScenePartObjectData() : nullptr;
    mHasFixedObjects |= object && object->getConnectObjectDispPriorityList()->count() > 0;
    return {child,
            object,
            object ? object->getDispPriority()
            : part ? part->getPartData()->getDispPriority()
                   : 0,
            placement ? placement->getDispPriority() : 0,
            child->getLocalZOrder(),
            ++mArrivals};
}

void ObjectSetNode::placeConnectedObjects() {
    using Fixed = Object::ConnectObjectDispPriority;
    for (const Entry& base : mEntries) {
        if (!base.object) continue;
        for (const Fixed* fixed : walk<Fixed>(base.object->getConnectObjectDispPriorityList())) {
            const auto place = std::find(mDrawingOrder.begin(), mDrawingOrder.end(), fixed->getObject());
            if (place == mDrawingOrder.end()) continue;
            Node* node = *place;
            mDrawingOrder.erase(place);
            const bool behind = fixed->getLowerPriority() || node->getLocalZOrder() < base.localZ;
            const auto basePlace = std::find(mDrawingOrder.begin(), mDrawingOrder.end(), base.node);
            mDrawingOrder.insert(behind ? basePlace : basePlace + 1, node);
        }
    }
}

void ObjectSetNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible()) return;
    const Mat4 transform = parentTransform * getNodeToParentTransform();
    for (Node* node : getDrawingOrder()) node->visit(renderer, transform, parentFlags);
}

} // namespace norv
