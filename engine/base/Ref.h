#pragma once

#include <cassert>
#include <cstddef>
#include <cstring>
#include <new>
#include <utility>
#include <vector>

namespace cocos2d {

// Base of nearly every object of the player. An object is born with one reference and destroys itself when the last
// one is released. Counting is not guarded by a lock: only the main thread retains, releases and creates.
class Ref {
public:
    Ref(const Ref&) = delete; // a copy would share members without counting them
    Ref& operator=(const Ref&) = delete;
    virtual ~Ref() = default;

    void retain() {
        assert(mayBeCounted());
        ++mReferenceCount;
    }
    void release() {
        assert(mayBeCounted());
        if (--mReferenceCount == 0) delete this;
    }
    Ref* autorelease(); // hands one reference to the pool, which releases it at the end of the frame
    unsigned int getReferenceCount() const { return mReferenceCount; }

protected:
    Ref() = default;

private:
    bool mayBeCounted() const; // the object is alive, and this is the main thread

    unsigned int mReferenceCount = 1;
};

class Clonable {
public:
    virtual ~Clonable() = default;
    virtual Clonable* clone() const = 0;
};

// Holds the references handed over by autorelease(). The director clears it once a turn, after drawing.
class AutoreleasePool {
public:
    static AutoreleasePool& getInstance();
    void addObject(Ref* object) { mObjects.push_back(object); }
    void clear();

private:
    friend class AutoreleaseScope;
    std::vector<Ref*> mObjects;
    std::vector<Ref*> mReleasing;
};

// For work that makes many objects within a frame: at its end, it releases everything that was handed to the pool
// during its life. Objects that are to stay must have been retained by then.
class AutoreleaseScope {
public:
    AutoreleaseScope() : mStart(AutoreleasePool::getInstance().mObjects.size()) {}
    ~AutoreleaseScope();
    AutoreleaseScope(const AutoreleaseScope&) = delete;
    AutoreleaseScope& operator=(const AutoreleaseScope&) = delete;

private:
    const size_t mStart;
};

// An owning pointer: retains the object that it points to. Every retained member is one, so that setters and
// destructors need no counting by hand.
template<class T>
class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) {}
    RefPtr(T* object) : mObject(object) {
        if (mObject) mObject->retain();
    }
    RefPtr(const RefPtr& other) : RefPtr(other.mObject) {}
    RefPtr(RefPtr&& other) noexcept : mObject(std::exchange(other.mObject, nullptr)) {}
    ~RefPtr() {
        if (mObject) mObject->release();
    }
    RefPtr& operator=(RefPtr other) noexcept { // the new object is retained before the old one is released
        std::swap(mObject, other.mObject);
        return *this;
    }

    // Takes over the reference that a fresh object is born with.
    static RefPtr adopt(T* object) {
        RefPtr pointer;
        pointer.mObject = object;
        return pointer;
    }

    T* get() const { return mObject; }
    T* operator->() const { return mObject; }
    T& operator*() const { return *mObject; }
    operator T*() const { return mObject; }

private:
    T* mObject = nullptr;
};

// Takes an element out of a list of owners. The elements behind it move up as plain memory: moving the pointers one by
// one would take long in the lists of a crowd.
template<class T, class Allocator>
RefPtr<T> takeOut(std::vector<RefPtr<T>, Allocator>& list, size_t place) {
    RefPtr<T> taken = std::move(list[place]);
    std::memmove(static_cast<void*>(&list[place]), &list[place] + 1, (list.size() - place - 1) * sizeof(RefPtr<T>));
    new (&list.back()) RefPtr<T>;
    list.pop_back();
    return taken;
}

// The second half of every create(): the fresh object is handed to the pool when its init() succeeded, else destroyed.
template<class T>
T* autoreleaseIf(bool initialised, T* object) {
    if (initialised) {
        object->autorelease();
        return object;
    }
    object->release();
    return nullptr;
}

} // namespace cocos2d
