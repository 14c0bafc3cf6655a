#include "Lib/object/ObjectWalk.h"

#include "Lib/object/Object.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {
ObjectWalk* innermost = nullptr;
std::vector<std::vector<Object*>> spareLists; // empty, but with their memory
std::vector<RefPtr<Object>> gone;             // objects that have left while a walk goes on

void letGo() {
    static std::vector<RefPtr<Object>> released; // keeps its memory
    if (!released.empty()) return;               // called by a destructor below: the outer call goes on with the rest
    while (!gone.empty()) {
        released.swap(gone);
        released.clear();
    }
}

} // namespace

ObjectWalk::ObjectWalk() : mOuter(innermost) {
    innermost = this;
    if (spareLists.empty()) return;
    mObjects = std::move(spareLists.back());
    spareLists.pop_back();
}

ObjectWalk::~ObjectWalk() {
    mObjects.clear();
    spareLists.push_back(std::move(mObjects));
    innermost = mOuter;
    if (!innermost) letGo();
}

void ObjectWalk::releaseGone() {
    if (!gone.empty() && (!innermost || !innermost->mOuter)) letGo();
}

void ObjectWalk::add(const __Array* objects) {
    const int count = objects ? objects->count() : 0;
    const size_t start = mObjects.size();
    mObjects.resize(start + count);
    for (int i = 0; i < count; ++i) mObjects[start + i] = static_cast<Object*>(objects->getObjectAtIndex(i));
}

void ObjectWalk::leave(Object* object) {
    if (!innermost) return;
    gone.emplace_back(object);
    for (ObjectWalk* walk = innermost; walk; walk = walk->mOuter) {
        std::replace(walk->mObjects.begin(), walk->mObjects.end(), object, static_cast<Object*>(nullptr));
    }
}

} // namespace norv
