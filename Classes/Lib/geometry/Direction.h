#pragma once

#include "base/Vec2.h"

// Angles of the scene are degrees, 0 up and growing clockwise: 90 is right, 180 down, 270 left. The eight directions
// are named as on a numeric keypad: 8 up, 2 down, 4 left, 6 right, 7 9 1 3 the diagonals. A set of directions has
// bit n for direction n.

float normalizeDegree(float degrees);       // gives 0 to 360, and 360 itself only for negative multiples of 360
int getDirectionFromDegree(double degrees); // the nearest of the eight directions; -1 for not-a-number
int getDirectionFromBit(int directions);    // the smallest direction of a set; 0 for an empty set
float getDegreeFromVector(cocos2d::Vec2 v); // 0 for the zero vector
// (±1, ±1) for diagonals; zero for 5 and for numbers without direction.
cocos2d::Vec2 getVectorFromDirection(int direction);

// Both cut the components to 1/10000 before they normalise the vector, so that right angles give exactly 0 and 1.
cocos2d::Vec2 getVectorFromDegree(double degrees);
cocos2d::Vec2 rotateDirection(cocos2d::Vec2 v, double radians); // counter-clockwise, as the engine turns
