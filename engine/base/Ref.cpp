#include "base/Ref.h"

#include <cassert>
#include <thread>

namespace cocos2d {

namespace {
[[maybe_unused]] bool onMainThread() {
    static const std::thread::id mainThread = std::this_thread::get_id();
    return std::this_thread::get_id() == mainThread;
}
} // namespace

void Ref::retain() {
    assert(onMainThread());
    assert(mReferenceCount > 0);
    ++mReferenceCount;
}

void Ref::release() {
    assert(onMainThread());
    assert(mReferenceCount > 0);
    if (--mReferenceCount == 0) delete this;
}

Ref* Ref::autorelease() {
    AutoreleasePool::getInstance().addObject(this);
    return this;
}

AutoreleasePool& AutoreleasePool::getInstance() {
    static AutoreleasePool* const pool = new AutoreleasePool; // outlives every static object that may still use it
    return *pool;
}

void AutoreleasePool::clear() {
    while (!mObjects.empty()) { // destructors may add more
        mReleasing.swap(mObjects);
        for (Ref* object : mReleasing) object->release();
        mReleasing.clear();
    }
}

AutoreleaseScope::~AutoreleaseScope() {
    std::vector<Ref*>& objects = AutoreleasePool::getInstance().mObjects;
    while (objects.size() > mStart) { // destructors may add more
        Ref* object = objects.back();
        objects.pop_back();
        object->release();
    }
}

} // namespace cocos2d
