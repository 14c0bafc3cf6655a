#pragma once

#include <cstddef>
#include <vector>

namespace cocos2d {

constexpr size_t lineSize = 64; // of the cache, in bytes

// Memory for objects that every frame touches, cut at the lines of the cache. Objects that are made one after the other
// lie side by side on large pages, apart from everything else. A big crowd mostly waits for memory and for finding its
// pages.
//
// For a class and the classes derived from it:
//     class Player : public Node, public InLineMemory
struct InLineMemory {
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);
};

// The same for the elements of a container, so that lists that come and go in every frame take nothing from the heap.
// For the main thread only, as InLineMemory.
template<class T>
struct LineAllocator {
    using value_type = T;
    LineAllocator() = default;
    template<class Other>
    LineAllocator(const LineAllocator<Other>&) {}
    T* allocate(size_t count) { return static_cast<T*>(InLineMemory::operator new(count * sizeof(T))); }
    void deallocate(T* memory, size_t count) { InLineMemory::operator delete(memory, count * sizeof(T)); }
    bool operator==(const LineAllocator&) const { return true; }
};
template<class T>
using LineVector = std::vector<T, LineAllocator<T>>;

} // namespace cocos2d
