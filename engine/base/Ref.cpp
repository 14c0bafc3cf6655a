#include "base/Ref.h"

#include <thread>

namespace cocos2d {

bool Ref::mayBeCounted() const {
    static const std::thread::id mainThread = std::this_thread::get_id();
    return std::this_thread::get_id() == mainThread && mReferenceCount > 0;
}

Ref* Ref::autorelease() {
    AutoreleasePool::getInstance().addObject(this);
    return this;
}

AutoreleasePool& AutoreleasePool::getInstance() {
    static AutoreleasePool* const pool = new AutoreleasePool; // never destroyed: static objects may still use it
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
