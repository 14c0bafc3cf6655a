#pragma once

#include "Lib/geometry/Vertex4.h"

#include <vector>

namespace norv {

struct NearWalls;
class Object;
class Slope;

// Lets the slopes near an object answer its way, before any tile does: the first that has something against it says
// where the way leads instead. It also keeps the object's list of slopes that it is passing through.
struct SlopePass {
    Object* object;
    const NearWalls& walls;
    const std::vector<Vertex4>& areas; // its wall areas where the way ends
    cocos2d::Vec2 move;                // the way
    bool startsHere = false;           // not from where the areas were at the end of the last frame

    bool isCorrected = false;
    bool landed = false; // it stands on the slope
    bool hitFromBelow = false;
    cocos2d::Vec2 correction = {}; // from where the way ends
    void run();

private:
    bool meet(const Slope* slope, bool isPassing); // true while it passes through
};

} // namespace norv
