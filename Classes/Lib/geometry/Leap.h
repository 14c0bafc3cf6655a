#pragma once

#include "base/Rect.h"

#include <cmath>

namespace norv {

// What goes farther in one frame than the reach has been set elsewhere. Its followers leap with it, but don't skip the
// step that it makes in that frame as well, which is about as long as its last one. Gives how far they leap. That is
// zero for an ordinary way, which becomes the step.
inline cocos2d::Vec2 findLeap(cocos2d::Vec2 way, cocos2d::Size reach, cocos2d::Vec2* step) {
    if (std::abs(way.x) >= reach.width || std::abs(way.y) >= reach.height) return way - *step;
    *step = way;
    return {};
}

} // namespace norv
