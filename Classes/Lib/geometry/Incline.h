#pragma once

#include "Lib/geometry/Box.h"

namespace norv {

class Slope;

// A slope as one that rises to the right: a falling one is seen in a mirror that changes left and right. So each rule
// of slopes is written once, and what happens on a falling one is exactly the mirror image of what happens on a rising
// one.
//
// Engine coordinates. On the left of the low end and on the right of the high end the way goes on level.
struct Incline {
    explicit Incline(const Slope& slope);

    // To and from the mirror.
    cocos2d::Vec2 see(cocos2d::Vec2 point) const { return {mirrored ? -point.x : point.x, point.y}; }
    Box see(const cocos2d::Rect& rect) const {
        const Box box{rect.getMinX(), rect.getMinY(), rect.getMaxX(), rect.getMaxY()};
        return mirrored ? Box{-box.right, box.bottom, -box.left, box.top} : box;
    }
    int seeWalls(int bits) const { // of a tile: 1 top, 2 left, 4 right, 8 bottom
        return mirrored ? (bits & 9) | (bits & 2) << 1 | (bits & 4) >> 1 : bits;
    }

    bool isVertical() const { return low.x == high.x; }
    bool isLevel() const { return low.y == high.y; }
    float heightAt(float x) const; // between its ends
    // Whether a segment crosses it, ends included; the point is written only then.
    bool isCrossed(cocos2d::Vec2 a, cocos2d::Vec2 b, cocos2d::Vec2* point = nullptr) const;
    bool isCrossedBy(const Box& box) const; // by one of its edges
    bool isUpperSide(cocos2d::Vec2 point) const { return (high - low).cross(point - low) >= 0; }
    bool isAbove(const Box& box) const; // the box stands over it, not under it
    bool isHigherThan(const Box& box) const { return box.top <= low.y + play; }

    // What is joined to its ends. A level slope is none of these: the way is level there anyway.
    const Slope* getNextUp() const;   // goes on rising, and stops what comes from above
    const Slope* getNextDown() const; // goes on falling
    const Slope* getTurnAtTop() const;
    const Slope* getTurnAtBottom() const; // rises the other way

    // A point moved along this slope and those that follow.
    cocos2d::Vec2 move(float distance, cocos2d::Vec2 point) const;
    cocos2d::Vec2 move(cocos2d::Vec2 way, cocos2d::Vec2 point) const;

    static constexpr float play = 0.2f; // objects stand a little above a slope

    cocos2d::Vec2 low;
    cocos2d::Vec2 high;
    bool mirrored;
    const Slope& slope;
};

} // namespace norv
