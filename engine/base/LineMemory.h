#pragma once

#include <cstddef>

namespace cocos2d {

// Memory for what every frame touches, cut at the lines of the cache. What is made one after the other lies side by
// side, apart from everything else, on large pages: a big crowd waits mostly for memory, and for finding its pages.
//
// For a class and those derived from it:
//     class Player : public Node, public InLineMemory
struct InLineMemory {
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);
};

} // namespace cocos2d
