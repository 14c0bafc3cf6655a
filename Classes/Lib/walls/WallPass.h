#pragma once

namespace norv {

// The wall phase of a frame runs in one pass or, when a frame takes twice as long, in two.
struct WallPass {
    int index = 0;
    int count = 1;
    float carriedWay = 0; // how far floors have carried the object in this pass; to the right
    bool isLast() const { return index == count - 1; }
    bool isSecond() const { return index == 1; }
};

} // namespace norv
