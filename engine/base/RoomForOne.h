#pragma once

#include <cstddef>
#include <memory>

namespace cocos2d {

// An allocator for lists that mostly hold a single element. The element lies in room of the list's owner instead of on
// the heap, which is faster to take and to reach. Neither list nor owner may move.
template<class T>
struct RoomForOne {
    using value_type = T;
    explicit RoomForOne(void* room) : room(room) {}
    T* allocate(size_t count) {
        return count == 1 && room ? static_cast<T*>(room) : std::allocator<T>().allocate(count);
    }
    void deallocate(T* memory, size_t count) {
        if (memory != room) std::allocator<T>().deallocate(memory, count);
    }
    RoomForOne select_on_container_copy_construction() const { return RoomForOne(nullptr); }
    bool operator==(const RoomForOne& other) const { return room == other.room; }

    void* room; // of one element; null: none
};

} // namespace cocos2d
