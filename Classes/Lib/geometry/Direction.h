#pragma once

#include "base/Vec2.h"

// Angles of the scene are degrees, 0 up and growing clockwise: 90 is right, 180 down, 270 left. The eight directions
// are named as on a numeric keypad: 8 up, 2 down, 4 left, 6 right, 7 9 1 3 the diagonals. A set of directions has
// bit n for direction n.

float normalizeDegree(float degrees);                // into 0 to 360; 360 itself only for negative multiples of it
int getDirectionFromDegree(double degrees);          // the nearest of the eight; -1 for not-a-number
int getDirectionFromBit(int directions);             // the smallest of a set; 0 for an empty one
float getDegreeFromVector(cocos2d::Vec2 v);          // 0 for the zero vector
cocos2d::Vec2 getVectorFromDirection(int direction); // (±1, ±1), diagonals not shortened; zero for 5 and all others

// Both cut the components to 1/10000 before they normalise, so that right angles give exactly 0 and 1.
cocos2d::Vec2 getVectorFromDegree(double degrees);
cocos2d::Vec2 rotateDirection(cocos2d::Vec2 v, double radians); // counter-clockwise, as the engine turns
