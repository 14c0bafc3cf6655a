#pragma once

#include "Lib/geometry/Vertex4.h"

#include <vector>

namespace norv {

struct NearWalls;
class Object;
class Slope;

// Lets the slopes near an object answer its way, before any tile does. The first slope in the way says where the way
// leads instead. The pass also keeps the object's list of slopes that it is passing through.
struct SlopePass {
    Object* object;
    const NearWalls& walls;
    const std::vector<Vertex4>& areas; // the object's wall areas where the way ends
    cocos2d::Vec2 move;                // the way
    bool startsHere = false;           // the way doesn't start where the areas were at the end of the last frame

    bool isCorrected = false;
    bool landed = false; // the object stands on the slope
    bool hitFromBelow = false;
    cocos2d::Vec2 correction = {}; // from the end of the way
    void run();

private:
    bool isPassedWithNext(const Slope* slope, float feet) const;
    bool meet(const Slope* slope, bool isPassing); // true while the object passes through
};

} // namespace norv
